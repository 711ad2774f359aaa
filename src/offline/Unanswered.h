// Requests, hugs and gifts that the player has yet to answer. A server tells them again after each login, and so does
// the offline game, which keeps them in a file beside the player's record.
#pragma once

#include <string>
#include <vector>

#include "offline/Notifications.h"

void KeepUntilAnswered(OfflineGame& game, const Shared<SentNotification>& notification);  // nothing for the other kinds
void ForgetAnswered(OfflineGame& game, const protobuf::Str& notificationId);
std::vector<Shared<SentNotification>> UnansweredNotifications(OfflineGame& game);  // the oldest first

std::string StoreUnanswered(OfflineGame& game);
void RestoreUnanswered(OfflineGame& game, std::string_view bytes);
