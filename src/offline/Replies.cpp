#include "offline/Replies.h"

#include "offline/Tournaments.h"
#include "offline/Unanswered.h"
#include "schema/notifications.h"

namespace {
struct Replies {
    std::multimap<int64_t, LaterNotification> byDueTimeMs;
};
}  // namespace

void TellLater(OfflineGame& game, double seconds, LaterNotification make) {
    game.memory.Of<Replies>().byDueTimeMs.emplace(game.nowMs + static_cast<int64_t>(seconds * 1000), std::move(make));
}

void TellSurely(OfflineGame& game, double seconds, const LaterNotification& make) {
    OfflineGame later = game;
    later.nowMs += static_cast<int64_t>(seconds * 1000);
    const Shared<SentNotification> notification = make(later);
    if (!notification) return;
    KeepUntilAnswered(game, notification);
    const auto find = [id = notification->notificationId](OfflineGame& then) { return FindUnanswered(then, id); };
    TellLater(game, seconds, find);
}

std::vector<Shared<SentNotification>> TakeDueNotifications(OfflineGame& game) {
    auto& waiting = game.memory.Of<Replies>().byDueTimeMs;
    std::vector<Shared<SentNotification>> due = TakeTournamentResults(game);
    while (!waiting.empty() && waiting.begin()->first <= game.nowMs) {
        const LaterNotification make = std::move(waiting.extract(waiting.begin()).mapped());
        const Shared<SentNotification> notification = make(game);
        if (!notification) continue;
        KeepUntilAnswered(game, notification);
        TakeInAtOnce(*notification, game);
        due.push_back(notification);
    }
    return due;
}
