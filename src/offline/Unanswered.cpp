#include "offline/Unanswered.h"

#include "offline/Audits.h"
#include "offline/Gifts.h"
#include "schema/event_audits.h"
#include "schema/friends.h"
#include "schema/headers.h"
#include "schema/model_types.h"
#include "schema/profiles.h"
#include "schema/social_audits.h"

namespace {

using Waiting = protobuf::MessageList<SentNotification>;
struct Unanswered {
    Waiting all;
};

bool NeedsAnswer(const SentNotification& notification) {
    if (notification.notificationType == SentNotificationType::SocialGift) return true;
    if (notification.notificationType != SentNotificationType::FriendMessage) return false;
    const FriendMessageType type = notification.friendMessageNotificationTO->messageType;
    return type == FriendMessageType::FriendRequest || type == FriendMessageType::MetaGameTokenRequest;
}

}  // namespace

static Shared<SentNotification> Find(OfflineGame& game, const protobuf::Str& notificationId) {
    const Waiting& all = game.memory.Of<Unanswered>().all;
    for (size_t i = 0; i < all.size(); ++i) {
        if (all[i].notificationId == notificationId) return all.At(i);
    }
    return {};
}

void KeepUntilAnswered(OfflineGame& game, const Shared<SentNotification>& notification) {
    if (!NeedsAnswer(*notification) || Find(game, notification->notificationId)) return;
    game.memory.Of<Unanswered>().all.Add(notification);
}

void ForgetAnswered(OfflineGame& game, const protobuf::Str& notificationId) {
    Waiting& all = game.memory.Of<Unanswered>().all;
    Waiting left;
    for (size_t i = 0; i < all.size(); ++i) {
        if (all[i].notificationId != notificationId) left.Add(all.At(i));
    }
    all = left;
}

std::vector<Shared<SentNotification>> UnansweredNotifications(OfflineGame& game) {
    const Waiting& all = game.memory.Of<Unanswered>().all;
    std::vector<Shared<SentNotification>> waiting;
    for (size_t i = 0; i < all.size(); ++i) waiting.push_back(all.At(i));
    return waiting;
}

std::string StoreUnanswered(OfflineGame& game) {
    RespHeaders stored;
    stored.notifications = game.memory.Of<Unanswered>().all;
    return protobuf::MessageWriter::ToBytes(stored);
}
void RestoreUnanswered(OfflineGame& game, std::string_view bytes) {
    const Shared<RespHeaders> stored = protobuf::MessageReader::Read<RespHeaders>(bytes);
    game.memory.Of<Unanswered>().all = stored->notifications;
    for (const SentNotification& notification : stored->notifications) {  // the server still has the cards to give
        const SocialGiftNotificationTO* gift = notification.socialGiftNotificationTO.get();
        if (gift && gift->isCard)
            game.memory.Of<SentGifts>().byNotification[notification.notificationId.str()] = gift->gift;
    }
}

static void OnInviteAccepted(const AcceptInviteAudit& accepted, OfflineGame& game) {
    const Shared<const SentNotification> request = Find(game, accepted.notificationId);
    if (request && !game.isClientsRecord) {
        game.player.social->friends.push_back(request->friendMessageNotificationTO->fromInfo->playerId);
    }
    ForgetAnswered(game, accepted.notificationId);
}
static void OnHugAccepted(const AcceptMetaGameTokenRequestAudit& accepted, OfflineGame& game) {
    ForgetAnswered(game, accepted.notificationId);
}
static void OnGiftClaimed(const ProcessSocialGiftAudit& claimed, OfflineGame& game) {
    ForgetAnswered(game, claimed.notificationId);
}
static void OnMessagesDeleted(const ProcessFriendMessageAudit& deleted, OfflineGame& game) {
    for (const protobuf::Str& id : deleted.notificationIds) ForgetAnswered(game, id);
}
OFFLINE_AUDIT(AcceptInvite, OnInviteAccepted)
OFFLINE_AUDIT(AcceptMetaGameTokenRequest, OnHugAccepted)
OFFLINE_AUDIT(ProcessSocialGift, OnGiftClaimed)
OFFLINE_AUDIT(ProcessInviteAccepted, OnMessagesDeleted)
