// How the game server decides a turn on the platforms.
#pragma once

#include <cstdint>
#include <deque>

struct PlatformState {                  // what the server remembers between turns
    std::deque<int32_t> forcedAmounts;  // of platforms or hits, in place of luck
};
