// The people of the offline game, as many as in a real one. Nothing of them is stored: who somebody is follows from
// their number, and how far they are from the day, so each is the same person tomorrow, with more stars. Everybody
// stops playing some day, and somebody new begins in their place.
//
//     const Sailors sailors(game.config, game.nowMs);
//     for (const Sailor& rival : sailors.Everybody()) ...
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "schema/forward/config.h"
#include "schema/profiles.h"

struct Sailor {
    int number = 0, career = 0;
    int64_t stars = 0;
    double daysPlayed = 0;
    int tribe = -1;           // none
    bool isFromHere = false;  // of the player's country
};

class Sailors {
public:
    Sailors(const GameConfig& config, int64_t nowMs);

    Sailor At(int number) const;
    std::vector<Sailor> Everybody() const;
    static std::string IdOf(const Sailor& sailor);
    Shared<PlayerInfoTO> ProfileOf(const Sailor& sailor) const;
    // Somebody who has stopped playing is returned as they were then.
    std::optional<Sailor> Who(std::string_view playerId) const;
    Shared<PlayerInfoTO> Find(std::string_view playerId) const;  // empty: somebody else

    const LandTemplate* ReachedLand(int64_t stars) const;  // by whoever has so many; null: there are no lands

    std::string TribeName(int tribe) const;
    std::string CrestOf(int tribe) const;

    static constexpr int Count = 12000, Tribes = 240;

    // Of anybody: some look in often, others every other day.
    static int64_t LastVisitMs(std::string_view playerId, int64_t nowMs);

    // 0 up to, but not including, 1: always the same for the same numbers.
    static double Chance(int64_t who, int64_t what);

private:
    Sailor During(int number, int career, double age) const;  // `age` goes from 0 to 1

    const GameConfig& config;
    double today;  // in days
    double mostStars = 0;
};
