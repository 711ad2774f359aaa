// The debug endpoints of the game server in use, which do what no player may: give currencies, move the time. They
// listen on a port of their own, in plain HTTP; servers side by side on one machine have one each.
//
//     DebugServer::Choose("localhost");
//     context.coroutineRepository->StartRoutine(DebugServer::Send("player/tribeLevelUp", {{"playerId", id}}));
#pragma once

#include <string>

#include "engine/core/Routine.h"
#include "engine/net/Http.h"

namespace DebugServer {

constexpr int PortBeside(int gamePort) {
    return gamePort + 30;
}
constexpr int kUsualPort = PortBeside(8000);
void Choose(const std::string& host, int port = kUsualPort);  // until the program ends
std::string AddressOf(const std::string& endpoint, const Http::Form& values);
Routine Send(std::string endpoint, Http::Form values);  // the log tells how it ended

}  // namespace DebugServer
