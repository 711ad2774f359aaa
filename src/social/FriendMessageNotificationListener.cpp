#include "social/FriendMessageNotificationListener.h"

#include "analytics/AnalyticsHelper.h"
#include "app/GameLogger.h"
#include "app/GameRpcService.h"
#include "app/ServerTime.h"
#include "config/GameConfig.h"
#include "engine/core/Contains.h"
#include "model/News.h"
#include "model/PlayerService.h"
#include "net/AuditChange.h"
#include "net/AuditedCurrencies.h"
#include "net/Enact.h"
#include "schema/config.h"
#include "schema/land_progress.h"
#include "schema/social.h"
#include "schema/social_audits.h"
#include "social/FacebookNotificationRewardDialog.h"
#include "social/HugRewardNotificationDialog.h"
#include "social/InvitePopups.h"
#include "social/base/FriendsService.h"
#include "social/base/PromptNews.h"
#include "ui/DialogQueue.h"
#include "ui/RootUI.h"

FriendMessageNotificationListener::FriendMessageNotificationListener(GlobalContext& context) : globalContext(context) {
    context.onRecordReplaced.Add({this, [this](bool) { OnLogin(); }});
}

void FriendMessageNotificationListener::OnNotificationReceived(const ReceivedNotification& notification) {
    const std::string id = notification.notificationId.str();
    const Shared<const Message> message = notification.friendMessageNotificationTO;
    if (!message || !message->fromInfo) {
        const bool isHug = message && message->messageType == FriendMessageType::AcceptMetaGameTokenRequest;
        const std::string kind = isHug ? "MetaGameTokenRequest" : "friend message";
        return GameLogger::Error(GameLogger::GeneralError, "From info for " + kind + " id:" + id + " was null!");
    }
    const Action process(this, [this, id, message] { ProcessInvite(id, *message); });
    if (globalContext.player) return process();
    globalContext.coroutineRepository->StartRoutine(globalContext.WaitForLocalPlayerToBeSet(process));
}

void FriendMessageNotificationListener::ProcessInvite(const std::string& id, const Message& message) {
    globalContext.friendsService->NoteVisit(message.fromInfo->playerId, message.time);
    switch (message.messageType) {
        case FriendMessageType::FriendRequest:
        case FriendMessageType::MetaGameTokenRequest:
            return HandleMessageOrRequest(id, message);
        case FriendMessageType::SendMessage:
            return HandleFriendMessage(id, message);
        case FriendMessageType::AcceptFriendRequest:
            return AcceptFriendRequest(id, message);
        case FriendMessageType::AcceptMetaGameTokenRequest:
            return AcceptMetaGameTokenRequest(id, message);
        case FriendMessageType::AcceptLinkInviteFriendRequest:
            return AcceptLinkFriendRequest(id, message);
        case FriendMessageType::AcceptFacebookFriendRequest:
        case FriendMessageType::FinishLinkInviteFriendRequest:
            return WelcomeInvitedFriend(id, message);
        default:
            return;
    }
}

// ---- What the player has to answer

void FriendMessageNotificationListener::HandleMessageOrRequest(const std::string& id, const Message& message) {
    const bool isSeen = globalContext.friendsService->HasSeenRequestOf(message.time);
    globalContext.friendsService->CacheNewNotification(FriendNotification{id, message.Clone(), isSeen});
    const Shared<EventInfo> news = NewsOf(id, message);
    const bool isNew = AddNews(*globalContext.player, news);
    Shared<EventInfo> prompt = news->Clone();
    if (message.time <= globalContext.playerService->GetPlayerLoginTime()) {
        if (isSeen || std::exchange(oldMessagesEventShown, true)) return;
        prompt->eventType = EventType::OldMessages;
    } else if (!isNew) {
        return;
    }
    PromptNews(globalContext, *prompt);
}

void FriendMessageNotificationListener::HandleFriendMessage(const std::string& id, const Message& message) {
    const SocialChatTO& line = ReceiveChatLine(*globalContext.player, message);
    const Shared<EventInfo> news = NewsOf(id, message);
    AddNews(*globalContext.player, news);
    // Of those that were written before, the start announces the last.
    if (message.time > globalContext.playerService->GetPlayerLoginTime()) PromptNews(globalContext, *news);
    const auto change = std::make_shared<ReceiveMessageAuditChange>();
    change->audit.notificationIds.emplace_back(id);
    globalContext.gameRpcService->QueueAuditChange(change);
    globalContext.friendsService->NotifyNewChatNotification(message.fromInfo->playerId.str(), line);
}

// ---- Who has accepted, shown together

void FriendMessageNotificationListener::AcceptFriendRequest(const std::string& id, const Message& message) {
    AddFriend(*globalContext.player, message.fromInfo->playerId);
    AddNews(*globalContext.player, NewsOf(id, message));
    friends.players.push_back(message.fromInfo->Clone());
    friends.unheard.push_back(id);
    // They may have asked the player as well.
    globalContext.friendsService->DropRequestsOf(message.fromInfo->playerId.str());
    globalContext.friendsService->NotifyNewFriend();
    const auto show = OpenPopupAction::To<&FriendMessageNotificationListener::ShowFriendsDialog>(this);
    globalContext.dialogQueue->AddPopupToQueueForPage(show, MainDialogPageType::Merge);
}

void FriendMessageNotificationListener::AcceptMetaGameTokenRequest(const std::string& id, const Message& message) {
    const RecordNow record = PlayersRecord(globalContext);
    const MetaGameService::FriendMessageReward reward = ReceiveHug(id, message, record);
    const auto* event = MetaGameService::GetCurrentMetaGameOfType<FriendMessageMetaGameTemplate>(
        record.player, record.config, record.nowMs);
    if (reward.rewardIndex >= 0) {
        globalContext.analyticsHelper->LogClaimMetaGameReward(event->id, reward.rewardIndex, 0, reward.currencyAmounts);
    }
    hugs.players.push_back(message.fromInfo->Clone());
    hugs.rewards = PlayerCurrencyService::CombineCurrencyLists(hugs.rewards, reward.currencyAmounts);
    hugs.rewardIndex = std::max(hugs.rewardIndex, reward.rewardIndex);
    TellServer({id}, reward.currencyAmounts);
    hugs.heldBack = HeldBack(*globalContext.playerCurrencyService, hugs.rewards);
    // On any page: what hugs have brought could be spent before the board is seen.
    const auto show = OpenPopupAction::To<&FriendMessageNotificationListener::ShowHugsDialog>(this);
    globalContext.dialogQueue->AddPopupToQueueForPage(show, MainDialogPageType::None);
}

void FriendMessageNotificationListener::TellServer(const std::vector<std::string>& ids, const CurrencyList& rewards) {
    PlayerCoreTO& core = *globalContext.player->coreInfo;
    const AuditedCurrencies currencies(core.currencies);
    globalContext.playerCurrencyService->TopUpCurrency(core, rewards);
    const auto change = std::make_shared<ProcessFriendMessageAuditChange>();
    for (const std::string& id : ids) change->audit.notificationIds.emplace_back(id);
    currencies.Tell(change->audit);
    globalContext.gameRpcService->QueueAuditChange(change);
}

// Friends and hugs that still wait to be shown are dropped when another account logs in.
void FriendMessageNotificationListener::OnLogin() {
    const std::string playerId = globalContext.player->playerId.str();
    if (std::exchange(ownerId, playerId) != playerId) friends = {}, hugs = {};
    hugs.heldBack = HeldBack(*globalContext.playerCurrencyService, hugs.rewards);
}

void FriendMessageNotificationListener::ShowFriendsDialog(const Action& whenClosed) {
    Friends shown = std::exchange(friends, {});
    TellServer(shown.unheard, {});
    std::set<std::string> ids;  // the player may have parted with somebody, and may have asked them again
    std::erase_if(shown.players, [&](const Shared<PlayerInfoTO>& player) {
        const std::string id = player->playerId.str();
        return !globalContext.friendsService->IsFriend(id) || !ids.insert(id).second;
    });
    if (shown.players.empty()) return whenClosed();
    auto* dialog =
        globalContext.rootUI->Open<FacebookNotificationRewardDialog>(CurrencyList(), shown.players, Action());
    if (dialog) dialog->Closed.Add({this, [whenClosed](const std::string&) { whenClosed(); }});
}
void FriendMessageNotificationListener::ShowHugsDialog(const Action& whenClosed) {
    const Hugs shown = std::exchange(hugs, {});
    if (shown.players.empty()) return whenClosed();
    auto* dialog = globalContext.rootUI->Open<HugRewardNotificationDialog>(shown.rewards, shown.players, Action(),
                                                                           shown.rewardIndex);
    if (dialog) dialog->Closed.Add({this, [whenClosed](const std::string&) { whenClosed(); }});
}

// ---- Who came by an invitation

void FriendMessageNotificationListener::AcceptLinkFriendRequest(const std::string& id, const Message& message) {
    if (!CountLinkInvitation(*globalContext.player, message)) return;
    TellServer({id}, {});
}

void FriendMessageNotificationListener::WelcomeInvitedFriend(const std::string& id, const Message& message) {
    CountInvitedFriend(*globalContext.player, message);
    const bool isByLink = message.messageType == FriendMessageType::FinishLinkInviteFriendRequest;
    const auto& bots = globalContext.Config().root->friendsConfig->inviteFriendBotIds;
    ClaimFriendRequestReward(id, isByLink && Contains(bots, message.fromInfo->playerId));
}

// Each friend is a token. Prizes are reached by the number of tokens, and use none up.
void FriendMessageNotificationListener::ClaimFriendRequestReward(const std::string& id, bool isBotInvite) {
    const GameConfig& config = globalContext.Config();
    const PlayerCurrencyService& balances = *globalContext.playerCurrencyService;
    PlayerCoreTO& core = *globalContext.player->coreInfo;
    const auto change = std::make_shared<ProcessFriendMessageAuditChange>();
    const AuditedCurrencies currencies(core.currencies);
    balances.TopUpCurrency(core, config.root->friendsConfig->associatedProgressRewardsCurrency, 1);
    const int32_t before = globalContext.player->social->lastClaimedInviteFriendsRewardLevel;
    CurrencyList rewards;
    for (const MetaGameReward& level : config.progressRewardsForInviteFriends) {
        if (level.level <= before || !balances.HasEnoughCurrency(core, level.cost)) continue;
        change->audit.claimedInviteFriendsRewardLevels.push_back(level.level);
        rewards = PlayerCurrencyService::CombineCurrencyLists(
            rewards, config.GetRewardKeyCurrencyAmounts(level.rewardkeys, core.landProgress->landNumber));
    }
    balances.TopUpCurrency(core, rewards);
    change->audit.notificationIds.emplace_back(id);
    change->audit.isBotFriendInvite = isBotInvite;
    Enact(globalContext, change, currencies);
    ShowInviteReward(rewards);
}

// Shows the reward in the popup from which the player invites, and opens that when need be.
void FriendMessageNotificationListener::ShowInviteReward(const CurrencyList& rewards) {
    const Rewards prizes{.currencies = rewards, .heldBack = HeldBack(*globalContext.playerCurrencyService, rewards)};
    const auto play = [prizes](InviteFriendsPopup* popup) { popup->PlayRewardAnimation(1, prizes); };
    const RootUI* rootUI = globalContext.rootUI.get();
    if (auto* open = rootUI ? rootUI->GetPopup<InviteFriendsPopup>() : nullptr) return play(open);
    const OpenPopupAction open(this, [this, play](const Action& whenClosed) {
        auto* popup = globalContext.rootUI->Open<InviteFriendsPopup>();
        if (!popup) return;
        popup->AddCloseAction(whenClosed);
        play(popup);
    });
    globalContext.dialogQueue->AddPopupToQueue(open);
}
