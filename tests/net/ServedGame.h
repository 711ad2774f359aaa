// A client and the game server in one process, for what both must agree on.
#pragma once

#include <gtest/gtest.h>

#include <string>

#include "tests/net/NetClient.h"

class ServedGame : public testing::Test {
protected:
    explicit ServedGame(const std::string& name) : client(name) {
        client.network = &network;
        EXPECT_TRUE(client.Start());
    }
    PlayerTO& OnServer() { return server.Player(client.Player().playerId.str()); }

private:
    const ServerAssets setup;

protected:
    GameServer server;
    LocalNetwork network{server};
    NetClient client;
};
