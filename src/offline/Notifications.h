// What other players do meanwhile, as a server would tell it: attacks, raids, gifts, messages. Nobody but these
// functions does any of it. They leave the player's record as it is, but for what awards count, and for members of the
// tribe and friends who speak up.
#pragma once

#include "offline/Answers.h"
#include "schema/notifications.h"

using SentNotification = tallowbay::gamemodel::NotificationTO;
using SentNotificationType = tallowbay::gamemodel::NotificationType;

SentNotificationType RandomNotificationType();
// One of that kind, all else by chance; null for kinds that answer the player, and for fights below a peace shield.
Shared<SentNotification> GenerateNotification(OfflineGame& game, SentNotificationType type);

// ---- From friends, as long as the player has any, or else from strangers: FriendMessages.cpp
Shared<SentNotification> GenerateSocialGiftNotification(OfflineGame& game, bool isCard);  // a card, or else energy
Shared<SentNotification> GenerateFriendMessageNotification(OfflineGame& game, FriendMessageType type);
Shared<SentNotification> GenerateAnyFriendMessage(OfflineGame& game);  // what comes without being asked for
Shared<SentNotification> GenerateFriendChatNotification(OfflineGame& game, bool asksForCard);

// ---- In the tribe. Null: the player is in none.
Shared<SentNotification> GenerateTribeNotification(const OfflineGame& game, TribeMessageType type);
Shared<SentNotification> GenerateTribeChatNotification(OfflineGame& game, int64_t timeMs);  // 0: in the last three days
Shared<SentNotification> GenerateWishTreeNotification(const OfflineGame& game, int64_t pointsGain);
Shared<SentNotification> GenerateTribeHelpNotification(const OfflineGame& game, TribeChatType asked);

// ---- To be filled in; each has an id of its own
Shared<SentNotification> NewNotification(SentNotificationType type);
Shared<SentNotification> FriendMessage(const OfflineGame& game, FriendMessageType type, Shared<PlayerInfoTO> from);
Shared<SentNotification> TribeMessage(const OfflineGame& game, TribeMessageType type);

// ---- What they talk about
protobuf::Str AnyCard(const OfflineGame& game);  // of a set that the player has open, as in chests
const char* AnyChatText();
