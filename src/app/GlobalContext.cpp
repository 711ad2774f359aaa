#include "app/GlobalContext.h"

#include "app/EnvBuildConfig.h"
#include "app/MusicPlayer.h"
#include "config/GameConfigHandler.h"
#include "engine/template/Fields.h"
#include "net/GameRpcService.h"

UI_TEMPLATE(GlobalContext)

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

void GlobalContext::BindMusicPlayer(Ref<MusicPlayer> scenePlayer) {
    musicPlayer = scenePlayer;
    if (player) musicPlayer->Init(player);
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
