// The player's tickets for the mini games. The server decides what becomes of them; each of its answers brings the
// ticket as it is now, the last one also what the game has won.
#pragma once

#include "schema/forward/mini_game_requests.h"
#include "schema/mini_games.h"

class GlobalContext;

class MiniGameService {
public:
    explicit MiniGameService(GlobalContext& context) : context(context) {}

    void Keep(const MiniGameTicketInfo& ticket);
    void Credit(const RespClaimMiniGameReward& prize);
    const MiniGameTicketInfo* TicketFor(const std::string& miniGameId) const;
    const MiniGameTicketInfo* FindInProgressMiniGameTicket() const;  // redeemed, and its prize not claimed

    static constexpr double kFirstPauseSeconds = 30;
    double secondsToNextTry = kFirstPauseSeconds;  // of a game that got no answer

private:
    GlobalContext& context;
};
