// Rules over a player's record in the running game, with a configuration of the test's own. What the server would hear
// is kept as text: "31 {"petId": ...}".
#pragma once

#include <gtest/gtest.h>

#include <filesystem>

#include "app/GlobalContext.h"
#include "app/ServerTime.h"
#include "config/GameConfigHandler.h"
#include "devtools/GameRun.h"
#include "engine/device/Device.h"
#include "engine/template/Fields.h"
#include "net/AuditChange.h"
#include "schema/config.h"
#include "start/MockGameRpcService.h"
#include "tests/model/Records.h"

class AuditRecorder : public MockGameRpcService {
    UI_COMPONENT(AuditRecorder, MockGameRpcService)
public:
    void QueueAuditChange(std::shared_ptr<IAuditChange> change) override {
        audits.push_back(std::to_string(static_cast<int>(change->AuditType())) + " " +
                         protobuf::ToJson(*change->GetRequestBody()));
    }
    std::vector<std::string> audits;
};

class RulesTest : public testing::Test {
protected:
    explicit RulesTest(const char* config, const char* player) {
        listener = Log::AddListener([](Log::Level level, std::string_view text) {
            if (level == Log::Error) ADD_FAILURE() << text;
        });
        server = &context.StartGameService<AuditRecorder>();
        context.gameConfigHandler->Use(FromJson<GameConfig>(config));
        context.SetPlayerAndInitComponents(FromJson<PlayerTO>(player), {});
    }
    ~RulesTest() override {
        Log::RemoveListener(listener);
        std::filesystem::remove_all(folder);
    }
    std::vector<std::string> Heard() { return std::exchange(server->audits, {}); }
    std::string Balances() const { return TextOf(context.player->coreInfo->currencies); }
    int64_t Now() const { return context.serverTime->NowMs(); }

private:
    const std::string folder = testing::TempDir() + "rules" + std::to_string(getpid());

protected:
    GameRun run{{.assetsFolder = ASSETS_FOLDER, .dataFolder = folder, .seed = 1}};
    GlobalContext& context = run.Context();
    AuditRecorder* server = nullptr;

private:
    int listener = 0;
};
