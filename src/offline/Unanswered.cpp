#include "offline/Unanswered.h"

#include "model/Fights.h"
#include "model/News.h"
#include "model/TribeHelper.h"
#include "offline/Audits.h"
#include "schema/board_audits.h"
#include "schema/currency.h"
#include "schema/device_files.h"
#include "schema/event_audits.h"
#include "schema/friends.h"
#include "schema/headers.h"
#include "schema/items.h"
#include "schema/model_types.h"
#include "schema/profiles.h"
#include "schema/social_audits.h"
#include "schema/tribe.h"
#include "schema/tribe_audits.h"

namespace {

using Waiting = protobuf::MessageList<SentNotification>;
Waiting& Unanswered(OfflineGame& game) {
    return game.memory.Of<LastingServerMemory>().notifications;
}

bool NeedsAnswer(const SentNotification& notification) {
    switch (notification.notificationType) {
        case SentNotificationType::Attack:
        case SentNotificationType::Raid:
        case SentNotificationType::SocialGift:
        case SentNotificationType::TournamentRewards:
            return true;
        case SentNotificationType::FriendMessage:
            return notification.friendMessageNotificationTO->messageType != FriendMessageType::RemoveFriend;
        case SentNotificationType::Tribe:
            return !notification.tribeMessageNotificationTO->rewardCrates.empty() ||
                   !notification.tribeMessageNotificationTO->gift.empty();
        default:
            return false;
    }
}

}  // namespace

Shared<SentNotification> FindUnanswered(OfflineGame& game, const protobuf::Str& notificationId) {
    const Waiting& all = Unanswered(game);
    for (size_t i = 0; i < all.size(); ++i) {
        if (all[i].notificationId == notificationId) return all.At(i);
    }
    return {};
}

void KeepUntilAnswered(OfflineGame& game, const Shared<SentNotification>& notification) {
    if (!NeedsAnswer(*notification) || FindUnanswered(game, notification->notificationId)) return;
    Unanswered(game).Add(notification);
}

Shared<SentNotification> TakeAnswered(OfflineGame& game, const protobuf::Str& notificationId) {
    const Shared<SentNotification> answered = FindUnanswered(game, notificationId);
    if (!answered) return {};
    std::erase(Unanswered(game).elements, answered);
    game.answered.push_back(notificationId);
    return answered;
}

static void TakeIn(const SentNotification& told, const OfflineGame& game) {
    const auto& news = told.tribeMessageNotificationTO;
    if (news && news->tribeChatTO) KeepTalk(*news->tribeChatTO, game.player);
    if (news && news->messageType == TribeMessageType::RemoveMember) TribeHelper::Remove(game.player, news->tribeId);
    if (news && news->fromInfo) NoteVisit(news->fromInfo->playerId, news->time, game.player);
    const auto& gift = told.socialGiftNotificationTO;
    if (gift) NoteVisit(gift->senderInfo->playerId, gift->time, game.player);
    const auto& message = told.friendMessageNotificationTO;
    if (message) NoteVisit(message->fromInfo->playerId, message->time, game.player);
    if (message && message->messageType == FriendMessageType::AcceptFriendRequest) {
        AddFriend(game.player, message->fromInfo->playerId);
    }
}
void TakeInAtOnce(const SentNotification& told, OfflineGame& game) {
    game.FollowClient([&] { TakeIn(told, game); });
}

static auto KindOf(const SentNotification& told) {
    const auto& message = told.friendMessageNotificationTO;
    const auto& gift = told.socialGiftNotificationTO;
    return std::tuple(told.notificationType, message ? message->messageType : FriendMessageType(),
                      gift && !gift->isCard ? gift->gift[0].currencyTemplateId.view() : std::string_view());
}
Shared<SentNotification> UnlessManyWait(OfflineGame& game, Shared<SentNotification> next) {
    constexpr int kMany = 30;
    const Waiting& all = Unanswered(game);
    const auto isAlike = [&](const SentNotification& told) { return KindOf(told) == KindOf(*next); };
    return std::ranges::count_if(all, isAlike) < kMany ? next : Shared<SentNotification>();
}
static bool Says(const SentNotification& told, FriendMessageType type, const protobuf::Str& playerId) {
    const auto& message = told.friendMessageNotificationTO;
    return message && message->messageType == type && message->fromInfo->playerId == playerId;
}
bool IsUnanswered(OfflineGame& game, FriendMessageType type, const protobuf::Str& playerId) {
    const Waiting& all = Unanswered(game);
    return std::ranges::any_of(all, [&](const SentNotification& told) { return Says(told, type, playerId); });
}
// Notifications that were on their way when the game was closed come with the login, and are not dated after it.
static void ComeBy(int64_t nowMs, SentNotification& notification) {
    auto& message = notification.friendMessageNotificationTO;
    auto& gift = notification.socialGiftNotificationTO;
    if (message && message->time > nowMs) message->time = nowMs;
    if (gift && gift->time > nowMs) gift->time = nowMs;
}
std::vector<Shared<SentNotification>> TellUnanswered(OfflineGame& game) {
    const Waiting& all = Unanswered(game);
    std::vector<Shared<SentNotification>> told;
    for (size_t i = 0; i < all.size(); ++i) {
        told.push_back(all.At(i));
        ComeBy(game.nowMs, *told.back());
        TakeInAtOnce(*told.back(), game);
    }
    return told;
}

// ---- What the client tells of them. A record of the server's own changes as the client's has.

template <class Change>
static void TakeIn(OfflineGame& game, const protobuf::Str& notificationId, Change change) {
    const Shared<const SentNotification> answered = TakeAnswered(game, notificationId);
    if (answered) game.FollowClient([&] { change(*answered); });
}

// Whether an attack was held off, as the news tell. There are no news of an attack that did not count.
static bool IsHeldOff(const PlayerTO& player, const protobuf::Str& notificationId) {
    return std::ranges::any_of(player.social->recentEvents, [&](const EventInfo& news) {
        const bool isIt = news.eventType == EventType::Attack && news.notificationId == notificationId;
        return isIt && (news.amount > 0 || !news.usedSuccessfulPets.empty());  // by a shield, or by a pet
    });
}
static void OnAttackSuffered(const ProcessAttackAudit& audit, OfflineGame& game) {
    const Shared<const SentNotification> attack = TakeAnswered(game, audit.notificationId);
    if (!attack) return;
    game.FollowClient([&] { Fights::SufferAttack(*attack, game.Record()); });
    if (IsHeldOff(game.player, audit.notificationId)) game.Count(StatType::Defend);
}
static void OnRaidSuffered(const ProcessRaidAudit& audit, OfflineGame& game) {
    TakeIn(game, audit.notificationId, [&](const SentNotification& raid) { Fights::SufferRaid(raid, game.Record()); });
}
static void OnInviteAccepted(const AcceptInviteAudit& audit, OfflineGame& game) {
    TakeIn(game, audit.notificationId, [&](const SentNotification& request) {
        AddFriend(game.player, request.friendMessageNotificationTO->fromInfo->playerId);
    });
}
// Drops what the friend has answered: otherwise the next login would tell that they have accepted, and bring them back.
static void OnFriendRemoved(const RemoveFriendAudit& audit, OfflineGame& game) {
    std::erase_if(Unanswered(game).elements, [&](const auto& told) {
        return Says(*Shared<const SentNotification>(told), FriendMessageType::AcceptFriendRequest, audit.playerId);
    });
}
static void OnHugAccepted(const AcceptMetaGameTokenRequestAudit& audit, OfflineGame& game) {
    TakeAnswered(game, audit.notificationId);
}
static void OnGiftClaimed(const ProcessSocialGiftAudit& audit, OfflineGame& game) {
    TakeIn(game, audit.notificationId,
           [&](const SentNotification& gift) { CountGift(gift.socialGiftNotificationTO->gift, game.Record()); });
}
static void OnChatReceived(const ReceiveMessageAudit& audit, OfflineGame& game) {
    for (const protobuf::Str& id : audit.notificationIds) {
        TakeIn(game, id, [&](const SentNotification& message) {
            ReceiveChatLine(game.player, *message.friendMessageNotificationTO);
        });
    }
}
// Requests that the player has deleted need nothing more.
static void OnMessageProcessed(const ProcessFriendMessageAudit& audit, OfflineGame& game) {
    const auto takeIn = [&](const SentNotification& notification) {
        const FriendMessageNotificationTO& message = *notification.friendMessageNotificationTO;
        switch (message.messageType) {
            case FriendMessageType::AcceptMetaGameTokenRequest:
                return (void)ReceiveHug(notification.notificationId, message, game.Record());
            case FriendMessageType::AcceptLinkInviteFriendRequest:
                return (void)CountLinkInvitation(game.player, message);
            case FriendMessageType::AcceptFacebookFriendRequest:
            case FriendMessageType::FinishLinkInviteFriendRequest:
                return CountInvitedFriend(game.player, message);
            default:
                return;
        }
    };
    for (const protobuf::Str& id : audit.notificationIds) TakeIn(game, id, takeIn);
}
static void OnTribeHelped(const TribeProcessReplyMessageAudit& audit, OfflineGame& game) {
    TakeIn(game, audit.notificationId, [&](const SentNotification& reply) {
        for (const MergeItemTO& crate : reply.tribeMessageNotificationTO->rewardCrates) {
            game.player.gameData->crateHolder.Add(crate.Clone());
        }
    });
}
OFFLINE_AUDIT(ProcessAttack, OnAttackSuffered)
OFFLINE_AUDIT(ProcessRaid, OnRaidSuffered)
OFFLINE_AUDIT(AcceptInvite, OnInviteAccepted)
OFFLINE_AUDIT(RemoveFriend, OnFriendRemoved)
OFFLINE_AUDIT(AcceptMetaGameTokenRequest, OnHugAccepted)
OFFLINE_AUDIT(ProcessSocialGift, OnGiftClaimed)
OFFLINE_AUDIT(ReceiveMessage, OnChatReceived)
OFFLINE_AUDIT(ProcessInviteAccepted, OnMessageProcessed)
OFFLINE_AUDIT(TribeProcessReplyMessage, OnTribeHelped)
