#include "start/MockLoginSequence.h"

#include "app/EnvironmentSpritesheetService.h"
#include "app/ExitFiles.h"
#include "app/GlobalContext.h"
#include "app/ServerTime.h"
#include "app/SmallStores.h"
#include "codec/Codec.h"
#include "engine/device/Device.h"
#include "engine/template/Fields.h"
#include "game/combat/AttackRaidService.h"
#include "game/daily/DailyRewardService.h"
#include "offline/NewPlayer.h"
#include "offline/SpinRules.h"
#include "schema/config.h"
#include "schema/land_progress.h"
#include "schema/model_types.h"
#include "schema/rewards.h"
#include "start/MockGameRpcService.h"
#include "tutorial/IntroDialog.h"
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
        if (saved->coreInfo && saved->gameData && saved->social) return saved;
        Log::Write(Log::Warning, "the saved player is incomplete");
    } catch (const protobuf::ParseError& error) {
        Log::Write(Log::Warning, std::string("the saved player cannot be read: ") + error.what());
    }
    DeviceFiles::SetAside(file);
    return {};
}

// One who has come some way: the first lands are still to come.
Shared<PlayerTO> NewPlayer() {
    const auto bytes = Resources::Read("readyplayer.bytes");
    if (!bytes) throw std::runtime_error("this build has no player to start with");
    return protobuf::MessageReader::Read<PlayerTO>(*bytes);
}

// The scripted spins of the first lessons that are still to come.
void QueueTutorialSpins(SpinState& spins, const PlayerTO& player, const GameConfig& config) {
    const auto& scripted = config.root->newPlayerConfig->tutorialSlotResults;
    spins.forcedResults.clear();
    for (size_t i = static_cast<size_t>(std::max(player.gameData->usedTutorialSlotResults, 0)); i < scripted.size();
         ++i) {
        spins.forcedResults.push_back(scripted.At(i));
    }
}

}  // namespace

void MockLoginSequence::Login(const LoginWay&) {
    globalContext->StartMockGameNet();
    Shared<PlayerTO> player = LoadSavedPlayer();
    const bool firstLogin = !player;
    if (firstLogin) player = NewPlayer();
    auto& server = dynamic_cast<MockGameRpcService&>(*globalContext->gameRpcService);
    const GameConfig& config = globalContext->Config();
    OfflineGame game{config, *player, server.memory, globalContext->serverTime->NowMs()};
    if (firstLogin) FillNewPlayer(game);
    RefillGenerators(*player->gameData, config);
    QueueTutorialSpins(server.memory.Of<SpinState>(), *player, config);
    loginDay = firstLogin ? LoginDay() : CountLoginDay(game);
    globalContext->SetPlayerAndInitComponents(player, {});
    server.SaveSoon();
    globalContext->landSpritesheetService->LoadLandSpritesheets(player->coreInfo->landProgress->landNumber, config);

    const bool skipsIntro = globalContext->flagService->GetFlag(FlagService::Flag::SkipIntro);
    if (!firstLogin) QueueGifts();
    if (!firstLogin || skipsIntro) return ShowMainDialog();
    IntroDialog::Show(*globalContext, !config.root->showLongIntro,
                      Action::To<&MockLoginSequence::ShowMainDialog>(this));
}

// For who comes back after a while; now and then the makers have one, too.
void MockLoginSequence::QueueGifts() {
    constexpr int64_t kMsInMinute = 60'000;
    const GameConfig& config = globalContext->Config();
    const int64_t leftMs = ExitFiles::ReadExitTime();
    const int64_t awayMs = globalContext->serverTime->NowMs() - leftMs;
    if (leftMs < 1 || awayMs <= config.root->minsOfflineBeforeGettingReward * kMsInMinute) return;
    const OfflineRewards *compensation = config.offlineRewards.Find(1), *welcome = config.offlineRewards.Find(2);
    RootUI& rootUI = *globalContext->rootUI;
    if (compensation && Random::Below(3) == 0) {
        rootUI.AddCompensationRewardsToPopupQueue(compensation->rewards, {}, {});
    }
    if (welcome) rootUI.AddOfflineRewardsToPopupQueue(welcome->rewards);
}

// An attack or raid that was cut off goes on first.
void MockLoginSequence::ShowMainDialog() {
    OpenMainDialog();
    if (loginDay.isNew) {
        globalContext->dailyRewardService->OnNewDailyLogin(*globalContext, loginDay.isInitial);
    } else {
        globalContext->dailyRewardService->InitRewards(loginDay.isInitial, *globalContext->player);
    }
    const GameState state = std::as_const(*globalContext->player).gameData->gameState;
    const Action goOn(this, [this] { globalContext->dialogQueue->SetQueueEnabled(true); });
    if (state == GameState::Base) {
        goOn();
    } else {
        globalContext->attackRaidService->ChangeGameStateWithMultiplier(state, 1, goOn);
    }
    CloseLoginDialog();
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
