// Simple players on the real rules and tables: they are never stuck, and never done.
#include "engine/device/Time.h"
#include "offline/Logins.h"
#include "schema/currency_types.h"
#include "tests/model/ActionsTest.h"
#include "tests/model/BoardPlayer.h"
#include "ui/main/GameLogicHandler.h"

namespace {

class BoardDayTest : public ActionsTest {
protected:
    BoardDayTest() : ActionsTest(nullptr, R"({"coreInfo": {}, "gameData": {}, "social": {}, "stats": {}})") {
        Time::SetDeviceClock([this] { return clockMs; });
        server->trouble.responseSeconds = 0;
    }
    ~BoardDayTest() override { Time::SetDeviceClock({}); }

    void Begin(const char* record) {
        Shared<PlayerTO> player = NewPlayer(context.Config(), clockMs, record);
        player->gameData->lastClaimedFreeEnergies = clockMs;
        context.SetPlayerAndInitComponents(player, {});
    }
    void PlayUntilEnergyIsGone() {
        int steps = 0;
        while (steps < 5'000 && player.PlayBoard()) ++steps;
        EXPECT_LT(steps, 5'000) << "he never comes to an end";
        EXPECT_EQ(player.Balance(CurrencyType::Energy), 0) << "he is stuck";
        EXPECT_GT(steps, 10);
        EXPECT_FALSE(player.GameData().activeQuests.empty());
    }

    int64_t clockMs = 1'760'000'000'000;
    BoardPlayer player{run, server->memory};
};

}  // namespace

TEST_F(BoardDayTest, ThereIsAlwaysSomethingToDo) {
    constexpr int kSessions = 24;
    Begin("readyplayer.bytes");
    const int firstLand = player.Land();
    for (int session = 0; session < kSessions; ++session) {
        SCOPED_TRACE(session);
        clockMs += 3'600'000;
        context.gameLogicHandler->AddFreeEnergy();
        PlayUntilEnergyIsGone();
        player.Build();
    }
    EXPECT_GT(player.delivered, kSessions) << "all guests want what he cannot make";
    EXPECT_GT(player.Land(), firstLand);
}

// Nobody tells a new player to build: most of the generators are still covered, and the slot machine is locked.
TEST_F(BoardDayTest, WhoBuildsLateStillFinishesTheFirstLand) {
    Begin("newplayer.bytes");
    PlayUntilEnergyIsGone();
    player.Build();
    EXPECT_EQ(player.Land(), 2);
}
