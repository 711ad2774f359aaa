// Events in which something hides: behind one of many the player finds a prize, or an end.
#pragma once

#include "model/events/RoundGameRules.h"

// These end with their schedule; only the leaderboard itself can be looked at for some days more, `DaysToSeeRanking`.
template <class T>
class BoxesRulesOf : public RoundGameRulesOf<T> {
public:
    using RoundGameRulesOf<T>::RoundGameRulesOf;
    int32_t GetAdditionalDaysToStoreLeaderboards() const override { return 0; }
    bool RequestEndTime(const PlayerTO& player, const GameConfig& config, int64_t nowMs) const override {
        return this->IsLeaderboardOld(player, config, nowMs);
    }
};
