// Cards that the player may ask a friend or the tribe for: so many a day, of sets that are open and incomplete.
#pragma once

#include <vector>

#include "schema/currency.h"
#include "schema/forward/chests.h"

class GlobalContext;

namespace CardRequests {

struct Day {
    int32_t done = 0, most = 0;
    int64_t resetTimeMs = 0;
    int64_t lifetimeHours = 0;  // how long a request can be answered
    bool IsOver() const { return done >= most; }
};
Day Today(GlobalContext& context, bool inTribe);  // begins a new day when it has come

struct Missing {
    const CardSetTemplate* set = nullptr;
    std::vector<const CurrencyTemplate*> cards;
};
std::vector<Missing> CardsToAskFor(const GlobalContext& context, bool inTribe);

}  // namespace CardRequests
