// Players by a currency: stars in the country and the world, or the points of a tournament, with what each place
// brings. It follows what the leaderboard service learns while it is there. The theme's parts `playerBoard` and
// `tournamentBoard` are two in the game's look:
//
//     tournamentLeaderboard: tournamentBoard *x*
//
//     tournamentLeaderboard->InitDependencies(context);
//     tournamentLeaderboard->SetTournament(event, minPlayersToPayRewards);
//     tournamentLeaderboard->ShowLeaderBoard(LeaderboardType::Tournament, onPosition, onPlayers);
#pragma once

#include "schema/forward/events.h"
#include "schema/friends.h"
#include "social/boards/LeaderBoard.h"
#include "social/boards/LeaderBoardElement.h"

class StandardLeaderBoard final : public LeaderBoard {
    UI_COMPONENT(StandardLeaderBoard, LeaderBoard)
public:
    void SetTournament(const MetaGameTemplate& event, int minPlayers);
    void ShowLeaderBoard(LeaderboardType type) override { ShowLeaderBoard(type, {}); }
    // The callbacks get the player's place on the board, and all of it, at each change.
    void ShowLeaderBoard(LeaderboardType type, Callback<int> playerPositionUpdated,
                         Callback<const LeaderBoardTO&> playersUpdated = {});

    int numPlayersInLeaderboard() const;
    int minPlayersToPayRewards() const { return m_minPlayersToPayRewards; }
    CurrencyList GetRewardsForPosition(int position) const;

    Event<const LeaderBoardTO&> onPlayersInLeaderboardUpdated;

private:
    LeaderBoardScore Score() const;
    void Ask();
    void AskAgain() override { Ask(); }
    void OnLeaderboardUpdated(const Shared<LeaderBoardTO>& list, int position, int tribePosition);
    void DisplayLocalPlayer();
    void FillRow(Object& row, int index) override;
    void SetUp(LeaderBoardElement& row, int rank, const Shared<PlayerInfoTO>& player);

    LeaderboardType leaderboardType = LeaderboardType::Unknown;
    std::string tournamentId;
    int m_minPlayersToPayRewards = 0;
    Shared<LeaderBoardTO> received;
    Callback<int> onPlayerPositionUpdated;
};
