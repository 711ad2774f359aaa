#include "start/Game.h"

#include <nlohmann/json.hpp>

#include "analytics/AnalyticsHelper.h"
#include "analytics/UaEventHelper.h"
#include "app/EnvBuildConfig.h"
#include "app/ExitFiles.h"
#include "app/GameLogger.h"
#include "app/LocalPlayerDataStore.h"
#include "app/LocalisationRepository.h"
#include "app/MusicPlayer.h"
#include "app/PlayerPrefsService.h"
#include "app/ServerTime.h"
#include "codec/Codec.h"
#include "devtools/console/ConsoleLog.h"
#include "devtools/console/DebugConsole.h"
#include "engine/device/DeviceFiles.h"
#include "engine/device/Log.h"
#include "engine/device/Time.h"
#include "engine/motion/Calm.h"
#include "engine/scene/Scene.h"
#include "engine/template/Templates.h"
#include "events/tournament/TournamentRewardsNotificationListener.h"
#include "game/combat/FightNotifications.h"
#include "net/BackendRpcService.h"
#include "schema/config.h"
#include "schema/model_types.h"
#include "schema/social.h"
#include "services/OutsideServices.h"
#include "social/FriendMessageNotificationListener.h"
#include "social/SocialGiftNotificationListener.h"
#include "start/GameRestart.h"
#include "start/Services.h"
#include "tribes/TribeNotificationListener.h"
#include "ui/ConfirmationPopup.h"
#include "ui/LoginDialogBase.h"
#include "ui/RootUI.h"
#include "ui/currency/ParticleCurrencyAnimator.h"

UI_TEMPLATE(Game, rootUI, musicPlayer, particleAnimator)

namespace {
void LogInactivity(const std::string& what) {
    Log::Write(Log::Info, "=== Inactive Reload === " + what);
}
}  // namespace

Game* Game::Start(Object& scene) {
    const Object* first = Templates::Find("UI/FirstScene");
    if (!first) throw FatalError("this build has no first scene");
    return Instantiate<Game>(*first, &scene);
}

void Game::OnCreated() {
    protobuf::RegisterPolymorphicMessages();
    globalContext = object->Parent()->AddChild("GlobalContext")->Add<Services>();
#ifndef FOR_PLAYERS
    if (globalContext->IsEnableDebugConsole()) GameLogger::Init(DeviceConsoleLogger::WithEngine());
#endif
}

void Game::OnStart() {
    lastTouchTime = Time::DeviceUtcMs();
    globalContext->BindRootUI(rootUI);
    globalContext->BindMusicPlayer(musicPlayer);
    globalContext->gameReloader.Create<GameRestart>(*globalContext);
    rootUI->InitDependencies(*globalContext);
    globalContext->BindCurrencyParticleAnimator(particleAnimator);
    particleAnimator->InitDependencies(*globalContext);
    DeviceFiles::OnTrouble().Add<&Game::OnStorageTrouble>(this);
    StartMeasuring();
    StartRoutine(Init_Routine());
#ifndef FOR_PLAYERS
    if (globalContext->IsEnableDebugConsole()) DebugConsole::Start(*globalContext);
#endif
}

void Game::StartMeasuring() {
    OutsideServices& services = *globalContext->outsideServices;
    const ServiceSettings& settings = globalContext->buildConfig->services;
    services.gameAnalytics->Start(settings.gameAnalyticsAppId);
    if (AnalyticsHelper::IsTaEventTrackingEnable(*globalContext)) {
        const bool isProduction = globalContext->IsProduction();
        services.eventAnalytics->Start(
            isProduction ? settings.eventAnalyticsAppId : settings.eventAnalyticsDevelopmentAppId,
            settings.eventAnalyticsReceiver);
    }
    services.attribution->Start(settings.attributionAppId, settings.attributionDeveloperKey,
                                Callback<std::string>::To<&Game::OnConversionData>(this));
    const bool isFirstTime = PlayerPrefsService::IsFirstTimeOpen();
    PlayerPrefsService::SetFirstTimeOpenDone();
    if (!AnalyticsHelper::IsUaEventTrackingEnable(*globalContext)) return;
    if (isFirstTime) {
        UaEventHelper::uaAppInstall(services);
        UaEventHelper::uaAppLaunchFirstTime(services);
    }
    UaEventHelper::uaAppOpenEveryTime(services);
}

void Game::OnConversionData(const std::string& json) {
    globalContext->LogOnLoggly("Attribution", "onConversionDataSuccess: " + json);
    const protobuf::Str& configured = globalContext->Config().root->friendsConfig->afInviterPlayerIdOneLinkKeyName;
    const std::string key = configured.empty() ? "af_sub1" : configured.str();
    const nlohmann::json data = nlohmann::json::parse(json, nullptr, false);
    if (!data.is_object() || !data.contains(key) || !data[key].is_string()) return;
    globalContext->inviterPlayerId = data[key].get<std::string>();
    globalContext->LogOnLoggly("Attribution", "handlePlayerInviteLogic - playerID: " + globalContext->inviterPlayerId);
}

void Game::OnStorageTrouble(const DeviceError& error) {
    if (storageNotice) return;  // not read yet
    storageNotice = rootUI->OpenLasting<ConfirmationPopup>(
        Templates::Translate(error.isDiskFull ? "Storage_Full" : "Storage_ReadOnly"),
        Templates::Translate("Standard_OK"), Action());
}

Routine Game::Init_Routine() {
    co_await NextFrame{};
    globalContext->gameReloader->ReShowLoginPage();
    ListenToNotifications();
}

void Game::ListenToNotifications() {
    using Type = ReceivedNotificationType;
    GlobalContext& context = *globalContext;
    NotificationRepository& repository = *context.notificationRepository;
    repository.AddReceiveListener(Type::Attack, std::make_shared<AttackNotificationListener>(context));
    repository.AddReceiveListener(Type::Raid, std::make_shared<RaidNotificationListener>(context));
    repository.AddReceiveListener(Type::TournamentRewards,
                                  std::make_shared<TournamentRewardsNotificationListener>(context));
    repository.AddReceiveListener(Type::Tribe, std::make_shared<TribeNotificationListener>(context));
    repository.AddReceiveListener(Type::SocialGift, std::make_shared<SocialGiftNotificationListener>(context));
    repository.AddReceiveListener(Type::FriendMessage, std::make_shared<FriendMessageNotificationListener>(context));
}

// ---- Leaving and coming back. Before the first login there is nothing to report or to write.

void Game::OnApplicationPause(bool paused) {
    if (!globalContext->analyticsHelper) return;
    globalContext->analyticsHelper->LogLogout("OnApplicationPause");
    if (!paused) return;
    lastTouchTime = Time::DeviceUtcMs();  // who leaves was there until now
    LogInactivity("Pause Set lastPauseTime: " + std::to_string(globalContext->serverTime->NowMs()));
    SaveExitFile();
}

void Game::OnApplicationQuit() {
    if (!globalContext->analyticsHelper) return;
    globalContext->analyticsHelper->LogLogout("OnApplicationQuit");
    SaveExitFile();
}

void Game::SaveExitFile() {
    globalContext->localPlayerDataStore->SaveFile();
    globalContext->analyticsHelper->SaveLocalStatWhenExit();
    // A player who only looks at the phone, or has yet to log in, has not come back: the gift for the absence waits.
    const bool isPlaying = rootUI->GetMainDialog() && !globalContext->gameReloader->IsAsking();
    if (isPlaying) ExitFiles::SaveExitTime(globalContext->serverTime->NowMs());
    ExitFiles::SaveLocalBundleInfoFile(*globalContext->player);
}

// Nobody has touched the game for long: the phone was locked, the computer slept, which tells nobody, or it was left
// open.
void Game::OnFrame(float) {
    const int64_t now = Time::DeviceUtcMs();
    const bool isLoggingIn = rootUI->IsDialogOpen(LoginDialogBase::DialogID) && !rootUI->GetMainDialog();
    const bool isPlaying = globalContext->analyticsHelper && !isLoggingIn;
    if (isPlaying) ReloadAfterAbsence(now - lastTouchTime);
    if (Calm::TakeTouch() || !isPlaying || now < lastTouchTime) lastTouchTime = now;
}

void Game::ReloadAfterAbsence(int64_t absenceMs) {
    const int64_t span = DateUtils::MinutesToMillis(globalContext->Config().root->reloadAfterClientPauseMins);
    if (span <= 0 || absenceMs <= span) return;
    lastTouchTime = Time::DeviceUtcMs();  // asks once
    LogInactivity("Focus now: " + std::to_string(globalContext->serverTime->NowMs()));
    LogInactivity("Focus span: " + std::to_string(span));
    LogInactivity("Focus diff: " + std::to_string(absenceMs));
    LogInactivity("Start to reload");
    // Otherwise the server would think that the player is back already, and give nothing for the absence.
    if (auto* service = dynamic_cast<BackendRpcService*>(globalContext->gameRpcService.get())) service->Close();
    std::string message = "Session expired.";
    globalContext->localisation->TryGetTranslation("Session_Expired_ReloadGame_Info", message);
    globalContext->gameReloader->ReloadGame(message, {.buttonLocalizationStr = "Session_Expired_ReloadGame_Btn"});
}
