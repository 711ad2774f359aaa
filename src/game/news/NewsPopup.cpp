#include "game/news/NewsPopup.h"

#include "app/GameLogger.h"
#include "app/GlobalContext.h"
#include "app/LocalPlayerDataStore.h"
#include "app/LocalisationRepository.h"
#include "app/Names.h"
#include "app/PlayerCache.h"
#include "app/ServerTime.h"
#include "app/TimeFormatHelper.h"
#include "engine/ui/Button.h"
#include "game/combat/FightActions.h"
#include "game/combat/WarrantPopup.h"
#include "game/news/MailboxElement.h"
#include "model/CurrencyHelper.h"
#include "model/PlayerService.h"
#include "schema/config.h"
#include "schema/currency_types.h"
#include "schema/model_types.h"
#include "schema/pets.h"
#include "schema/request_types.h"
#include "schema/social.h"
#include "schema/tribe.h"
#include "schema/tribes.h"
#include "social/base/FriendsService.h"
#include "ui/MainDialog.h"
#include "ui/RootUI.h"
#include "ui/UIService.h"
#include "ui/currency/CurrencyDisplay.h"
#include "ui/main/MainMenu.h"
#include "ui/main/MenuEntry.h"
#include "ui/widgets/controls/ToggleButton.h"
#include "ui/widgets/displays/CountBadge.h"
#include "ui/widgets/displays/FacebookPlayerDisplay.h"
#include "ui/widgets/lists/ListStates.h"

UI_TEMPLATE(NewsElement, facebookPlayerDisplay, tribeIconImage, newsIconImage, playerNameText, eventMessageText,
            timeText, revengeText, revengeButton)
UI_TEMPLATE(NewsPopup, toggleButtonGroup, allNews, attackRaidNews, mails, newsElementParent, attackRaidElementParent,
            mailboxMailElementParent, notificationObject, warrantCurrencyDisplay, rowTemplate, mailTemplate)
UI_TEMPLATE(NewsPromptDialog, newsElement)

namespace {

constexpr float kBesideCorner = 490;  // width of a text that leaves the corner to the time and the offer of revenge

struct Story {
    std::string text, icon, sheet = "CommonUI";
};

Story EndOfTournament(const GlobalContext& context, const EventInfo& event) {
    const LocalisationRepository& texts = *context.localisation;
    const GameConfig& config = context.Config();
    const MetaGameTemplate* ended = config.GetMetaGameById(event.currencyId);
    const bool isOfTribes = event.currencyId == config.root->tribeConfig->tribeTournamentConfig->tournamentId;
    const std::string title =
        ended ? texts.GetMetaGameName(ended->nameTextId.str())
              : texts.GetTranslation(isOfTribes ? "Tribe_Leaderboard_TournamentTab" : "Standard_Ranking");
    return {texts.GetFormattedTranslation("NewsPopup_EventMessage_TournamentEnded", title,
                                          CurrencyHelper::FormatCurrencyAmountLongForm(event.amount)),
            "news_leaderboard"};
}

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
            const PetTemplate* pet =
                event.usedSuccessfulPets.empty() ? nullptr : context.Config().GetPetById(event.usedSuccessfulPets[0]);
            if (pet) return {tell("AttackFailure", "").text, pet->iconName.str(), "Pets"};
            const bool isBlocked = currency && currency->currencyType == CurrencyType::Shields;
            return isBlocked ? tell("AttackFailure", "news_defended") : tell("Attack", "news_attack");
        }
        case EventType::Raid:
            return tellOf("Raid", CurrencyHelper::FormatCurrencyAmount(event.amount), "news_steal");
        case EventType::InviteAccepted:
            return tell("InviteAccepted", "news_friend_join");
        case EventType::LeaderboardAdvancement:
            if (!event.currencyId.empty()) return EndOfTournament(context, event);
            return tellOf(event.leaderboardType == LeaderboardType::Country ? "LocalLeaderboardIncreased"
                                                                            : "GlobalLeaderbordIncreased",
                          CurrencyHelper::FormatCurrencyAmountLongForm(event.amount), "news_friend_join");
        case EventType::FriendMessage:
            if (event.friendMessageType == FriendMessageType::AcceptMetaGameTokenRequest && currency) {
                const std::string amount = CurrencyHelper::FormatCurrencyAmount(event.amount);
                const std::string name = texts.GetCurrencyName(event.currencyId, event.amount);
                return tellOf("HugPrize", texts.FormatCurrencyAmount(name, amount), "news_hug");
            }
            if (event.friendMessageType == FriendMessageType::MetaGameTokenRequest ||
                event.friendMessageType == FriendMessageType::AcceptMetaGameTokenRequest) {
                return tell("MetaGameTokenRequest", "news_hug");
            }
            return tell(event.friendMessageType == FriendMessageType::FriendRequest ? "FriendRequestRecieved"
                                                                                    : "FriendMessageRecieved",
                        "news_friend_join");
        case EventType::OldMessages:
            return tell("OldMessages", "news_friend_join");
        case EventType::CardGift:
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
            return tellOf("TribeMessageReceiveGift", texts.GetCurrencyName(event.currencyId, event.amount),
                          "news_socialgift");
        default:
            return {};
    }
}

// False: the text speaks to the player, so no name may stand in front of it.
bool IsAboutSomebody(const EventInfo& event) {
    return event.eventType != EventType::LeaderboardAdvancement && event.eventType != EventType::OldMessages;
}
bool IsFight(const EventInfo& event) {
    return event.eventType == EventType::Attack || event.eventType == EventType::Raid;
}

}  // namespace

// ---- An entry

void NewsElement::ShowPlayer(GlobalContext& context, const PlayerLandInfoTO& player) {
    const Callback<const std::string&> view(
        &context, [&context](const std::string& playerId) { context.friendsService->ViewPlayerProfile(playerId); });
    facebookPlayerDisplay->InitDependencies(context);
    facebookPlayerDisplay->Init(player, {.onClicked = view});
    playerNameText->SetText(GetPlayerName(*context.localisation, *player.playerInfo));
}
void NewsElement::ShowTime(const GlobalContext& context, int64_t time) {
    timeText->SetText(TimeFormatHelper::TimeAgo(time, *context.serverTime, *context.localisation, 2));
}

void NewsElement::ShowEventNews(GlobalContext& context, const EventInfo& event) {
    const IconTemplate* crest =
        event.tribeBasicInfo ? context.Config().GetTribeIconById(event.tribeBasicInfo->tribeIcon) : nullptr;
    tribeIconImage->object->SetActive(crest != nullptr);
    if (crest) context.uiService->SetSpriteImage("TribeIcons", crest->spriteName, *tribeIconImage);
    facebookPlayerDisplay->object->SetActive(!event.tribeBasicInfo && event.playerInfo);
    playerNameText->SetText(event.tribeBasicInfo ? event.tribeBasicInfo->tribeName : "");
    if (!event.tribeBasicInfo && event.playerInfo) {
        auto player = protobuf::Make<PlayerLandInfoTO>();
        player->playerInfo = event.playerInfo->Clone();
        ShowPlayer(context, *player);
        if (!IsAboutSomebody(event)) playerNameText->SetText("");
    }
    playerNameText->object->SetActive(!playerNameText->GetText().empty());
    const Story story = StoryOf(context, event);
    eventMessageText->SetText(story.text);
    if (!playerNameText->object->IsActive()) eventMessageText->object->SetWidth(kBesideCorner);
    // Without anybody's face or crest its own picture stands there.
    const bool isAboveAnother = crest || facebookPlayerDisplay->object->IsActive();
    newsIconImage->object->SetActive(isAboveAnother);
    if (!isAboveAnother) tribeIconImage->object->SetActive(true);
    context.uiService->SetSpriteImage(story.sheet, story.icon, isAboveAnother ? *newsIconImage : *tribeIconImage);
    ShowTime(context, event.time);
}

void NewsElement::ShowNewJoinedPlayer(GlobalContext& context, const PlayerLandInfoTO& player) {
    tribeIconImage->object->SetActive(false);
    revengeText->object->SetActive(false);
    revengeButton->object->SetActive(false);
    ShowPlayer(context, player);
    constexpr const char *kInk = "#6b3708", *kSoft = "#96622c";  // the name and what is said of it
    eventMessageText->SetText(context.localisation->GetFormattedTranslation("NewsPopup_EventMessage_Join", kInk,
                                                                            playerNameText->GetText(), kSoft, kInk));
    playerNameText->object->SetActive(false);
    eventMessageText->object->SetWidth(kBesideCorner);
    context.uiService->SetSpriteImage("CommonUI", "news_friend_join", *newsIconImage);
    ShowTime(context, player.playerInfo->timeLinkedFacebook);
}

void NewsElement::OfferRevenge(GlobalContext& context, const EventInfo& event, Action onUseWarrant) {
    revengeText->object->SetActive(event.isRevenged);
    const bool isPossible = RevengeActions::CanBeRevenged(event, context);
    revengeButton->object->SetActive(isPossible);
    if (isPossible || event.isRevenged) eventMessageText->object->SetWidth(kBesideCorner);
    revengeButton->SetAction({this, [&context, news = event.Clone(), onUseWarrant] {
                                  context.rootUI->OpenAbove<WarrantPopup>(*news, onUseWarrant);
                              }});
}

// ---- All of them

void NewsPopup::Init(Options options) {
    GameLogger::Log("Showing News");
    onlyRevenge = options.revengeWarrantOnly;
    ShowNews();
    ShowFights();
    ShowMails();
    toggleButtonGroup->SetToggleOn(static_cast<int>(options.defaultTab));
    const CurrencyAmount warrants(CurrencyHelper::CurrencyTemplateId(CurrencyType::RevengeWarrant),
                                  RevengeActions::OwnedWarrants(*globalContext));
    warrantCurrencyDisplay->InitDependencies(*globalContext);
    warrantCurrencyDisplay->ShowCurrency(warrants, {.showSingleAmount = true});
}

namespace {

template <class T>
using ByTime = std::multimap<int64_t, T, std::greater<>>;  // the latest first

ByTime<Shared<EventInfo>> EventsOf(const PlayerTO& player) {
    ByTime<Shared<EventInfo>> events;
    for (const EventInfo& event : player.social->recentEvents) events.emplace(event.time, event.Clone());
    return events;
}
ByTime<PlayerCache::Entry> FriendsWhoJoined(PlayerCache& cache) {
    ByTime<PlayerCache::Entry> joined;
    for (const std::string& id : cache.facebookFriendPlayerIDs) {
        const PlayerCache::Entry entry = cache.GetPlayerDataByPlayerId(id);
        const auto& info = entry->playerLandInfo->playerInfo;
        if (info) joined.emplace(info->timeLinkedFacebook, entry);
    }
    return joined;
}

}  // namespace

static int64_t LatestTime(const PlayerTO& player) {
    int64_t latest = 0;
    for (const EventInfo& event : player.social->recentEvents) latest = std::max<int64_t>(latest, event.time);
    return latest;
}

// New attacks and messages may come while the player reads.
void NewsPopup::OnFrame(float) {
    if (!globalContext || LatestTime(globalContext->Player()) <= latestShown) return;
    newsElementParent->DestroyChildren();
    attackRaidElementParent->DestroyChildren();
    ShowNews();
    ShowFights();
    if (onlyRevenge) return;
    globalContext->localPlayerDataStore->localData->newsSeenMs = globalContext->serverTime->NowMs();
    globalContext->localPlayerDataStore->SaveFile();
}

size_t NewsPopup::MostRows() const {
    return static_cast<size_t>(std::max(0, globalContext->Config().root->newsMaxSize));
}

void NewsPopup::AddRow(Object& rows, const EventInfo& event) {
    NewsElement* row = rowTemplate.Instantiate(&rows);
    row->ShowEventNews(*globalContext, event);
    row->OfferRevenge(*globalContext, event, Action::To<&NewsPopup::Close>(this));
}

// Lists what happened and who joined, by their times.
void NewsPopup::ShowNews() {
    latestShown = LatestTime(globalContext->Player());
    const auto events = EventsOf(*globalContext->player);
    const auto friends = FriendsWhoJoined(*globalContext->playerCache);
    auto event = events.begin();
    auto joined = friends.begin();
    const size_t count = std::min(MostRows(), events.size() + friends.size());
    for (size_t i = 0; i < count; ++i) {
        const bool isEvent = joined == friends.end() || (event != events.end() && event->first > joined->first);
        if (isEvent) {
            AddRow(*newsElementParent, *(event++)->second);
        } else {
            rowTemplate.Instantiate(newsElementParent.get())
                ->ShowNewJoinedPlayer(*globalContext, *(joined++)->second->playerLandInfo);
        }
    }
    allNews->ShowRows(static_cast<int>(count));
}

void NewsPopup::ShowFights() {
    size_t count = 0;
    for (const auto& [time, event] : EventsOf(*globalContext->player)) {
        const bool isWanted = onlyRevenge ? RevengeActions::CanBeRevenged(*event, *globalContext) : IsFight(*event);
        if (!isWanted || count == MostRows()) continue;
        AddRow(*attackRaidElementParent, *event);
        ++count;
    }
    attackRaidNews->ShowRows(static_cast<int>(count));
}

bool NewsPopup::ShowsNews() const {
    return !mails->object->IsActiveInTree();
}

// ---- Mail

// Without letters whose time is over: the next login clears them away, and nobody can take anything out of them any
// more.
static auto MailsNow(const GlobalContext& context) {
    const auto& all = context.Player().social->mailboxMails;
    protobuf::Table<protobuf::Str, MailboxMailInfo> valid;
    for (const MailboxMailInfo& mail : all) {
        const protobuf::Str& id = mail.notificationId;
        if (context.serverTime->NowMs() < mail.expiredTime) valid.Put(id, all.Get(id));
    }
    return valid;
}
static int CountLetters(const GlobalContext& context) {
    return PlayerService::GetUnreadUnclaimedMailCount(MailsNow(context));
}

void NewsPopup::ShowMails() {
    ByTime<Shared<MailboxMailInfo>> sorted;
    for (const MailboxMailInfo& mail : MailsNow(*globalContext)) {
        sorted.emplace(mail.receivedTime, mail.Clone());
    }
    for (const auto& [time, mail] : sorted) {
        mailTemplate.Instantiate(mailboxMailElementParent.get())
            ->Init(*globalContext, *mail, Action::To<&NewsPopup::RefreshMailNotification>(this));
    }
    mails->ShowRows(static_cast<int>(sorted.size()));
    RefreshMailNotification();
}
void NewsPopup::RefreshMailNotification() {
    notificationObject->SetCount(CountLetters(*globalContext));
}

// ---- What is new

int NewsPopup::CountNewsSince(int64_t time, const GlobalContext& context) {
    const auto isNew = [time](const auto& entry) { return entry.first > time; };
    return static_cast<int>(std::ranges::count_if(EventsOf(*context.player), isNew) +
                            std::ranges::count_if(FriendsWhoJoined(*context.playerCache), isNew));
}
static int CountNews(const GlobalContext& context) {
    return NewsPopup::CountNewsSince(std::as_const(*context.localPlayerDataStore->localData).newsSeenMs, context);
}

void NewsPopup::ShowWhatIsNew(GlobalContext& context) {
    const bool hasOnlyLetters = CountNews(context) == 0 && CountLetters(context) > 0;
    context.rootUI->Open<NewsPopup>(hasOnlyLetters ? NewsPopupTab::Mailbox : NewsPopupTab::All);
    context.localPlayerDataStore->localData->newsSeenMs = context.serverTime->NowMs();
    context.localPlayerDataStore->SaveFile();
}

MENU_ENTRY(newsButton, {.label = "MainMenu_News",
                        .count = [](GlobalContext& context) { return CountNews(context) + CountLetters(context); },
                        .open = NewsPopup::ShowWhatIsNew})

void NewsPromptDialog::OnFrame(float) {
    const RootUI& rootUI = *globalContext->rootUI;
    const bool coversMenu = rootUI.GetMainDialog() && rootUI.GetMainDialog()->mainMenu().isOpen();
    if ((coversMenu || rootUI.IsPlayerListening()) && !isClosing()) Close();
}
