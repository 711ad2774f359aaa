#include "app/GlobalContext.h"

#include "app/AudioService.h"
#include "app/EnvBuildConfig.h"
#include "app/LocalisationRepository.h"
#include "app/MusicPlayer.h"
#include "app/Pools.h"
#include "app/ServerTime.h"
#include "app/SmallStores.h"
#include "codec/Codec.h"
#include "config/GameConfigHandler.h"
#include "engine/device/Device.h"
#include "engine/template/Fields.h"
#include "model/PlayerCurrencyService.h"
#include "net/GameRpcService.h"
#include "start/LoginDialog.h"
#include "ui/DialogQueue.h"
#include "ui/RootUI.h"
#include "ui/UIService.h"

UI_TEMPLATE(GlobalContext)

// Each service may rely on those above it. A failure here stops the program: nothing works without them.
void GlobalContext::OnCreated() {
    AudioService::Instance().SetPlayerSettings({});  // those of an earlier game
    buildConfig.Create(EnvBuildConfig::Load());
    serverTime.Create();
    coroutineRepository = object->Add<CoroutineRepository>();
    gameConfigHandler.Create(DeviceFiles::Folder() + "/" + buildConfig->envName + "/");
    dialogQueue.Create(*this);
    spritesheetPool.Create();
    prefabPool.Create();
    uiService.Create(*spritesheetPool);
    flagService.Create();
    secureStorage.Create();
    playerCurrencyService.Create();
    const auto language = protobuf::Parse<Language>(secureStorage->GetUserLanguage());
    localisation.Create(language.value_or(Language::English));
}

const GameConfig& GlobalContext::Config() const {
    return gameConfigHandler->Config();
}

Object& GlobalContext::NewGameNet() {
    if (gameNet) gameNet->Destroy();
    gameNet = object->AddChild("GameNet");
    return *gameNet;
}
void GlobalContext::BindGameService(GameRpcService* service) {
    gameRpcService = service;
    service->InitDependencies(*this);
}

void GlobalContext::SetPlayerAndInitComponents(Shared<PlayerTO> record, Action onComplete) {
    player = std::move(record);
    auditSeq = player->coreInfo->auditSeq;
    AudioService::Instance().SetPlayerSettings(player->gameData->playerSettings);
    if (musicPlayer) musicPlayer->Init(player);
    onComplete();
}

void GlobalContext::BindMusicPlayer(Ref<MusicPlayer> scenePlayer) {
    musicPlayer = scenePlayer;
    if (player) musicPlayer->Init(player);
}

void GlobalContext::CacheAssets(Ref<LoginDialog> loginDialog, Action onCompleted) {
    StartRoutine(CacheAssets_Routine(loginDialog, std::move(onCompleted)));
}

// One sheet a frame, so that the login screen goes on moving.
Routine GlobalContext::CacheAssets_Routine(Ref<LoginDialog> loginDialog, Action onCompleted) {
    const char* const sheets[] = {"CommonUI", "SlotMachine"};
    constexpr float count = std::size(sheets);
    for (size_t done = 0; done < std::size(sheets); ++done) {
        spritesheetPool->LoadSpritesheet(sheets[done]);
        if (loginDialog) loginDialog->UpdateLoadingProgress(static_cast<float>(done + 1) / count);
        co_await NextFrame{};
    }
    co_await NextFrame{};
    onCompleted();
    if (loginDialog) loginDialog->UpdateLoadingProgress(1);
}

bool GlobalContext::IsProduction() const {
    return !buildConfig->devMode;
}
bool GlobalContext::IsStage() const {
    return buildConfig->devMode && buildConfig->envName == "stage";
}
bool GlobalContext::IsNonDebug() const {
    return IsProduction() || IsStage();
}
bool GlobalContext::IsDebug() const {
    return buildConfig->devMode && !IsStage();
}
