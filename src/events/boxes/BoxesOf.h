// Events in which something hides: behind one of many the player finds a prize, or an end.
#pragma once

#include "app/LocalisationRepository.h"
#include "events/base/RoundGameOf.h"

// These end with their schedule; only the leaderboard itself can be looked at for some days more, `DaysToSeeRanking`.
template <class T>
class BoxesOf : public RoundGameOf<T> {
public:
    using RoundGameOf<T>::RoundGameOf;
    int32_t GetAdditionalDaysToStoreLeaderboards() const override { return 0; }
    bool RequestEndTime(const PlayerTO& player, const GameConfig& config, int64_t nowMs) const override {
        return this->IsLeaderboardOld(player, config, nowMs);
    }
    std::string GetTournamentTitle(const LocalisationRepository& localisation) const override {
        return localisation.GetMetaGameName(this->event.nameTextId);
    }
    std::string_view GetTournamentIconName() const override { return this->event.iconName; }
};
