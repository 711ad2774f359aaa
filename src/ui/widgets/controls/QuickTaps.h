// For a button that pays or switches something to and fro: the second of two quick taps would pay a price that nobody
// has seen yet, or put away what the first has shown. That it does not hit another
// button that has come up under the finger is seen to by PointerInput.
//
//     if (taps.IsTooSoon()) return;
#pragma once

#include "config/GameConfigConstants.h"
#include "engine/device/Time.h"

class QuickTaps {
public:
    bool IsTooSoon() {  // after the last one that counted
        const double now = Time::Seconds();
        if (now - last < GameConfigConstants::DoubleClickMaxTime) return true;
        last = now;
        return false;
    }

private:
    double last = -1;
};
