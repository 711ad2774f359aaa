// What friends send: messages, gifts, hugs, and their answers to those of the player.
#include "model/Effects.h"
#include "model/MetaGameService.h"
#include "offline/Audits.h"
#include "offline/Draws.h"
#include "offline/InventedPlayers.h"
#include "offline/Notifications.h"
#include "offline/Replies.h"
#include "offline/Unanswered.h"
#include "offline/Words.h"
#include "schema/currency.h"
#include "schema/event_audits.h"
#include "schema/friends.h"
#include "schema/model_types.h"
#include "schema/social.h"
#include "schema/social_audits.h"
#include "schema/tournaments.h"

using protobuf::Make;

namespace {

// A friend, or somebody new when there are none.
Shared<PlayerInfoTO> SomeFriend(OfflineGame& game) {
    const auto& friends = std::as_const(game.player).social->friends;
    return friends.empty() ? CreateRandomPlayerInfo() : FindPlayer(game, AnyOf(friends));
}

Shared<SentNotification> Gift(OfflineGame& game, bool isCard, Shared<PlayerInfoTO> from, Shared<CurrencyAmount> what) {
    Shared<SentNotification> notification = NewNotification(SentNotificationType::SocialGift);
    SocialGiftNotificationTO& gift = notification->socialGiftNotificationTO.Ensure();
    gift.senderInfo = std::move(from);
    gift.isCard = isCard;
    gift.time = game.nowMs;
    gift.gift.Add(std::move(what));
    return notification;
}

bool AreHugsGiven(const OfflineGame& game) {
    return MetaGameService::GetFirstInProgressMetaGameOfType<FriendMessageMetaGameTemplate>(game.player, game.config,
                                                                                            game.nowMs);
}

}  // namespace

Shared<SentNotification> GenerateSocialGiftNotification(OfflineGame& game, bool isCard) {
    if (isCard) return Gift(game, true, SomeFriend(game), Make<CurrencyAmount>(AnyCard(game), 1));
    return Gift(game, false, SomeFriend(game), game.config.root->socialGiftConfig->giftEnergy->reward->Clone());
}

Shared<SentNotification> GenerateFriendMessageNotification(OfflineGame& game, FriendMessageType type) {
    switch (type) {
        case FriendMessageType::FriendRequest:
        case FriendMessageType::AcceptFacebookFriendRequest:
            return FriendMessage(game, type, CreateRandomPlayerInfo());
        case FriendMessageType::AcceptFriendRequest:
            return FriendMessage(game, type, CreateRandomPlayerInfo(0, false));
        case FriendMessageType::MetaGameTokenRequest:
        case FriendMessageType::AcceptMetaGameTokenRequest:
            return FriendMessage(game, type, SomeFriend(game));
        case FriendMessageType::SendMessage: {
            Shared<SentNotification> chat = GenerateFriendChatNotification(game, false);
            FriendMessageNotificationTO& message = *chat->friendMessageNotificationTO;
            if (message.messageType == type) message.message = "Hello there!\nThis is a test message.";
            return chat;
        }
        default:
            return {};
    }
}

// Only what can come unasked: nobody accepts a request that was never made.
Shared<SentNotification> GenerateAnyFriendMessage(OfflineGame& game) {
    std::vector<FriendMessageType> possible{FriendMessageType::FriendRequest};
    if (!std::as_const(game.player).social->friends.empty()) {
        possible.push_back(FriendMessageType::SendMessage);
        if (AreHugsGiven(game)) possible.push_back(FriendMessageType::MetaGameTokenRequest);
    }
    constexpr Words kWords[] = {{"Ahoy!", "Ahoi!"},
                                {"How is your land coming along?", "Wie geht es deinem Land?"},
                                {"Have you seen the whale?", "Hast du den Wal gesehen?"},
                                {"I'm off to the map, fair winds!", "Ich segle weiter. Guten Wind!"},
                                {"Your lighthouse looks great!", "Dein Leuchtturm sieht toll aus!"}};
    Shared<SentNotification> notification = GenerateFriendMessageNotification(game, AnyOf(possible));
    FriendMessageNotificationTO& message = *notification->friendMessageNotificationTO;
    if (message.messageType == FriendMessageType::SendMessage) message.message = AnyOf(kWords).In(game.Core().language);
    return notification;
}

// Somebody who writes to a player without friends becomes the first friend. A client with a record of its own would not
// hear of that, so there somebody first asks to be friends.
Shared<SentNotification> GenerateFriendChatNotification(OfflineGame& game, bool asksForCard) {
    const bool isFirst = std::as_const(game.player).social->friends.empty();
    if (isFirst && !game.isClientsRecord) {
        return GenerateFriendMessageNotification(game, FriendMessageType::FriendRequest);
    }
    const Shared<PlayerInfoTO> from = SomeFriend(game);
    if (isFirst) AddFriend(game.player, from->playerId);
    Shared<SentNotification> notification = FriendMessage(game, FriendMessageType::SendMessage, from);
    FriendMessageNotificationTO& message = *notification->friendMessageNotificationTO;
    if (asksForCard) message.cardId = AnyCard(game);
    message.message = AnyChatText();
    return notification;
}

// ---- Answers

// Friends who are hugged hug back, all at about the same time, and some begin anew.
static void OnHugSent(const MetaGameTokenRequestAudit& hug, OfflineGame& game) {
    TellSurely(game, Random::Between(10, 12), [id = hug.playerId](OfflineGame& later) {
        return FriendMessage(later, FriendMessageType::AcceptMetaGameTokenRequest, FindPlayer(later, id));
    });
    if (Random::Below(3) != 0) return;
    TellSurely(game, Random::Between(60, 180), [id = hug.playerId](OfflineGame& later) {
        return UnlessManyWait(later,
                              FriendMessage(later, FriendMessageType::MetaGameTokenRequest, FindPlayer(later, id)));
    });
}
OFFLINE_AUDIT(MetaGameTokenRequest, OnHugSent)

// Half of them send something, too.
static void OnGiftSent(const SendSocialGiftToFriendAudit& sent, OfflineGame& game) {
    if (Random::Below(2) == 0 || sent.currenciesGift.empty()) return;
    const SocialGiftConfig& gifts = *game.config.root->socialGiftConfig;
    const bool isPumpkin = sent.currenciesGift[0].currencyTemplateId == gifts.giftPumpkin->reward->currencyTemplateId;
    TellSurely(game, Random::Between(20, 180), [id = sent.playerId, isPumpkin](OfflineGame& later) {
        const SocialGiftConfig& now = *later.config.root->socialGiftConfig;
        return UnlessManyWait(later, Gift(later, false, FindPlayer(later, id),
                                          (isPumpkin ? now.giftPumpkin : now.giftEnergy)->reward->Clone()));
    });
}
OFFLINE_AUDIT(SendSocialGiftToFriend, OnGiftSent)

namespace {
struct FriendSaid {
    size_t lines = 0;  // one after the other: nobody repeats what has just been said
};
}  // namespace

// A friend who is asked for a card sends it if it can be sent, and says a word in any case.
static void OnMessageSent(const SendMessageAudit& sent, OfflineGame& game) {
    constexpr Words kAnswers[] = {{"Ahoy!", "Ahoi!"},
                                  {"Good to hear from you!", "Schön, von dir zu hören!"},
                                  {"How is your land coming along?", "Wie geht es deinem Land?"},
                                  {"See you on the merge board", "Wir sehen uns beim Kombinieren"},
                                  {"Fair winds!", "Guten Wind!"},
                                  {"Ha, that's true", "Ha, stimmt"}};
    constexpr Words kOnItsWay{"On its way to your gifts!", "Liegt gleich bei deinen Geschenken!"};
    if (!sent.cardId.empty()) {
        TellSurely(game, Random::Between(15, 60), [id = sent.playerId, card = sent.cardId](OfflineGame& later) {
            return Gift(later, true, FindPlayer(later, id), Make<CurrencyAmount>(card, 1));
        });
    }
    const Words& words =
        sent.cardId.empty() ? kAnswers[game.memory.Of<FriendSaid>().lines++ % std::size(kAnswers)] : kOnItsWay;
    TellSurely(game, Random::Between(5, 15),
               [id = sent.playerId, text = words.In(game.Core().language)](OfflineGame& later) {
                   Shared<SentNotification> answer =
                       FriendMessage(later, FriendMessageType::SendMessage, FindPlayer(later, id));
                   answer->friendMessageNotificationTO->message = text;
                   return answer;
               });
}
OFFLINE_AUDIT(SendMessage, OnMessageSent)
