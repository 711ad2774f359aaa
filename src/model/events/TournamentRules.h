// Events with a leaderboard. Most say all about it in the fields of their template.
#pragma once

#include "model/MetaGameService.h"
#include "schema/config.h"
#include "schema/friends.h"
#include "schema/tournaments.h"

template <class T>
class TournamentRulesOf : public MetaGameOf<T>, public ITournamentMetaGame {
public:
    using MetaGameOf<T>::MetaGameOf;
    const ITournamentMetaGame* AsTournament() const override { return this; }

    // If an event's games cost tickets, the leaderboard counts the points won with them.
    std::string_view GetTournamentCurrencyID() const override {
        if constexpr (requires { event.associatedTournamentCurrency; }) {
            return event.associatedTournamentCurrency;
        } else {
            return event.associatedCurrency;
        }
    }
    int32_t GetMinCurrencyToJoinLeaderboard() const override {
        if constexpr (requires { event.minCurrencyToJoinLeaderboard; }) return event.minCurrencyToJoinLeaderboard;
        return 0;
    }
    int32_t GetAdditionalDaysToStoreLeaderboards() const override { return DaysToSeeRanking(); }
    int32_t DaysToSeeRanking() const override {
        if constexpr (requires { event.additionalDaysToStoreLeaderboards; }) {
            return event.additionalDaysToStoreLeaderboards;
        }
        return 0;
    }
    int32_t GetMinPlayersToPayRewards() const override {
        if constexpr (requires { event.minPlayersToPayRewards; }) return event.minPlayersToPayRewards;
        return 0;
    }
    int32_t EntriesPerLeaderboard() const override { return event.playersPerLeaderboard; }
    const protobuf::MessageList<TournamentRewards>& GetTournamentRewards() const override {
        return event.tournamentRewards;
    }
    int32_t GetMinPositionForRewards() const override {
        int32_t last = 0;
        for (const TournamentRewards& row : event.tournamentRewards) last = std::max(last, row.minPosition);
        return last;
    }
    bool RequestEndTime(const PlayerTO&, const GameConfig&, int64_t) const override { return false; }

protected:
    using MetaGameOf<T>::event;

    // The leaderboard that the player knows is one of an earlier run.
    bool IsLeaderboardOld(const PlayerTO& player, const GameConfig& config, int64_t nowMs) const {
        const TournamentInfo* known = player.social->tournamentInfo.Find(event.id);
        return known && known->endTime < MetaGameService::GetStartTime(player, config, event, nowMs);
    }
};
