#include "app/GlobalContext.h"

#include <deque>
#include <mutex>

#include "app/EnvBuildConfig.h"
#include "app/GameRpcService.h"
#include "app/LocalPlayerDataStore.h"
#include "app/LocalisationRepository.h"
#include "app/MusicPlayer.h"
#include "app/SecureStorage.h"
#include "app/StaticLoggly.h"
#include "codec/Codec.h"
#include "config/GameConfigHandler.h"
#include "engine/device/Log.h"
#include "engine/device/System.h"
#include "engine/template/Fields.h"
#include "model/PlayerService.h"
#include "schema/config.h"
#include "schema/land_progress.h"
#include "schema/model_types.h"
#include "schema/translation.h"

UI_TEMPLATE(GlobalContext)

struct ActionQueue {
    std::mutex lock;
    std::deque<std::function<void()>> actions;
};

GlobalContext::GlobalContext() {
    mainThreadActionQueue.Create();
}

const GameConfig& GlobalContext::Config() const {
    return gameConfigHandler->Config();
}

int32_t GlobalContext::LandNumber() const {
    return Player().coreInfo->landProgress->landNumber;
}

Object& GlobalContext::NewGameNet() {
    if (gameNet) gameNet->Destroy();
    gameNet = object->AddChild("GameNet");
    return *gameNet;
}
void GlobalContext::StartWith(GameRpcService* service) {
    BindGameRpcService(service);
    service->InitDependencies(*this);
}
void GlobalContext::UnbindGameRpcService(const GameRpcService& gone) {
    if (gameRpcService.get() == &gone) gameRpcService = nullptr;
}
void GlobalContext::ShutdownGame() {
    gameRpcService = nullptr;
    if (gameNet) gameNet->Destroy();
    gameNet = nullptr;
}

void GlobalContext::BindMusicPlayer(Ref<MusicPlayer> scenePlayer) {
    musicPlayer = scenePlayer;
    if (player) musicPlayer->Init(player);
}

Language GlobalContext::GetUserLanguage() const {
    const std::string stored = secureStorage->GetUserLanguage();
    if (const auto chosen = protobuf::Parse<Language>(stored)) return *chosen;
    Language language = LocalisationRepository::MapSystemLanguage(System::Language());
    const bool isKnown = Config().root->translationDisplayItems.Contains(protobuf::NameOf(language));
    if (!stored.empty() || !isKnown) language = Language::English;
    secureStorage->SetUserLanguage(protobuf::NameOf(language));
    return language;
}

Routine GlobalContext::WaitForLocalPlayerToBeSet(Action onSuccess) {
    while (!player) co_await Wait{0.2};
    onSuccess();
}

int64_t GlobalContext::getLocalMergeAmount() const {
    if (localMergeAmount > 0 || !player) return localMergeAmount;
    return PlayerService::GetStatAmount(StatType::Merge, *player);
}

void GlobalContext::AddNewMainThreadAction(std::function<void()> action) {
    std::lock_guard guard(mainThreadActionQueue->lock);
    mainThreadActionQueue->actions.push_back(std::move(action));
}
void GlobalContext::OnFrame(float) {
    if (localPlayerDataStore) localPlayerDataStore->SaveIfChanged();
    std::function<void()> action;
    {
        std::lock_guard guard(mainThreadActionQueue->lock);
        if (mainThreadActionQueue->actions.empty()) return;
        action = std::move(mainThreadActionQueue->actions.front());
        mainThreadActionQueue->actions.pop_front();
    }
    action();
}

// ---- The remote log

void GlobalContext::LogOnLoggly(const std::string& logType, const std::string& logString, LogReach reach) const {
    const bool isForAll = reach.logBothDevAndProd && gameConfigHandler && Config().root->debugLogglyOnDevBuild;
    const bool isSent = isForAll || IsNonDebug() != reach.logOnlyOnDev;
    Log::Write(Log::Info, isSent ? "============= Loggly Enable" : "============= Loggly Disable");
    if (isSent) SendData(logType, logString);
}
void GlobalContext::LogOnLogglyProdAndDev(const std::string& logType, const std::string& logString) const {
    LogOnLoggly(logType, logString, {.logBothDevAndProd = true});
}
void GlobalContext::SendData(const std::string& logType, const std::string& logString) const {
    const std::string& address = IsStage() ? buildConfig->services.remoteLogStage : buildConfig->services.remoteLog;
    if (address.empty()) return;
    Http::Form form = StaticLoggly::FormOf(logType, logString);
    if (player && !player->playerId.empty()) form.insert(form.begin(), {"UserID", player->playerId.str()});
    form.emplace_back("Env", buildConfig->envName);
    const std::string host = address.substr(0, address.find('/', address.find("//") + 2));  // the rest holds a key
    Log::Write(Log::Info, "============= Loggly Send" + host);
    Http::PostForm(address, form);
}

// ---- The kind of build

bool GlobalContext::IsProduction() const {
    return !buildConfig->devMode;
}
bool GlobalContext::IsStage() const {
    return buildConfig->devMode && buildConfig->envName == envNameStage;
}
bool GlobalContext::IsEnableDebugLoginHostAndGuestInput() const {
    return IsDebug() && !buildConfig->hasChosenServer;
}
