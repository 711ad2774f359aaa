#include "social/NewsPopup.h"

#include "app/GlobalContext.h"
#include "app/LocalisationRepository.h"
#include "app/ServerTime.h"
#include "app/TimeFormatHelper.h"
#include "engine/ui/Button.h"
#include "game/combat/RevengeRules.h"
#include "game/combat/WarrantPopup.h"
#include "model/CurrencyHelper.h"
#include "model/PlayerService.h"
#include "schema/config.h"
#include "schema/model_types.h"
#include "schema/request_types.h"
#include "schema/social.h"
#include "schema/tribe.h"
#include "schema/tribes.h"
#include "social/FacebookPlayerDisplay.h"
#include "ui/RootUI.h"
#include "ui/UIService.h"
#include "ui/widgets/controls/ToggleButton.h"
#include "ui/widgets/lists/ListStates.h"

UI_TEMPLATE(NewsElement, facebookPlayerDisplay, tribeIconImage, newsIconImage, playerNameText, eventMessageText,
            timeText, revengeText, revengeButton)
UI_TEMPLATE(NewsPopup, toggleButtonGroup, allNews, attackRaidNews, newsElementParent, attackRaidElementParent,
            rowTemplate)
UI_TEMPLATE(NewsPromptDialog, newsElement)

namespace {

struct Story {
    std::string text, icon;
};

Story StoryOf(const GlobalContext& context, const EventInfo& event) {
    const LocalisationRepository& texts = *context.localisation;
    const auto tell = [&](const char* what, const char* icon) {
        return Story{texts.GetTranslation(std::string("NewsPopup_EventMessage_") + what), icon};
    };
    const auto tellOf = [&](const char* what, const std::string& amount, const char* icon) {
        return Story{texts.GetFormattedTranslation(std::string("NewsPopup_EventMessage_") + what, amount), icon};
    };
    const CurrencyTemplate* currency = context.Config().currencies.Find(event.currencyId);
    switch (event.eventType) {
        case EventType::Attack: {
            const bool isBlocked =
                !event.usedSuccessfulPets.empty() || (currency && currency->currencyType == CurrencyType::Shields);
            return isBlocked ? tell("AttackFailure", "news_defended") : tell("Attack", "news_attack");
        }
        case EventType::Raid:
            return tellOf("Raid", CurrencyHelper::FormatCurrencyAmount(event.amount), "news_steal");
        case EventType::InviteAccepted:
            return tell("InviteAccepted", "news_friend_join");
        case EventType::LeaderboardAdvancement:
            return tellOf(event.leaderboardType == LeaderboardType::Country ? "LocalLeaderboardIncreased"
                                                                            : "GlobalLeaderbordIncreased",
                          CurrencyHelper::FormatCurrencyAmountLongForm(event.amount), "news_friend_join");
        case EventType::FriendMessage:
            if (event.friendMessageType == FriendMessageType::MetaGameTokenRequest) {
                return tell("MetaGameTokenRequest", "news_hug");
            }
            return tell(event.friendMessageType == FriendMessageType::FriendRequest ? "FriendRequestRecieved"
                                                                                    : "FriendMessageRecieved",
                        "news_friend_join");
        case EventType::OldMessages:
            return tell("OldMessages", "news_friend_join");
        case EventType::SocialGift:
            return tell("SocialGift", "news_socialgift");
        case EventType::TribeApplicationAccepted:
            return tell("TribeApplicationAccepted", "news_tribe");
        case EventType::TribeInvitationReceived:
            return tell("TribeInvitationReceived", "news_tribe");
        case EventType::RemovedFromTribe:
            return tell("RemovedFromTribe", "news_tribe");
        case EventType::TribeMessageReceiveGift:
            if (event.currencyId.empty()) return tell("SocialGift", "news_socialgift");
            return tellOf("TribeMessageReceiveGift", texts.GetCurrencyName(event.currencyId.str(), event.amount),
                          "news_socialgift");
        default:
            return {};
    }
}

bool IsFight(const EventInfo& event) {
    return event.eventType == EventType::Attack || event.eventType == EventType::Raid;
}

}  // namespace

void NewsElement::ShowEventNews(GlobalContext& context, const EventInfo& event) {
    const IconTemplate* crest =
        event.tribeBasicInfo ? context.Config().GetTribeIconById(event.tribeBasicInfo->tribeIcon) : nullptr;
    tribeIconImage->object->SetActive(crest != nullptr);
    if (crest) context.uiService->SetSpriteImage("TribeIcons", crest->spriteName.str(), *tribeIconImage);
    facebookPlayerDisplay->object->SetActive(!event.tribeBasicInfo && event.playerInfo);
    std::string name = event.tribeBasicInfo ? event.tribeBasicInfo->tribeName.str() : "";
    if (!event.tribeBasicInfo && event.playerInfo) {
        auto player = protobuf::Make<PlayerLandInfoTO>();
        player->playerInfo = event.playerInfo->Clone();
        facebookPlayerDisplay->InitDependencies(context);
        facebookPlayerDisplay->Init(*player);
        name = PlayerService::GetPlayerName(*context.localisation, *event.playerInfo);
    }
    playerNameText->SetText(name);
    playerNameText->object->SetActive(!name.empty());
    const Story story = StoryOf(context, event);
    eventMessageText->SetText(story.text);
    context.uiService->SetSpriteImage("CommonUI", story.icon, *newsIconImage);
    timeText->SetText(TimeFormatHelper::TimeAgo(event.time, *context.serverTime, *context.localisation, 1));
}

void NewsElement::OfferRevenge(GlobalContext& context, const EventInfo& event, Action onUseWarrant) {
    constexpr float kBesideRevenge = 490;
    revengeText->object->SetActive(event.isRevenged);
    const bool isPossible = RevengeRules::CanBeRevenged(event, context);
    revengeButton->object->SetActive(isPossible);
    if (isPossible || event.isRevenged) eventMessageText->object->SetWidth(kBesideRevenge);
    revengeButton->SetAction({this, [&context, news = event.Clone(), onUseWarrant] {
                                  auto* popup = context.rootUI->ShowPopupAsChildImmediate<WarrantPopup>(
                                      "NewsPopup", "UI/AttackingPlayers/WarrantPopup");
                                  popup->Init(*news, onUseWarrant);
                              }});
}

void NewsPopup::Init(NewsPopupTab defaultTab) {
    std::vector<Shared<EventInfo>> news, fights;
    for (const EventInfo& event : std::as_const(*globalContext->player->social).recentEvents) {
        news.push_back(event.Clone());
    }
    std::stable_sort(news.begin(), news.end(), [](const auto& a, const auto& b) { return a->time > b->time; });
    std::copy_if(news.begin(), news.end(), std::back_inserter(fights),
                 [](const auto& event) { return IsFight(*event); });
    Fill(*allNews, *newsElementParent, news);
    Fill(*attackRaidNews, *attackRaidElementParent, fights);
    toggleButtonGroup->SetToggleOn(static_cast<int>(defaultTab));
}

void NewsPopup::Fill(ListStates& list, Object& rows, const std::vector<Shared<EventInfo>>& news) {
    const size_t most = static_cast<size_t>(std::max(0, globalContext->Config().root->newsMaxSize));
    const size_t count = std::min(news.size(), most);
    for (size_t i = 0; i < count; ++i) {
        NewsElement* row = rowTemplate.Instantiate(&rows);
        row->ShowEventNews(*globalContext, *news[i]);
        row->OfferRevenge(*globalContext, *news[i], Action::To<&NewsPopup::Close>(this));
    }
    list.ShowRows(static_cast<int>(count));
}
