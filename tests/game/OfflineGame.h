// The game from its start, played offline in a folder of its own. An error in the log fails the test, unless it holds
// `expectedError`.
#pragma once

#include <gtest/gtest.h>

#include "app/GlobalContext.h"
#include "app/ServerTime.h"
#include "devtools/GameFolder.h"
#include "devtools/GameRun.h"
#include "engine/device/Log.h"
#include "model/PlayerCurrencyService.h"
#include "start/MockGameRpcService.h"

class OfflineGameTest : public testing::Test {
protected:
    OfflineGameTest() {
        listener = Log::AddListener([this](Log::Level level, std::string_view text) {
            if (level != Log::Error) return;
            const bool isExpected = !expectedError.empty() && text.find(expectedError) != text.npos;
            isExpected ? void(++expectedErrors) : ADD_FAILURE() << text;
        });
    }
    ~OfflineGameTest() override { Log::RemoveListener(listener); }

    void LogIn() {
        ASSERT_TRUE(run.WaitFor("btnMockLogin"));
        run.Advance(0.5);
        ASSERT_EQ(run.Tap("btnMockLogin"), "");
        ASSERT_TRUE(run.WaitFor("MainDialog"));
        run.Advance(1);
    }
    MockGameRpcService& Server() { return dynamic_cast<MockGameRpcService&>(*run.Context().gameRpcService); }
    PlayerTO& Player() { return *run.Context().player; }
    int64_t Balance(const CurrencyId& currency) {
        return PlayerCurrencyService().GetTotalAvailableCurrencyAmount(*Player().coreInfo, currency);
    }

    std::string expectedError;
    int expectedErrors = 0;  // that have come

private:
    const GameFolder folder{"offline"};
    int listener = 0;

protected:
    GameRun run{{.assetsFolder = ASSETS_FOLDER, .dataFolder = folder.path, .seed = 5}};
};
