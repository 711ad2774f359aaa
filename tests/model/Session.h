// A player on land 5 in the running game, without a screen. What the server hears is kept as text; its answers come
// from the offline game.
#pragma once

#include <gtest/gtest.h>

#include "app/GlobalContext.h"
#include "app/ServerTime.h"
#include "devtools/GameRun.h"
#include "start/MockGameRpcService.h"
#include "tests/model/Records.h"

class ListeningServer : public MockGameRpcService {
    UI_COMPONENT(ListeningServer, MockGameRpcService)
public:
    void QueueAuditChange(std::shared_ptr<IAuditChange> change) override;
    std::vector<std::string> audits;  // "18 {...}": the number of the kind and the message
};

class SessionTest : public testing::Test {
protected:
    SessionTest();
    ~SessionTest() override;

    int64_t Balance(CurrencyType type) {
        return context.playerCurrencyService->GetTotalAvailableCurrencyAmount(*context.player->coreInfo, type);
    }
    int64_t Spins() { return Balance(CurrencyType::Spins); }
    // Whatever `action` tries: the record and the queue are as before.
    template <class F>
    void ExpectNoChange(const char* what, F action) {
        const std::string before = protobuf::ToJson(*context.player);
        const size_t heard = server->audits.size();
        action();
        EXPECT_EQ(protobuf::ToJson(*context.player), before) << what;
        EXPECT_EQ(server->audits.size(), heard) << what;
    }

private:
    struct Folder {
        ~Folder();
        const std::string path = testing::TempDir() + "session" + std::to_string(getpid());
    };
    const Folder folder;

protected:
    GameRun run{{.assetsFolder = ASSETS_FOLDER, .dataFolder = folder.path, .seed = 1}};
    GlobalContext& context = run.Context();
    ListeningServer* server = nullptr;

private:
    int listener = 0;
};
