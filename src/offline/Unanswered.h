// What others have done or sent, until the client tells that it has taken it in, or what the player has answered. A
// server tells the rest again after each login, and so does the offline game.
#pragma once

#include <string>
#include <vector>

#include "offline/Notifications.h"

void KeepUntilAnswered(OfflineGame& game, const Shared<SentNotification>& notification);  // nothing for the other kinds
Shared<SentNotification> FindUnanswered(OfflineGame& game, const protobuf::Str& notificationId);  // null: none waits
// Null: it was answered before.
Shared<SentNotification> TakeAnswered(OfflineGame& game, const protobuf::Str& notificationId);
// Empty when many of its kind wait: nobody goes on writing to who never answers. What the player leaves lying, such as
// requests, or pumpkins until their next night, keeps nothing else away.
Shared<SentNotification> UnlessManyWait(OfflineGame& game, Shared<SentNotification> next);
bool IsUnanswered(OfflineGame& game, FriendMessageType type, const protobuf::Str& playerId);  // what that friend says
std::vector<Shared<SentNotification>> TellUnanswered(OfflineGame& game);  // to a new login, the oldest first
// Friends and talk are in the client's record as soon as it hears of them, and then in a server's own record, too.
void TakeInAtOnce(const SentNotification& told, OfflineGame& game);
