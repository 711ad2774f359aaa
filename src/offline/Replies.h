// What other players answer after a while: to a request, a hug, a message. Like all notifications it comes unasked.
//
//     TellLater(game, 20, [id](OfflineGame& later) { return AcceptanceOf(later, id); });
#pragma once

#include <functional>
#include <vector>

#include "offline/Notifications.h"

// It is made of the record when its time has come; none: they do not answer after all.
using LaterNotification = std::function<Shared<SentNotification>(OfflineGame& game)>;
void TellLater(OfflineGame& game, double seconds, LaterNotification make);

// A friend's answer comes even if the game is closed before: from now on it lies among the unanswered notifications,
// which the next login tells.
void TellSurely(OfflineGame& game, double seconds, const LaterNotification& make);

std::vector<Shared<SentNotification>> TakeDueNotifications(OfflineGame& game);
