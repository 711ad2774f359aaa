// By how much running events fill chests above their usual content.
#pragma once

#include <string>

class GlobalContext;

struct ChestBonus {
    int percent = 0;        // 0: no event runs
    std::string eventName;  // of the first one in capitals, a word a line, with the separators of rich texts
};
ChestBonus BonusOfEvents(const GlobalContext& context);
