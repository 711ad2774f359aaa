// The end of an event pays what is left: on the server by what it has heard until then. What the player did before the
// end may come later, from a slow line. Then the end counts anew, so that nothing is paid twice.
#pragma once

#include <functional>
#include <string_view>

#include "model/MetaGameService.h"
#include "offline/Answers.h"

struct EventEnds {
    static constexpr int64_t kLongestWayMs = 15'000;  // to a server, with the time for which the client gathers

    static void BeginRunWhenDue(const MetaGameTemplate& event, OfflineGame& game);
    static void PayWhatIsLeft(const MetaGameTemplate& event, OfflineGame& game);
    static void TakeAsBefore(std::string_view eventId, OfflineGame& game, const std::function<void()>& take);
    // For what events add to something else, such as cards to a chest: the player was promised it while one of them
    // ran. A server hears later what was done, and until then a slow line's clock is behind.
    template <class... Event>
    static int64_t WhenItWasDone(const OfflineGame& game) {
        const int64_t earlierMs = game.nowMs - kLongestWayMs;
        const auto isOn = [&game](int64_t atMs) {
            return (!MetaGameService::GetInProgressMetaGamesOfType<Event>(game.player, game.config, atMs).empty() ||
                    ...);
        };
        return !game.isClientsRecord && !isOn(game.nowMs) && isOn(earlierMs) ? earlierMs : game.nowMs;
    }
};
