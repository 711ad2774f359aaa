#include "start/MockLoginSequence.h"

#include "app/EnvironmentSpritesheetService.h"
#include "app/GlobalContext.h"
#include "app/LocalPlayerDataStore.h"
#include "app/ServerTime.h"
#include "codec/Codec.h"
#include "engine/device/DeviceFiles.h"
#include "engine/device/Log.h"
#include "engine/template/Fields.h"
#include "game/daily/DailyRewardService.h"
#include "offline/Logins.h"
#include "schema/config.h"
#include "schema/friends.h"
#include "schema/land_progress.h"
#include "schema/login_requests.h"
#include "start/MockGameRpcService.h"
#include "start/MockPurchaser.h"
#include "ui/DialogQueue.h"
#include "ui/LoginDialogBase.h"
#include "ui/RootUI.h"

UI_TEMPLATE(MockLoginSequence)

namespace {

// None when the file is missing or holds no player.
Shared<PlayerTO> LoadSavedPlayer() {
    const std::string file = MockGameRpcService::PlayerFile();
    const auto bytes = DeviceFiles::Read(file);
    if (!bytes) return {};
    try {
        Shared<PlayerTO> saved = protobuf::MessageReader::Read<PlayerTO>(*bytes);
        if (LoginSequence::IsWhole(saved)) return saved;
        Log::Write(Log::Warning, "the saved player is incomplete");
    } catch (const protobuf::ParseError& error) {
        Log::Write(Log::Warning, std::string("the saved player cannot be read: ") + error.what());
    }
    DeviceFiles::SetAside(file);
    return {};
}

}  // namespace

void MockLoginSequence::Login(const LoginWay&) {
    globalContext->StartMockGameNet();
    Shared<PlayerTO> player = LoadSavedPlayer();
    const bool isFirstLogin = !player;
    std::optional<int64_t> lastSeenMs;
    if (player) lastSeenMs = player->coreInfo->lastActiveTime;
    auto& server = dynamic_cast<MockGameRpcService&>(*globalContext->gameRpcService);
    if (isFirstLogin) {
        server.GoOnFrom(0, 0);
    } else {
        server.Remember(*lastSeenMs);
    }
    const GameConfig& config = globalContext->Config();
    const int64_t nowMs = globalContext->serverTime->NowMs();
    if (isFirstLogin) {
        player = NewPlayer(config, nowMs, startsReady ? "readyplayer.bytes" : "newplayer.bytes");
        globalContext->localPlayerDataStore->SetPlayer({});  // forgets what the device has noted of a game that is gone
        PromiseStory(PlayerId);
    }
    player->coreInfo->language = globalContext->GetUserLanguage();  // in which others speak to them
    OfflineGame game{config, *player, server.memory, nowMs};
    if (isFirstLogin) FillNewPlayer(game);
    Run({{"generators", [&] { RefillGenerators(*player->gameData, config); }}});
    syncResponse = BringUpToDate(game, lastSeenMs);
    if (syncResponse->isNewDailyLogin) DailyRewardService::NoteGiven(*player);
    globalContext->SetPlayerAndInitComponents(player, {});
    server.SaveSoon();
    globalContext->landSpritesheetService->LoadLandSpritesheets(player->coreInfo->landProgress->landNumber, config);
    EnterGame();
}

void MockLoginSequence::ShowMainDialog() {
    auto& server = dynamic_cast<MockGameRpcService&>(*globalContext->gameRpcService);
    OpenMainDialog({{"unanswered messages", [&server] { server.TellUnanswered(); }},
                    {"purchase", [this] { MockPurchaser::HandOverPaid(*globalContext, {}); }}});
}

void MockLoginSequence::ReloadPlayer() {
    StopAllRoutines();
    StartRoutine(LoginOnceLoaded());
}
Routine MockLoginSequence::LoginOnceLoaded() {
    constexpr double kSeconds = 0.5;  // the player sees that the game starts again
    if (auto* dialog = globalContext->rootUI->GetDialog<LoginDialogBase>(LoginDialogBase::DialogID)) {
        dialog->UpdateLoadingProgress(1);
    }
    co_await Wait{kSeconds};
    Login({});
}
