// Every leaderboard of the game as the server last told it: a routine asks for each from time to time, and screens show
// what is known and listen for news.
//
//     leaderboardService->AddListener(LeaderboardType::Country, LeaderboardUpdateEvent::To<&Board::OnUpdated>(this));
//     leaderboardService->RefreshLeaderboard(LeaderboardType::Country);
//
// Boards of tournaments go by the event's id. Positions count from 1; 0 is not on the board, or not known yet.
#pragma once

#include <map>
#include <memory>
#include <string>

#include "engine/core/Callback.h"
#include "engine/core/Routine.h"
#include "schema/forward/events.h"
#include "schema/forward/social_requests.h"
#include "schema/friends.h"
#include "schema/request_types.h"

class BackEndServiceCommand;
class GlobalContext;

// The board, the player's position, and that of the player's tribe.
using LeaderboardUpdateEvent = Callback<const Shared<LeaderBoardTO>&, int, int>;

struct CachedLeaderboardInfo {
    Shared<LeaderBoardTO> leaderboardTO;  // empty until the first answer
    int playerPosition = 0, tribePosition = 0;
    int64_t lastUpdateTime = 0;  // server milliseconds
    Event<const Shared<LeaderBoardTO>&, int, int> onUpdated;
    std::weak_ptr<BackEndServiceCommand> asked;  // whose answer may still come: none does after a new login
    std::string tribe;                           // the player's, and its season, when the board was asked for
};

class LeaderboardService : public Tracked {
public:
    explicit LeaderboardService(GlobalContext& context);

    void ForgetBoards();                            // they have the place of another player
    void RefreshLeaderboard(LeaderboardType type);  // does nothing when the board has just come
    void AddListener(LeaderboardType type, LeaderboardUpdateEvent listener);
    void RemoveListener(LeaderboardType type, const LeaderboardUpdateEvent& listener);
    Shared<LeaderBoardTO> GetLeaderboardTO(LeaderboardType type) const;
    int GetPlayerPosition(LeaderboardType type) const;
    int GetTribePosition(LeaderboardType type) const;
    void UpdatePlayerPosition(LeaderboardType type, int newPosition);  // moves the player's entry there
    // The same when the player's entry stands there already.
    void UpdatePlayerPositionBaseOnNewPosition(LeaderboardType type, int newPosition);
    void UpdateTribePosition(LeaderboardType type, int newPosition);

    void RefreshTournamentLeaderboard(const MetaGameTemplate& metaGame, bool forceToRefresh, Action onRefreshed = {});
    void AddTournamentListener(const std::string& metaGameId, LeaderboardUpdateEvent listener);
    void RemoveTournamentListener(const std::string& metaGameId, const LeaderboardUpdateEvent& listener);
    Shared<LeaderBoardTO> GetTournamentLeaderboardTO(const std::string& metaGameId) const;
    int GetTournamentPlayerPosition(const std::string& metaGameId) const;
    void UpdateTournamentPlayerPosition(const std::string& metaGameId, int newPosition);
    void UpdateTournamentPlayerPositionBasedOnNewPosition(const std::string& metaGameId, int newPosition);

    // Puts the player's balance of today into the board and gives the place that it earns there.
    int UpdateLeaderboardWithLocalPlayerIfNecessary(Shared<LeaderBoardTO> leaderboard, int playerPosition,
                                                    const std::string& currencyId) const;
    // Points have made the player a part of it since the server wrote it.
    bool PlayerShouldBelongToLeaderboardButLeaderboardNotInclude(const LeaderBoardTO& leaderboard,
                                                                 const std::string& currencyId) const;

    // The news tell the player of a climb into a better band of places.
    void NotifyPositionChange(LeaderboardType type, int newPosition) const;
    int GetNotificationThresholdForPosition(int position) const;  // -1: beyond all of them

    static constexpr int RefreshIntervalMSDefault = 30000, MinUpdateIntervalMSDefault = 10000;
    static constexpr int WaitTimeBetweenCommandsSecondsDefault = 3;  // the configuration may ask for more, not for less

private:
    Routine RefreshFromTimeToTime();
    bool HasBoard(LeaderboardType type) const;
    bool IsOlderThan(const CachedLeaderboardInfo* board, int64_t ageMs) const;
    std::string OwnTribeAndSeason() const;
    void Ask(CachedLeaderboardInfo& board, const std::shared_ptr<BackEndServiceCommand>& command);
    bool MayAskAgain(const CachedLeaderboardInfo& board) const;
    void Store(CachedLeaderboardInfo& board, const RespGetLeaderboard& answer, int playerPosition);
    static void MovePlayer(CachedLeaderboardInfo& board, int newPosition);

    GlobalContext& globalContext;
    std::map<LeaderboardType, CachedLeaderboardInfo> cachedLeaderboards;
    std::map<std::string, CachedLeaderboardInfo> cachedTournamentLeaderboards;
};
