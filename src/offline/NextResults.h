// What comes next in place of what would be drawn, for whoever tries something. Used up from the front.
#pragma once

#include <deque>
#include <string>

struct NextResults {
    std::deque<std::string> questIds;
    std::deque<int> miniGamePositions;
    std::deque<int> scratchCardPrizes;  // how many are won on a card
};
