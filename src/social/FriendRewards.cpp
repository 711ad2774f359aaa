// What friends bring: hugs, the gift for coming by a link, and how much may be given away in a day.
#include "analytics/AnalyticsHelper.h"
#include "app/GlobalContext.h"
#include "app/ServerTime.h"
#include "codec/Codec.h"
#include "config/GameConfig.h"
#include "engine/core/Contains.h"
#include "engine/core/Milliseconds.h"
#include "events/base/GenericMetaGameRewardDialog.h"
#include "game/cards/CardGifts.h"
#include "model/Days.h"
#include "model/EventNotes.h"
#include "model/PlayerService.h"
#include "net/AuditChange.h"
#include "net/AuditedCurrencies.h"
#include "net/Enact.h"
#include "schema/config.h"
#include "schema/event_audits.h"
#include "schema/land_progress.h"
#include "schema/social.h"
#include "schema/social_audits.h"
#include "social/base/FacebookService.h"
#include "social/base/FriendsService.h"
#include "ui/DialogQueue.h"
#include "ui/RootUI.h"
#include "ui/rewards/UnseenRewards.h"

// ---- Hugs

void FriendsService::SendMetaGameTokenInvites(PlayerTO& player, const std::vector<std::string>& playerIds,
                                              bool facebookFriends, const FriendMessageMetaGameTemplate& metaGame) {
    const int64_t nowMs = globalContext.serverTime->NowMs();
    MetaGameProgress& progress = MetaGameService::GetMetaGameProgress(player, metaGame, globalContext.Config(), nowMs);
    for (const std::string& playerId : playerIds) {
        const AdditionalMetaProgressInfo* latest = progress.additionalProgressInfo.Find(playerId);
        if (latest && nowMs - latest->longValue <= metaGame.minMinutesBetweenResend * MinuteMS) continue;
        if (!latest) NoteOf(progress, playerId).boolValue = facebookFriends;
        const auto change = std::make_shared<MetaGameTokenRequestAuditChange>();
        change->audit.metaGameId = metaGame.id;
        change->audit.playerId = playerId;
        Enact(globalContext, change);
        globalContext.analyticsHelper->LogHugEvent(playerId, "SendHug", facebookFriends);
    }
}

bool FriendsService::AcceptMetaGameTokenInvite(const std::string& notificationId) {
    const GameConfig& config = globalContext.Config();
    PlayerTO& player = *globalContext.player;
    const int64_t nowMs = globalContext.serverTime->NowMs();
    const auto* event =
        MetaGameService::GetFirstInProgressMetaGameOfType<FriendMessageMetaGameTemplate>(player, config, nowMs);
    if (!event) return false;
    const int32_t hugs = MetaGameService::GetMetaGameProgress(player, *event, config, nowMs).lastClaimedLevel;
    const FriendMessageMetaGameRewardInfo reward =
        MetaGameService::GetFriendMessageMetaGameTemplateReward(*event, config, player, hugs, hugs + 1);
    const AuditedCurrencies currencies(player.coreInfo->currencies);
    globalContext.playerCurrencyService->TopUpCurrency(*player.coreInfo, reward.currencyAmounts);
    const auto change = std::make_shared<AcceptMetaGameTokenRequestAuditChange>();
    change->audit.notificationId = notificationId;
    Enact(globalContext, change, currencies);
    globalContext.analyticsHelper->LogHugEvent("", "AcceptHug", false);
    if (reward.rewardIndex > friendMessageNotificationMetaGameReward.rewardIndex) {
        friendMessageNotificationMetaGameReward = reward;
        globalContext.analyticsHelper->LogClaimMetaGameReward(event->id, reward.rewardIndex, 0, reward.currencyAmounts);
    }
    if (reward.rewardIndex < 0) return true;
    unseenHugs.rewardIndex = std::max(unseenHugs.rewardIndex, reward.rewardIndex);
    unseenHugs.currencyAmounts =
        PlayerCurrencyService::CombineCurrencyLists(unseenHugs.currencyAmounts, reward.currencyAmounts);
    heldBackHugs = HeldBack(*globalContext.playerCurrencyService, unseenHugs.currencyAmounts);
    globalContext.dialogQueue->AddPopupToQueueForPage(OpenPopupAction::To<&FriendsService::ShowHugReward>(this),
                                                      MainDialogPageType::None);
    return true;
}

// Queued once for each hug: the first popup shows what all have brought.
void FriendsService::ShowHugReward(const Action& whenClosed) {
    const FriendMessageMetaGameRewardInfo shown = std::exchange(unseenHugs, {});
    heldBackHugs = {};
    if (shown.rewardIndex < 0) return whenClosed();
    globalContext.rootUI->Open<GenericMetaGameRewardDialog>(shown.rewardIndex + 1, shown.currencyAmounts, whenClosed);
}

// ---- Invitations by link

void FriendsService::CheckLinkInviteProgress(PlayerTO& localPlayer) {
    const GameConfig& config = globalContext.Config();
    const FriendsConfig* friends = config.root->friendsConfig.get();
    if (globalContext.inviterPlayerId.empty() || localPlayer.social->linkInviteFinish || !friends ||
        !friends->linkInviteValidCondition) {
        return;
    }
    const LinkInviteValidCondition& condition = *friends->linkInviteValidCondition;
    PlayerCoreTO& core = *localPlayer.coreInfo;
    const int32_t land = core.landProgress->landNumber;
    if (condition.facebookConnected && !FacebookService::IsFacebookLinked(core)) return;
    if (land < condition.reachLandLevel) return;
    if (condition.finishTutorial && !PlayerService::HasCompletedInitialTutorial(localPlayer, config)) return;

    const AuditedCurrencies currencies(core.currencies);
    const CurrencyList gift = config.GetRewardKeyCurrencyAmounts(friends->linkInviteeRewardkeys, land);
    globalContext.playerCurrencyService->TopUpCurrency(core, gift);
    const auto change = std::make_shared<FinishInviteAuditChange>();
    Enact(globalContext, change, currencies);
    if (gift.empty()) return;
    ShowWhenFree(globalContext, {.currencies = gift}, "");
}

bool FriendsService::IsBotInviteAvailable(PlayerTO& player) const {
    const FriendsConfig* friends = globalContext.Config().root->friendsConfig.get();
    return friends && friends->inviteFriendBotAmount > 0 && player.social->lastClaimedInviteFriendsRewardLevel == 0 &&
           !globalContext.playerCurrencyService->HasEnoughCurrency(
               *player.coreInfo, friends->associatedProgressRewardsCurrency, friends->inviteFriendBotAmount);
}
std::string FriendsService::GetAvailableBotInviteId(const PlayerTO& player) const {
    const FriendsConfig* friends = globalContext.Config().root->friendsConfig.get();
    if (!friends) return {};
    const auto& rewarded = player.social->friendsInvitedRewarded;
    const auto isNew = [&](const protobuf::Str& id) { return !Contains(rewarded, id); };
    const auto bot = std::find_if(friends->inviteFriendBotIds.begin(), friends->inviteFriendBotIds.end(), isNew);
    return bot == friends->inviteFriendBotIds.end() ? "" : bot->str();
}

// ---- Gifts a day

void FriendsService::UpdateSocialGiftDailyInfo() {
    BeginDayWhenDue(PlayersRecord(globalContext));
}
bool FriendsService::CanSendCards() {
    return CardGifts::MostToday(globalContext) > 0;
}
