// The call of bingo, or of the fruit lotto's market: only the server may say what it brings. The
// answer credits it, with the screen or without.
//
//     Answer<BingoCall::Called> answer = BingoCall::Send(*globalContext, *event);
//     const BingoCall::Called called = co_await answer;
//     if (!IsGranted(called.response)) BingoCall::ShowRefusal(*globalContext, *event, called.response, close);
#pragma once

#include "engine/core/Routine.h"
#include "schema/event_requests.h"
#include "schema/events.h"
#include "ui/rewards/UnseenRewards.h"

class GlobalContext;

namespace BingoCall {

struct Called {
    Shared<RespCallBingo> response = {};  // null: none came
    Rewards prizes = {};                  // without the points, which only count on the leaderboard
    Promise unseen = {};                  // whoever shows the prizes calls this off
};
Answer<Called> Send(GlobalContext& context, const MetaGameTemplate& event);
// Whether a call from a screen that has closed still waits for its answer; then the action runs when that has come.
bool IsUnderWay(GlobalContext& context, const MetaGameTemplate& event, Action whenOver);
// Once that has been read, the action closes the screen; where no answer came it stays open, to call again.
void ShowRefusal(GlobalContext& context, const MetaGameTemplate& event, const Shared<RespCallBingo>& response,
                 const Action& close);

bool WasGranted(const MetaGameProgress& progress);  // in this run of the event
// The card is full, or there are enough baskets, and nobody has called yet.
bool IsDue(GlobalContext& context, const MetaGameTemplate& event);

}  // namespace BingoCall
