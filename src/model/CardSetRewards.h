// What a full set of cards brings, and what an event adds to that while it runs.
#pragma once

#include <cstdint>

#include "config/CurrencyList.h"
#include "schema/forward/chests.h"
#include "schema/forward/config.h"
#include "schema/forward/player.h"

struct CardSetRewards {
    CurrencyList usual, bonus;
    static CardSetRewards Of(const CardSetTemplate& set, const PlayerTO& player, const GameConfig& config,
                             int64_t nowMs);
};
