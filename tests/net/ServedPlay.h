// The whole game, played against the game server in one process. Both records of the player can be compared.
#pragma once

#include <gtest/gtest.h>

#include "devtools/Look.h"
#include "engine/device/Time.h"
#include "game/board/items/MergeItemService.h"
#include "model/PlayerCurrencyService.h"
#include "schema/currency_types.h"
#include "schema/land_progress.h"
#include "schema/tribe.h"
#include "tests/net/NetClient.h"
#include "tribes/base/TribeActions.h"
#include "tutorial/TriggeredTutorialStage.h"

std::string Differences(const PlayerTO& client, const PlayerTO& server);  // every field that is not the same

class ServedPlay {
protected:
    explicit ServedPlay(int day) : client("equal" + std::to_string(day)) {
        client.network = &network;
        run.beforeFrame = [this] { network.Advance(); };
        run.SetOwnClock();
        run.SkipTime(day * 1.3 * 86'400);  // so that each test meets other events, at another hour
    }

    bool IsInGame() { return run.WaitFor("MainDialog", 60) && run.WaitUntilGone("LoginDialog", 60); }
    void LogIn() {
        EXPECT_EQ(PassLogin(run), "");
        ASSERT_TRUE(IsInGame());
    }
    void LogInAsSomebodyOnLand(int land) {
        LogIn();
        PlayerTO& player = OnServer();
        player.coreInfo->landProgress->landNumber = land;
        player.gameData->completedTutorialStage = 7;
        const PlayerCurrencyService balances;
        balances.TopUpCurrency(*player.coreInfo, CurrencyType::Energy, 2000);
        balances.TopUpCurrency(*player.coreInfo, CurrencyType::Spins, 500);
        balances.TopUpCurrency(*player.coreInfo, CurrencyType::Standard, 5'000'000);
        balances.TopUpCurrency(*player.coreInfo, CurrencyType::Premium, 1000);
        run.Restart();
        ASSERT_TRUE(IsInGame());
    }
    void KnowsAllLessons() {  // from the next login on
        for (const std::string& flag : TriggeredTutorialStage::AllFlags(client.Context())) {
            OnServer().gameData->completedTutorialFlags.emplace_back(flag);
        }
    }
    void SeesEvents() {  // from the next login on; those for newcomers are over
        constexpr int64_t kLongAgoMs = 60 * 86'400'000ll;
        OnServer().coreInfo->timeStartMetaGames = Time::DeviceUtcMs() - kLongAgoMs;
    }
    void FoundTribe() {
        TribeBasicInfo chosen;
        chosen.tribeName = "Gulls";
        ASSERT_TRUE(TribeActions::CreateTribe(client.Context(), chosen, {}, {}, {}));
        run.Advance(2);
        ASSERT_FALSE(client.Player().tribeInfos.empty());
    }
    PlayerTO& OnServer() { return network.server->Player(client.Player().playerId.str()); }

    std::string Compare() {
        network.server->LetSomebodyAct(client.Player().playerId.str());
        client.Context().mergeItemService->SendMoveOrGenerateMergeItemsAudit();
        for (int i = 0; i == 0 || (i < 20 && OnServer().coreInfo->auditSeq < client.Context().auditSeq); ++i) {
            client.Context().gameRpcService->ExecuteCmd(std::make_shared<PollCommand>());
            run.Advance(3);  // what has come with the answer is taken in, which may have to be told
        }
        if (Differences(client.Player(), OnServer()).empty()) return {};
        // What awards have counted comes with the next answer.
        client.Context().gameRpcService->ExecuteCmd(std::make_shared<PollCommand>());
        run.Advance(3);
        return Differences(client.Player(), OnServer());
    }

private:
    const ChosenServer setup;

protected:
    GameServer server;
    LocalNetwork network{server};
    NetClient client;
    GameRun& run = client.run;
};
