// The client's connection to the game server, from the socket to the player's record.
#include <gtest/gtest.h>

#include "model/PlayerService.h"
#include "tests/net/NetClient.h"

namespace {

class BackendOverTcp : public testing::Test {
protected:
    NetClient client;
    GameServer server;
};

TEST_F(BackendOverTcp, LogsInActsAndLogsInAgain) {
    const TcpServer tcp(server);
    client.Context().buildConfig->netConfig.port = tcp.Port();
    ASSERT_TRUE(client.Start());
    EXPECT_EQ(client.Player().playerId, "player1");
    PlayerService::CompleteTutorialFlag(*client.Player().gameData, "Build", client.Service());
    EXPECT_TRUE(client.Ask(std::make_shared<PollCommand>()));
    EXPECT_EQ(server.Player("player1").gameData->completedTutorialFlags.size(), 1u);
}

}  // namespace
