// What a screen shows and only the server knows: a list, a board, a profile. The response is empty when the server has
// refused or the seconds are over; one that comes later is forgotten. An example: BackEndServiceCommand.h.
#pragma once

#include "app/GameRpcService.h"
#include "app/GlobalContext.h"
#include "net/BackEndServiceCommand.h"

template <class Command>
auto Fetch(GlobalContext& context, const std::shared_ptr<Command>& command, double seconds) {
    context.gameRpcService->ExecuteCmd(command);
    return command->Reply(seconds);
}
