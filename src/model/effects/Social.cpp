// Friends, gifts, messages and mail.
#include "codec/Codec.h"
#include "engine/core/Contains.h"
#include "model/Days.h"
#include "model/Effects.h"
#include "model/PlayerCurrencyService.h"
#include "model/Turns.h"
#include "schema/board_audits.h"
#include "schema/currency.h"
#include "schema/currency_types.h"
#include "schema/friends.h"
#include "schema/model_types.h"
#include "schema/notifications.h"
#include "schema/player.h"
#include "schema/profiles.h"
#include "schema/progress_audits.h"
#include "schema/social_audits.h"

namespace {

// Energy, pumpkins or cards: the kinds that are counted.
CurrencyType KindOf(const CurrencyList& gift, const GameConfig& config) {
    if (gift.empty()) return CurrencyType::Energy;
    if (PlayerCurrencyServiceV2::IsCardCurrency(gift[0], config)) return CurrencyType::Cards;
    return AmountOf(gift, CurrencyType::Pumpkin) > 0 ? CurrencyType::Pumpkin : CurrencyType::Energy;
}

}  // namespace

// ---- Friends

void AddFriend(PlayerTO& player, std::string_view playerId) {
    auto& friends = player.social->friends;
    if (!Contains(friends, playerId)) friends.insert(friends.begin(), protobuf::Str(playerId));
}
void TakeEffect(const RemoveFriendAudit& audit, const RecordNow& record) {
    std::erase(record.player.social->friends, audit.playerId);
}

// All that the attacker has done counts as settled.
void TakeEffect(const UseRevengeWarrantAudit& audit, const RecordNow& record) {
    record.player.gameData->revengePlayerId = audit.revengePlayerId;
    BeginFight(record.player, GameState::Attack);
    for (EventInfo& event : record.player.social->recentEvents) {
        if (event.playerInfo && event.playerInfo->playerId == audit.revengePlayerId) event.isRevenged = true;
    }
}

// ---- Invitations

// Several players on one device count once.
bool CountLinkInvitation(PlayerTO& player, const FriendMessageNotificationTO& accepted) {
    PlayerSocialDataTO& social = *player.social;
    const protobuf::Str& playerId = accepted.fromInfo->playerId;
    const bool isKnown = Contains(social.friendsLinkInvitedPending, playerId) ||
                         Contains(social.friendsInvitedRewarded, playerId) ||
                         Contains(social.friendsLinkInvitedNonRewarded, playerId);
    if (isKnown) return false;
    const bool isKnownDevice = Contains(social.friendsLinkInvitedDeviceIds, accepted.deviceId);
    (isKnownDevice ? social.friendsLinkInvitedNonRewarded : social.friendsLinkInvitedPending).push_back(playerId);
    if (!isKnownDevice) social.friendsLinkInvitedDeviceIds.push_back(accepted.deviceId);
    return true;
}
void CountInvitedFriend(PlayerTO& player, const FriendMessageNotificationTO& joined) {
    PlayerSocialDataTO& social = *player.social;
    const protobuf::Str& playerId = joined.fromInfo->playerId;
    const bool isByLink = joined.messageType == FriendMessageType::FinishLinkInviteFriendRequest;
    if (isByLink) std::erase(social.friendsLinkInvitedPending, playerId);
    social.friendsInvited.push_back(playerId);
    social.friendsInvitedRewarded.push_back(playerId);
}
void TakeEffect(const ProcessFriendMessageAudit& audit, const RecordNow& record) {
    int32_t& claimed = record.player.social->lastClaimedInviteFriendsRewardLevel;
    for (const int32_t level : audit.claimedInviteFriendsRewardLevels) claimed = std::max(claimed, level);
}
void TakeEffect(const FinishInviteAudit&, const RecordNow& record) {
    record.player.social->linkInviteFinish = true;
}

// ---- Gifts

void TakeEffect(const SendSocialGiftToFriendAudit& audit, const RecordNow& record) {
    const CurrencyType kind = KindOf(audit.currenciesGift, record.config);
    const int64_t endOfDay = EndOfDay(audit.time == 0 ? record.nowMs : int64_t{audit.time});
    if (endOfDay == EndOfDay(record.nowMs)) {  // older games tell the time here, and may tell of yesterday
        GiftsToday(record.player, kind).amountSendToday += static_cast<int32_t>(audit.currenciesGift.size());
    }
    if (kind == CurrencyType::Cards) return;
    SocialGiftSendInfo& sent =
        record.player.social->socialGiftSendInfo.Ensure(audit.playerId, &SocialGiftSendInfo::sendToPlayerId);
    (kind == CurrencyType::Pumpkin ? sent.lastGiftPumpkinResetTime : sent.lastGiftEnergyResetTime) = endOfDay;
}
void CountGift(const CurrencyList& claimed, const RecordNow& record) {
    ++GiftsToday(record.player, KindOf(claimed, record.config)).amountReceiveToday;
}

// ---- Messages

// Lines are known by their time: a second one of the same millisecond takes the next.
static SocialChatTO& AddChatLine(PlayerTO& player, const protobuf::Str& friendId, Shared<SocialChatTO> line) {
    auto& lines = player.social->socialChatInfo.Ensure(friendId, &SocialChatInfo::friendId).socialChats;
    while (lines.Contains(line->time)) ++line->time;
    lines.Put(line->time, line);
    return *lines.Find(line->time);
}
void TakeEffect(const SendMessageAudit& audit, const RecordNow& record) {
    auto line = protobuf::Make<SocialChatTO>();
    line->time = record.nowMs;
    line->text = audit.message;
    line->cardId = audit.cardId;
    line->direction = SocialChatDirection::OUT;
    AddChatLine(record.player, audit.playerId, line);
    if (!audit.cardId.empty()) ++CardRequestsToFriends(record.player).done;
}
SocialChatTO& ReceiveChatLine(PlayerTO& player, const FriendMessageNotificationTO& message) {
    auto line = protobuf::Make<SocialChatTO>();
    line->time = message.time;
    line->text = message.message;
    line->cardId = message.cardId;
    line->unread = true;
    line->direction = SocialChatDirection::IN;
    return AddChatLine(player, message.fromInfo->playerId, line);
}
void TakeEffect(const ReadMessageAudit& audit, const RecordNow& record) {
    SocialChatInfo* chat = record.player.social->socialChatInfo.Find(audit.friendPlayerId);
    for (const int64_t time : audit.times) {
        if (SocialChatTO* line = chat ? chat->socialChats.Find(time) : nullptr) line->unread = false;
    }
}

void TakeEffect(const ReadMailboxMailAudit& audit, const RecordNow& record) {
    if (MailboxMailInfo* mail = record.player.social->mailboxMails.Find(audit.notificationId)) mail->unread = false;
}
void TakeEffect(const ClaimMailboxRewardAudit& audit, const RecordNow& record) {
    MailboxMailInfo* mail = record.player.social->mailboxMails.Find(audit.notificationId);
    if (mail) mail->unread = mail->unclaimed = false;
}
