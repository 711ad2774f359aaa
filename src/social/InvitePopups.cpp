#include "social/InvitePopups.h"

#include "app/EnvBuildConfig.h"
#include "app/LocalisationRepository.h"
#include "app/TextFormatSettings.h"
#include "config/GameConfig.h"
#include "engine/core/After.h"
#include "engine/core/Assured.h"
#include "engine/core/ColorX.h"
#include "engine/ui/Button.h"
#include "engine/ui/Widgets.h"
#include "model/CurrencyHelper.h"
#include "model/PlayerCurrencyService.h"
#include "net/NotificationRepository.h"
#include "schema/config.h"
#include "schema/friends.h"
#include "schema/model_types.h"
#include "schema/profiles.h"
#include "schema/social.h"
#include "services/OutsideServices.h"
#include "social/FriendsPopup.h"
#include "social/base/FacebookService.h"
#include "social/base/FriendsService.h"
#include "ui/RootUI.h"
#include "ui/currency/CurrencyDisplay.h"
#include "ui/main/MenuEntry.h"
#include "ui/rewards/ShowRewards.h"
#include "ui/widgets/displays/CountBadge.h"
#include "ui/widgets/displays/MessageDisplayer.h"
#include "ui/widgets/displays/SliderController.h"

UI_TEMPLATE(InviteFriendsPopup, detailsSection, progressSection, rewardStep, progressSlider, rewardDisplay,
            allRewardedText, linkInviteButton, friendsButton, friendsNumberText, unreadMessages, messageDisplayer)
UI_CALLS(InviteFriendsPopup, OnFacebookInviteClicked)
UI_TEMPLATE(InvitePopup, guideText, rewardAmountDisplay)
UI_CALLS(InvitePopup, OnInviteClicked)

const CurrencyAmount* RewardForInviting(const GlobalContext& context) {
    const auto& rewards = context.Config().root->newPlayerConfig->rewardForInvitingFriend;
    const bool isFirst = context.Player().social->lastClaimedInviteFriendsRewardLevel == 0;
    return isFirst && !rewards.empty() ? &rewards[0] : nullptr;
}

void InviteFriendsPopup::Init() {
    linkInviteButton->SetAction<&InviteFriendsPopup::OnLinkInviteClicked>(this);
    friendsButton->SetAction<&InviteFriendsPopup::ShowFriends>(this);
    FriendsService& friends = *globalContext->friendsService;
    friends.onNewNotification.Add<&InviteFriendsPopup::ShowFriendCounts>(this);
    friends.onNewChatNotification.Add<&InviteFriendsPopup::ShowFriendCounts>(this);
    friends.onMessagesRead.Add<&InviteFriendsPopup::ShowFriendCounts>(this);
    friends.onFriendRemoved.Add<&InviteFriendsPopup::ShowFriendCounts>(this);
    friends.onNewFriend.Add<&InviteFriendsPopup::Refresh>(this);
    Refresh();
}

// ---- What so many friends bring

int InviteFriendsPopup::NumTokens() const {
    const protobuf::Str& token = globalContext->Config().root->friendsConfig->associatedProgressRewardsCurrency;
    return static_cast<int>(AmountOf(*globalContext->player->coreInfo, token));
}

static int CostOf(const MetaGameReward& level) {
    return level.cost.empty() ? 0 : static_cast<int>(level.cost[0].amount);
}
// The cost of the first level that is not reached with `tokens`.
int InviteFriendsPopup::NextCost(int tokens) const {
    for (const MetaGameReward& level : globalContext->Config().progressRewardsForInviteFriends) {
        if (CostOf(level) > tokens) return CostOf(level);
    }
    return tokens;
}

void InviteFriendsPopup::Refresh() {
    const GameConfig& config = globalContext->Config();
    const int32_t claimed = globalContext->player->social->lastClaimedInviteFriendsRewardLevel;
    const MetaGameReward* next = config.progressRewardsForInviteFriends.Find(claimed + 1);
    const int tokens = NumTokens();
    progressSlider->Init(tokens, std::max(next ? CostOf(*next) : tokens, 1));
    allRewardedText->object->SetActive(!next);
    rewardStep->SetActive(next != nullptr);
    CurrencyList gifts;
    const int32_t land = globalContext->LandNumber();
    if (next) gifts = config.GetRewardKeyCurrencyAmounts(next->rewardkeys, land);
    ShowCurrencies(*globalContext, rewardDisplay, gifts, {.showSingleAmount = true});
    ShowFriendCounts();
}

void InviteFriendsPopup::ShowFriendCounts() {
    const FriendsService& friends = *globalContext->friendsService;
    friendsNumberText->SetText(std::to_string(friends.totalNumFriends()) + "/" +
                               std::to_string(friends.GetMaxFriends()));
    unreadMessages->SetCount(friends.GetUnreadNotifications());
}

void InviteFriendsPopup::PlayRewardAnimation(int progressAmount, const Rewards& prizes) {
    const int before = std::max(0, NumTokens() - progressAmount);
    progressSlider->Init(before, std::max(NextCost(before), 1));
    // The prizes are shown even if this popup is closed meanwhile.
    const Action showPrizes(globalContext.get(), [context = globalContext, prizes] {
        if (!prizes.currencies.empty()) ShowRewards(*context, prizes);
    });
    StartLastingRoutine(CountUp(NumTokens(), Assured(showPrizes)));
}
// Somebody else may arrive while it counts.
Routine InviteFriendsPopup::CountUp(int tokens, Action showPrizes) {
    constexpr double kSecondsToSee = 0.5;
    const auto counted = [this] { return !progressSlider->AnimationInProgress(); };
    progressSlider->Set(tokens);
    co_await Until(std::ref(counted));
    co_await Wait{kSecondsToSee};
    Refresh();
    showPrizes();
}

// ---- Inviting

void InviteFriendsPopup::OnFacebookInviteClicked() {
    globalContext->facebookService->SendInvite(Translate("Facebook_AddFriendsMessage"));
}

void InviteFriendsPopup::OnLinkInviteClicked() {
    linkInviteButton->SetInteractable(false);
    StartLastingRoutine(ShareLink());
}

// The link is made once. Whether the player goes on to send it, nobody knows: the first guest comes in any case.
Routine InviteFriendsPopup::ShareLink() {
    constexpr double kPatienceSeconds = 10, kSheetSeconds = 600;
    OutsideServices& services = *globalContext->outsideServices;
    const ServiceSettings& build = globalContext->buildConfig->services;
    const FriendsConfig& friends = *globalContext->Config().root->friendsConfig;
    const std::string configured = friends.afInviteOneLinkTemplateId.str();
    const std::string linkTemplate = configured.empty() ? build.inviteLinkTemplate : configured;
    const bool hasLinks = !linkTemplate.empty();  // else nobody counts who follows one
    if (hasLinks && inviteLink.empty()) {
        const std::string key =
            friends.afInviterPlayerIdOneLinkKeyName.empty() ? "af_sub1" : friends.afInviterPlayerIdOneLinkKeyName.str();
        const std::map<std::string, std::string> parameters{{"campaign", "InGameInvite"},
                                                            {key, globalContext->player->playerId.str()}};
        Answer<std::string> made;
        services.attribution->CreateInviteLink(linkTemplate, parameters, made);
        StartLastingRoutine(After(Wait{kPatienceSeconds}, made, std::string()));
        inviteLink = co_await made;
        globalContext->LogOnLoggly("Attribution", inviteLink.empty() ? "onInviteLinkGeneratedFailure "
                                                                     : "AppsFlyerUserInviteGameObject " + inviteLink);
    }
    if (hasLinks && inviteLink.empty()) {
        messageDisplayer->ShowMessage(Translate("Disconnected_Message"));
    } else {
        const LocalisationRepository& texts = *globalContext->localisation;
        const std::string page = hasLinks ? inviteLink : build.storePage;
        const std::string words = page.empty() ? texts.GetTranslation("Invite_OneLink_Title")
                                               : texts.GetFormattedTranslation("Invite_OneLink_Text", page);
        Answer<bool> shared;
        services.shareSheet->Share(texts.GetTranslation("Invite_OneLink_Subject"), words, shared);
        StartLastingRoutine(After(Wait{kSheetSeconds}, shared, true));
        const bool hadSheet = co_await shared;
        if (!hadSheet) messageDisplayer->ShowSuccess(Translate("Friend_Invite_LinkCopied"));
        if (globalContext->friendsService->IsBotInviteAvailable(*globalContext->player)) DoBotInvite();
    }
    linkInviteButton->SetInteractable(true);
}

// A bot follows the first invitation at once, so that every player sees what invitations bring.
void InviteFriendsPopup::DoBotInvite() {
    const PlayerTO& player = *globalContext->player;
    const std::string id = globalContext->friendsService->GetAvailableBotInviteId(player);
    if (id.empty()) return;
    auto notification = protobuf::Make<ReceivedNotification>();
    notification->notificationType = ReceivedNotificationType::FriendMessage;
    notification->notificationId = std::to_string(player.social->friendsInvitedRewarded.size());
    FriendMessageNotificationTO& message = notification->friendMessageNotificationTO.Ensure();
    message.messageType = FriendMessageType::FinishLinkInviteFriendRequest;
    message.fromInfo.Ensure().playerId = id;
    globalContext->notificationRepository->OnReceived(notification);
}

void InviteFriendsPopup::ShowFriends() {
    globalContext->rootUI->OpenAbove<FriendsPopup>();
}

// ---- In the social network

void InvitePopup::Init(Callback<bool> onClose) {
    invited = false;
    const CurrencyAmount* reward = RewardForInviting(*globalContext);
    const CurrencyTemplate* currency =
        reward ? globalContext->Config().currencies.Find(reward->currencyTemplateId) : nullptr;
    const LocalisationRepository& texts = *globalContext->localisation;
    guideText->object->SetActive(currency != nullptr);
    rewardAmountDisplay->object->SetActive(currency != nullptr);
    if (currency) {
        guideText->SetText(texts.GetFormattedTranslation(
            "InvitePopup_GuideText",
            "#" + ColorX::ToHex(TextFormatSettings::GetColorForCurrency(currency->currencyType)),
            CurrencyHelper::FormatCurrencyAmount(reward->amount),
            texts.GetCurrencyName(reward->currencyTemplateId, reward->amount)));
        rewardAmountDisplay->InitDependencies(*globalContext);
        rewardAmountDisplay->ShowCurrency(*reward,
                                          {.usePlusSign = true, .showSingleAmount = true, .showAnimation = true});
    }
    AddCloseAction({this, [this, onClose] { onClose(invited); }});
}

void InvitePopup::OnInviteClicked() {
    invited = true;
    globalContext->facebookService->SendInvite(Translate("Facebook_AddFriendsMessage"));
}

MENU_ENTRY(friendsButton,
           {.label = "MainMenu_Friends",
            .unlockLand = [](const RootConfig& root) -> int32_t {
                return root.newPlayerConfig->levelThatFriendsUnlocks;
            },
            .lockedMessage = "MainMenu_FriendsLocked",
            .count = [](GlobalContext& context) { return context.friendsService->GetUnreadNotifications(); },
            .open = [](GlobalContext& context) { context.rootUI->Open<InviteFriendsPopup>(); }})
