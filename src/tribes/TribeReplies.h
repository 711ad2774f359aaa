// Members of the tribe have answered what the player asked for: with a card, or with crates for an event.
#pragma once

#include <string>

#include "schema/notifications.h"

class GlobalContext;

namespace TribeReplies {
void ReceiveCards(GlobalContext& context, const std::string& notificationId, const TribeMessageNotificationTO& message);
void ReceiveHelp(GlobalContext& context, const std::string& notificationId, const TribeMessageNotificationTO& message);
}  // namespace TribeReplies
