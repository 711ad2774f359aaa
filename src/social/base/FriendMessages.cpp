#include "social/base/FriendMessages.h"

#include "app/GlobalContext.h"
#include "app/LocalPlayerDataStore.h"
#include "app/PlayerCache.h"
#include "app/ServerTime.h"
#include "config/GameConfig.h"
#include "model/MetaGameService.h"
#include "net/AuditChange.h"
#include "net/Enact.h"
#include "schema/model_types.h"
#include "schema/social_audits.h"
#include "social/base/FriendsService.h"

std::vector<FriendMessage> FriendMessages::Requests(const GlobalContext& context, FriendMessage::Kind kind) {
    std::vector<FriendMessage> requests;
    const FriendsService& service = *context.friendsService;
    if (kind == FriendMessage::TribeInvitation) {
        for (const TribeFriendNotification& invitation : service.tribeFriendNotifications) {
            const TribeMessageNotificationTO& message = *invitation.TribeFriendMessageNotificationTO;
            if (message.messageType != TribeMessageType::RecruitMember || !message.fromInfo) continue;
            requests.push_back({.kind = kind,
                                .id = invitation.Id,
                                .tribeId = message.tribeId.str(),
                                .from = message.fromInfo,
                                .timeMs = message.time});
        }
        return requests;
    }
    const FriendMessageType wanted =
        kind == FriendMessage::Hug ? FriendMessageType::MetaGameTokenRequest : FriendMessageType::FriendRequest;
    for (const FriendNotification& notification : service.friendNotifications) {
        const FriendMessageNotificationTO& message = *notification.FriendMessageNotificationTO;
        if (message.messageType != wanted) continue;
        requests.push_back({.kind = kind, .id = notification.Id, .from = message.fromInfo, .timeMs = message.time});
    }
    return requests;
}

std::vector<FriendMessage> FriendMessages::Chats(const GlobalContext& context) {
    std::vector<FriendMessage> chats;
    for (const SocialChatInfo& chat : context.Player().social->socialChatInfo) {
        if (chat.socialChats.empty()) continue;
        FriendMessage shown{.kind = FriendMessage::Chat, .id = chat.friendId.str()};
        for (const SocialChatTO& line : chat.socialChats) {
            if (line.time > shown.timeMs) shown.isAnswered = line.direction == SocialChatDirection::OUT;
            shown.timeMs = std::max<int64_t>(shown.timeMs, line.time);
            shown.isUnread = shown.isUnread || line.unread;
        }
        const PlayerCache::Entry known = context.playerCache->GetPlayerDataByPlayerId(shown.id);
        shown.from = known->playerLandInfo ? known->playerLandInfo->playerInfo : Shared<PlayerInfoTO>();
        if (!shown.from) {
            shown.from = protobuf::Make<PlayerInfoTO>();
            shown.from->playerId = shown.id;
        }
        chats.push_back(std::move(shown));
    }
    return chats;
}

std::vector<FriendMessage> FriendMessages::All(const GlobalContext& context) {
    std::vector<FriendMessage> all = Chats(context);
    for (const auto kind : {FriendMessage::FriendRequest, FriendMessage::Hug, FriendMessage::TribeInvitation}) {
        for (FriendMessage& request : Requests(context, kind)) all.push_back(std::move(request));
    }
    std::ranges::stable_sort(all, std::greater<>(), &FriendMessage::timeMs);
    return all;
}

// Not simply up to now: what was sent before this moment may still be on its way, and has not been seen.
void FriendMessages::MarkRequestsAsSeen(GlobalContext& context) {
    int64_t& seenMs = context.localPlayerDataStore->localData->requestsSeenMs;
    for (FriendNotification& notification : context.friendsService->friendNotifications) {
        notification.MessageRead = true;
        seenMs = std::max(seenMs, notification.FriendMessageNotificationTO->time + 1);
    }
    for (TribeFriendNotification& invitation : context.friendsService->tribeFriendNotifications) {
        invitation.MessageRead = true;
        seenMs = std::max(seenMs, invitation.TribeFriendMessageNotificationTO->time + 1);
    }
    context.localPlayerDataStore->SaveFile();
    context.friendsService->onMessagesRead();
}

void FriendMessages::MarkHugsAsSeen(GlobalContext& context) {
    for (FriendNotification& known : context.friendsService->friendNotifications) {
        const bool isHug = known.FriendMessageNotificationTO->messageType == FriendMessageType::MetaGameTokenRequest;
        known.MessageRead = known.MessageRead || isHug;
    }
    context.friendsService->onMessagesRead();
}

void FriendMessages::MarkChatAsRead(GlobalContext& context, const std::string& friendId) {
    const SocialChatInfo* chat = context.player->social->socialChatInfo.Find(friendId);
    if (!chat) return;
    const auto change = std::make_shared<ReadMessageAuditChange>();
    for (const SocialChatTO& line : chat->socialChats) {
        if (line.unread && line.direction == SocialChatDirection::IN) change->audit.times.push_back(line.time);
    }
    if (change->audit.times.empty()) return;
    change->audit.friendPlayerId = friendId;
    context.friendsService->SubtractUnreadChatMessages(static_cast<int>(change->audit.times.size()));
    Enact(context, change);
    context.friendsService->onMessagesRead();
}

bool FriendMessages::CanAcceptHugs(const GlobalContext& context) {
    const auto* event = MetaGameService::GetFirstInProgressMetaGameOfType<FriendMessageMetaGameTemplate>(
        *context.player, context.Config(), context.serverTime->NowMs());
    return event && !MetaGame::Of(*event)->IsComplete(*context.player);
}
int FriendMessages::NumHugsToAccept(const GlobalContext& context) {
    return CanAcceptHugs(context) ? static_cast<int>(Requests(context, FriendMessage::Hug).size()) : 0;
}

bool FriendMessages::AcceptHug(GlobalContext& context, const std::string& notificationId) {
    if (!CanAcceptHugs(context) || !context.friendsService->AcceptMetaGameTokenInvite(notificationId)) return false;
    context.friendsService->RemoveFriendNotification(notificationId);
    return true;
}
