// How many cards are in a chest: some events add to them.
#pragma once

#include <cstdint>

#include "schema/forward/config.h"
#include "schema/forward/player.h"

int32_t CardsWithEvents(int32_t usual, const PlayerTO& player, const GameConfig& config, int64_t nowMs);
