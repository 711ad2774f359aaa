// What the days of a week and certain numbers of login days bring. The server gives it, and the game shows it.
#pragma once

#include "schema/daily.h"
#include "schema/player.h"

struct DailyPacks {
    using Packs = protobuf::MessageList<DailyRewardPack>;

    static DailyPacks Of(const PlayerCoreTO& core, const DailyLoginConfig& config, bool isInitial);
    static int DayOfWeek(const PlayerCoreTO& core);  // 1 to 7 of the days in a row; 0: there is none
    static const DailyRewardPack* Find(const Packs& packs, int day);
    const DailyRewardPack* OfDay(int day) const;  // of the week, 1 for the first; null: there is none

    Packs days, gifts;  // in the order of their days
};
