// The server counts the days on which the player comes, and gives each day's pack with the first login.
#pragma once

#include "offline/Answers.h"

struct LoginDay {
    bool isNew = false;      // the pack is in the balances, its chests among those to open
    bool isInitial = false;  // the packs of the first week
};
LoginDay CountLoginDay(OfflineGame& game);
int64_t NextLoginDay(const DailyLoginConfig& rules, int64_t nowMs);  // when it begins
