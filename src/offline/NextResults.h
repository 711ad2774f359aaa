// What comes next in place of what would be drawn, for plays, tests and whoever tries something.
#pragma once

#include <deque>
#include <optional>
#include <string>

struct NextResults {  // used up from the front
    std::deque<std::string> questIds;
    std::deque<int> miniGamePositions;
    std::deque<int> scratchCardPrizes;  // how many are won on a card
    std::deque<int> platformSteps;      // or hits on the boss
};

struct ForcedFight {  // what is left open is drawn
    enum class Defence { Nobody, Shield, Pet };
    std::optional<Defence> defence;  // of the land that is attacked
    std::optional<int> finds;        // of a raid's digs
    std::optional<bool> hasChest;
};

template <class T>
std::optional<T> TakeFirst(std::deque<T>& results) {
    if (results.empty()) return {};
    T first = std::move(results.front());
    results.pop_front();
    return first;
}
