// The developers' console against a game server: what an entry does here, the server's debug endpoints do there.
#include "devtools/console/DebugConsole.h"

#include "config/GameConfig.h"
#include "devtools/Robot.h"
#include "engine/device/System.h"
#include "model/PlayerCurrencyService.h"
#include "net/Commands.h"
#include "schema/board_requests.h"
#include "schema/items.h"
#include "schema/land_progress.h"
#include "schema/model_types.h"
#include "schema/pets.h"
#include "schema/quests.h"
#include "tests/net/DebugEndpoints.h"
#include "tests/net/ServedGame.h"

namespace {

class ConsoleTest : public testing::Test {
protected:
    ConsoleTest() : client(testing::UnitTest::GetInstance()->current_test_info()->name()) {
        client.network = &network;
        LogIn();
        DebugServer::Choose("127.0.0.1", endpoints.Port());
    }
    void LogIn() {
        const auto tap = [this](const char* field) {
            EXPECT_TRUE(client.StepUntil([&] { return client.run.Find(field) != nullptr; }, 60)) << field;
            client.StepUntil([] { return false; }, 0.6);
            EXPECT_EQ(client.run.Tap(field), "");
        };
        tap("btnGuestLogin");
        tap("guestButton");
        const auto isInGame = [this] { return client.run.Find("MainDialog") && !client.run.Find("LoginDialog"); };
        EXPECT_TRUE(client.StepUntil(isInGame, 60));
    }
    PlayerTO& OnServer() { return server.Player(client.Player().playerId.str()); }
    void Run(const char* path) {
        EXPECT_EQ(DebugConsole::Find(client.run.GetApp().GetScene().Root())->Run(path), "") << path;
        client.StepUntil([] { return false; }, 0.5);
    }

private:
    const ChosenServer setup;

protected:
    GameServer server;
    DebugEndpoints endpoints{server};
    LocalNetwork network{server};
    NetClient client;
};

TEST_F(ConsoleTest, TheServerDoesTheSame) {
    const auto compare = [this](const char* after) {
        const PlayerTO &here = client.Player(), &there = OnServer();
        for (const CurrencyAmount& balance : here.coreInfo->currencies) {
            const CurrencyAmount* other = there.coreInfo->currencies.Find(balance.currencyTemplateId);
            EXPECT_EQ(balance.amount, other ? int64_t{other->amount} : 0)
                << after << " " << balance.currencyTemplateId.str();
        }
        EXPECT_EQ(here.coreInfo->landProgress->landNumber, there.coreInfo->landProgress->landNumber) << after;
        EXPECT_EQ(here.gameData->inactivePets.size(), there.gameData->inactivePets.size()) << after;
        EXPECT_EQ(here.gameData->mergeItems.size(), there.gameData->mergeItems.size()) << after;
    };
    Run("Flags/SkipTutorial");
    client.StepUntil([] { return false; }, 3);  // the entries of the configuration come
    compare("the login");
    for (const char* path :
         {"Currency/Add Gems", "Currency/Add Coins", "Currency/Remove Coins", "Currency/Add Silver Wildcard",
          "Land/UpgradeLand x10", "Add Merge Item/gems/L1", "Land/UpgradeLand"}) {
        Run(path);
        compare(path);
    }
    EXPECT_EQ(client.Player().coreInfo->landProgress->landNumber, 12);
}

TEST_F(ConsoleTest, WhatTheServerCannotHaveIsPutRight) {
    Run("Flags/SkipTutorial");
    const size_t items = client.Player().gameData->mergeItems.size();
    Run("Debug/Out of Sync");
    Run("RPC/TribeSearchSug");  // it travels with the next request
    EXPECT_TRUE(client.StepUntil([this] { return client.run.Find("ConfirmationPopup") != nullptr; }, 10));
    EXPECT_EQ(client.Player().gameData->mergeItems.size(), items);
    EXPECT_EQ(OnServer().gameData->mergeItems.size(), items);
}

TEST_F(ConsoleTest, ChoosesTheNextQuest) {
    Run("Flags/SkipTutorial");
    Run("Quest/raid");
    Run("Flags/SkipIniQuests");
    client.Context().gameRpcService->ExecuteCmd(std::make_shared<GetQuestsCommand>());
    const auto isRaid = [this](const protobuf::Str& id) {
        return client.Context().Config().GetQuestById(id)->gameStateAfterClaiming == GameState::Steal;
    };
    EXPECT_TRUE(client.StepUntil([&] { return !OnServer().gameData->activeQuests.empty(); }, 10));
    EXPECT_EQ(std::ranges::count_if(OnServer().gameData->activeQuests, isRaid), 1);
}

TEST_F(ConsoleTest, TheGameGoesOnAfterEachEntry) {
    Run("Flags/SkipTutorial");
    client.StepUntil([] { return false; }, 3);
    client.run.beforeFrame = [this] { network.Advance(); };
    EXPECT_EQ(RunConsole(client.run, "*"), "");
    client.run.beforeFrame = {};
    client.run.Restart();
    LogIn();  // as somebody new: the preferences are cleared
}

}  // namespace
