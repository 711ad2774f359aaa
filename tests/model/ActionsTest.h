// Actions on a player's record in the running game, with a configuration of the test's own or, without one, the real
// one. What the server would hear is kept as text: "31 LevelUpPet {"petId": ...}".
#pragma once

#include <gtest/gtest.h>

#include "app/GlobalContext.h"
#include "app/ServerTime.h"
#include "config/GameConfigHandler.h"
#include "devtools/GameFolder.h"
#include "devtools/GameRun.h"
#include "engine/device/Log.h"
#include "engine/template/Fields.h"
#include "net/AuditChange.h"
#include "net/BackEndServiceCommand.h"
#include "schema/config.h"
#include "start/MockGameRpcService.h"
#include "tests/model/Records.h"

class AuditRecorder : public MockGameRpcService {
    UI_COMPONENT(AuditRecorder, MockGameRpcService)
public:
    void QueueAuditChange(std::shared_ptr<IAuditChange> change) override {
        const GameAuditChangeType type = change->AuditType();
        audits.push_back(std::to_string(static_cast<int>(type)) + " " + protobuf::NameOf(type) + " " +
                         protobuf::ToJson(*change->GetRequestBody()));
    }
    void ExecuteCmd(std::shared_ptr<BackEndServiceCommand> command, bool discardIfBusy) override {
        lastRequest = command->BuildRequestBody();
        lastCommand = command;
        MockGameRpcService::ExecuteCmd(std::move(command), discardIfBusy);
    }
    std::vector<std::string> audits;
    std::string lastRequest;
    std::shared_ptr<BackEndServiceCommand> lastCommand;  // to answer it in place of the server
};

class ActionsTest : public testing::Test {
protected:
    explicit ActionsTest(const char* config, const char* player) {
        listener = Log::AddListener([](Log::Level level, std::string_view text) {
            if (level == Log::Error) ADD_FAILURE() << text;
        });
        run.SetOwnClock();  // it stands still: what is noted now is as old as now
        server = &context.StartGameService<AuditRecorder>();
        if (config) context.gameConfigHandler->Use(FromJson<GameConfig>(config));
        context.SetPlayerAndInitComponents(FromJson<PlayerTO>(player), {});
    }
    ~ActionsTest() override { Log::RemoveListener(listener); }
    std::vector<std::string> Heard() { return std::exchange(server->audits, {}); }
    std::string Balances() const { return TextOf(context.player->coreInfo->currencies); }
    int64_t Now() const { return context.serverTime->NowMs(); }
    // Whatever `action` tries, at once and a minute later: the record and the queue are as before.
    template <class F>
    void ExpectNoChange(const char* what, F action) {
        const std::string before = protobuf::ToJson(*context.player);
        const size_t heard = server->audits.size();
        for (const char* when : {" at once", " a minute later"}) {
            action();
            EXPECT_EQ(protobuf::ToJson(*context.player), before) << what << when;
            EXPECT_EQ(server->audits.size(), heard) << what << when;
            run.SkipTime(60);
        }
        run.SkipTime(-120);
    }

private:
    const GameFolder folder{"actions"};

protected:
    GameRun run{{.assetsFolder = ASSETS_FOLDER, .dataFolder = folder.path, .seed = 1}};
    GlobalContext& context = run.Context();
    AuditRecorder* server = nullptr;
    int listener = 0;
};
