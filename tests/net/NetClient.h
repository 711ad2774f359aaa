// A client without a screen to touch: it logs in and plays by calls.
#pragma once

#include <unistd.h>

#include <chrono>
#include <filesystem>
#include <thread>

#include "app/EnvBuildConfig.h"
#include "app/GlobalContext.h"
#include "app/SecureStorage.h"
#include "devtools/GameFolder.h"
#include "devtools/GameRun.h"
#include "engine/device/Resources.h"
#include "engine/device/System.h"
#include "engine/device/Threads.h"
#include "net/AuthTicketService.h"
#include "net/BackendRpcService.h"
#include "net/Commands.h"
#include "schema/login_requests.h"
#include "tests/net/Networks.h"
#include "ui/LoginDialogBase.h"
#include "ui/RootUI.h"

// What a game server in the same process needs before all else. Member of a test, above the server.
struct ServerAssets {
    ServerAssets() {
        Resources::SetFolder(ASSETS_FOLDER);  // its configuration is in there
        protobuf::RegisterPolymorphicMessages();
    }
};
// The same, and the login dialog leads to it, as players see it.
struct ChosenServer : ServerAssets {
    ChosenServer() { EnvBuildConfig::ChooseServer("localhost:1"); }
    ~ChosenServer() { EnvBuildConfig::ChooseServer({}); }
};

class NetClient {
public:
    explicit NetClient(const std::string& name = "net")
        : folder(name), run({.assetsFolder = ASSETS_FOLDER, .dataFolder = folder.path, .seed = 1}) {
        System::SetOnline(true);  // the server is in this process, and this machine may have no network
    }
    ~NetClient() { System::SetOnline({}); }

    GlobalContext& Context() { return run.Context(); }
    BackendRpcService& Service() { return dynamic_cast<BackendRpcService&>(*Context().gameRpcService); }
    PlayerTO& Player() { return *Context().player; }

    static constexpr double kFrame = 1.0 / 60;
    void Step(double seconds = kFrame) {
        if (network) network->Advance();
        run.GetApp().Step(seconds);
    }
    // Steps until it holds, for so many seconds of the game. Over real sockets the game's clock is the real one.
    template <class Test>
    bool StepUntil(Test holds, double seconds = 30, double localStep = kFrame) {
        using Clock = std::chrono::steady_clock;
        Clock::time_point before = Clock::now();
        for (double time = 0, step = localStep; time < seconds && !holds(); time += step) {
            if (network) {
                run.WaitForDownloads();  // those are real, as is what other threads do:
                Background::Finish();    // the game's clock must not run away from them
            } else {
                std::this_thread::sleep_for(std::chrono::microseconds(50));
                step = std::chrono::duration<double>(Clock::now() - std::exchange(before, Clock::now())).count();
            }
            Step(step);
        }
        return holds();
    }

    template <class Command>
    bool Ask(const std::shared_ptr<Command>& command, double seconds = 30) {
        Context().gameRpcService->ExecuteCmd(command);
        return StepUntil([&] { return command->IsOver(); }, seconds) && !command->errorCode;
    }

    bool Connect() {
        Context().StartGameService<BackendRpcService>().StartService(Unowned([this] { ++timesConnected; }));
        return StepUntil([&, before = timesConnected] { return timesConnected > before; });
    }
    bool LogIn() { return LogIn(Context().secureStorage->GetGuestUserId()); }
    bool LogIn(const std::string& guest) {  // none: somebody new
        using Login = IdentityServiceCommand<ReqLogin, RespLogin, GameRequestType::Login>;
        const auto login = std::make_shared<Login>();
        login->request.guestUUID = guest;
        if (!Ask(login) || !login->response) return false;
        Context().ticketService->ticket = login->response->ticket.str();
        Context().secureStorage->SetGuestUserId(login->response->guestUUID.str());
        return true;
    }
    bool Sync() {
        const auto sync = std::make_shared<GameServiceCommand<ReqSync, RespSync, GameRequestType::Sync>>();
        if (!Ask(sync) || !sync->response) return false;
        Context().SetPlayerAndInitComponents(sync->response->player, {});
        Service().SwitchOffSilentMode();
        Context().rootUI->CloseDialog(LoginDialogBase::DialogID);
        return true;
    }
    bool Start() { return Connect() && LogIn() && Sync(); }

    const GameFolder folder;
    GameRun run;
    LocalNetwork* network = nullptr;
    int timesConnected = 0;
};
