// The call of bingo: only the server may say what it brings. That is the player's at once, also when the screen has
// been left by then.
//
//     Answer<Shared<RespCallBingo>> answer = BingoCall::Send(*globalContext, *event);
//     const Shared<RespCallBingo> response = co_await answer;
//     if (!BingoCall::IsGranted(response)) BingoCall::ShowRefusal(*globalContext, response);
#pragma once

#include "engine/core/Routine.h"
#include "schema/event_requests.h"
#include "schema/events.h"

class GlobalContext;

namespace BingoCall {

Answer<Shared<RespCallBingo>> Send(GlobalContext& context, const MetaGameTemplate& event);  // null: none came
bool IsGranted(const Shared<RespCallBingo>& response);
void ShowRefusal(GlobalContext& context, const Shared<RespCallBingo>& response);

bool WasGranted(const MetaGameProgress& progress);  // in this run of the event

}  // namespace BingoCall
