// The end of an event pays what is left: on the server by what it has heard until then. What the player did before the
// end may come later, from a slow line. Then the end counts anew, so that nothing is paid twice.
#pragma once

#include <functional>
#include <string_view>

#include "offline/Answers.h"

struct EventEnds {
    static void BeginRunWhenDue(const MetaGameTemplate& event, OfflineGame& game);
    static void PayWhatIsLeft(const MetaGameTemplate& event, OfflineGame& game);
    static void TakeAsBefore(std::string_view eventId, OfflineGame& game, const std::function<void()>& take);
};
