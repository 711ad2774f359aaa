// ./dev server [PORT [FOLDER]]: a game server on this machine, to play against by ./dev play --server localhost:PORT.
#include <csignal>
#include <cstdio>
#include <cstdlib>

#include "engine/device/Device.h"
#include "engine/device/System.h"
#include "tests/net/Networks.h"

int main(int argc, char** argv) {
    const int port = argc > 1 ? std::atoi(argv[1]) : 8000;
    const std::string folder = argc > 2 ? argv[2] : "build/server";
    try {
        Resources::SetFolder(System::ProgramFolder() + "/../assets");
        protobuf::RegisterPolymorphicMessages();
        GameServer server(folder);
        const TcpServer open(server, port);
        std::printf("localhost:%d, players in %s; Ctrl+C ends it\n", open.Port(), folder.c_str());
        std::fflush(stdout);
        sigset_t signals;
        sigemptyset(&signals);
        sigaddset(&signals, SIGINT);
        sigaddset(&signals, SIGTERM);
        int signal = 0;
        sigwait(&signals, &signal);
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s\n", error.what());
        return 1;
    }
    return 0;
}
