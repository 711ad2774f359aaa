// ./dev server [PORT [FOLDER]]: a game server on this machine, to play against by ./dev play --server localhost:PORT.
// Type what it shall do from then on: "slow 4", "refuses", "silent", "maintenance", "upgrade 2.0", or "well" again.
// "later 24": it is so many hours later there; the game hears of it at its next start. "player FILE.json": who logs in
// for the first time has what is in that file, such as tests/plays/players/merger.json.
#include <csignal>
#include <cstdio>
#include <cstdlib>
#include <fstream>
#include <iostream>
#include <sstream>

#include "devtools/console/DebugServer.h"
#include "engine/device/FolderLock.h"
#include "engine/device/Resources.h"
#include "engine/device/System.h"
#include "tests/net/DebugEndpoints.h"
#include "tests/net/Networks.h"

namespace {

void Obey(const std::string& line, GameServer& server, TcpServer& open) {
    std::istringstream words(line);
    std::string order, argument;
    words >> order >> argument;
    if (order == "player") {
        std::ifstream file(argument);
        try {
            return server.BeginAs(std::string{std::istreambuf_iterator<char>(file), {}});
        } catch (const std::exception& error) {
            std::printf("%s: %s\n", argument.c_str(), error.what());
            return;
        }
    }
    if (order == "later") return (void)server.Debug("shiftTime", {{"h", argument}});
    ServerOrders orders;
    if (order == "refuses") {
        for (int type = 1; type <= static_cast<int>(GameRequestType::AttachFacebook); ++type) {
            RpcError& refusal = orders.refusals[static_cast<GameRequestType>(type)].Ensure();
            refusal.code = 1;
        }
    } else if (order == "maintenance") {
        orders.status = GatewayStatus::GW_UNDER_MAINTENANCE;
    } else if (order == "upgrade") {
        orders.status = GatewayStatus::GW_FORCED_UPGRADE_REQUIRED;
        orders.newVersion.Ensure().latestVersion = argument;
        orders.newVersion->forcedUpgrade = true;
    } else if (order != "slow" && order != "silent" && order != "well") {
        std::printf(
            "slow SECONDS, refuses, silent, maintenance, upgrade VERSION, well, later HOURS, or player FILE.json\n");
        return;
    }
    server.Obey(std::move(orders));
    open.isSilent = order == "silent";
    open.delaySeconds = order == "slow" ? std::atof(argument.c_str()) : 0;
}

}  // namespace

int main(int argc, char** argv) {
    const int port = argc > 1 ? std::atoi(argv[1]) : 8000;
    const std::string folder = argc > 2 ? argv[2] : "build/server";
    try {
        Resources::SetFolder(System::ProgramFolder() + "/../assets");
        protobuf::RegisterPolymorphicMessages();
        const FolderLock lock(folder);  // two would write over each other's players
        GameServer server(folder);
        TcpServer open(server, port);
        const int debugPort = DebugServer::PortBeside(open.Port());
        std::unique_ptr<DebugEndpoints> debug;
        try {
            debug = std::make_unique<DebugEndpoints>(server, debugPort);
        } catch (const std::exception&) {
            std::printf("port %d is taken, so the developers' console cannot ask this server\n", debugPort);
        }
        std::printf("localhost:%d, players in %s; Ctrl+C ends it\n", open.Port(), folder.c_str());
        std::fflush(stdout);
        for (std::string line; std::getline(std::cin, line);) Obey(line, server, open);
        pause();  // nobody types here
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s\n", error.what());
        return 1;
    }
    return 0;
}
