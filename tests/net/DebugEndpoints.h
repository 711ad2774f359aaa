// The game server's debug endpoints on a port of their own, as the developers' console asks them.
#pragma once

#include "tests/device/TestServer.h"
#include "tests/net/GameServer.h"

class DebugEndpoints {
public:
    explicit DebugEndpoints(GameServer& server, int port = 0);
    int Port() const { return http.Port(); }

private:
    TestServer http;
};
