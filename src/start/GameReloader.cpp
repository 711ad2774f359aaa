#include "app/GameReloader.h"

#include "app/AssetBundles.h"
#include "app/EnvBuildConfig.h"
#include "app/GlobalContext.h"
#include "app/LocalisationRepository.h"
#include "app/Pools.h"
#include "engine/device/System.h"
#include "schema/gateway.h"
#include "services/OutsideServices.h"
#include "start/LoginDialog.h"
#include "start/NetLoginSequence.h"
#include "ui/ConfirmationPopup.h"
#include "ui/RootUI.h"

// ---- What the player has to know first. These popups last whatever else opens or closes.

bool GameReloader::IsAsking() const {
    return reloading || displayingUnderMaintenance || displayingUpgrade;
}

void GameReloader::ReloadGame(const std::optional<std::string>& message, const ReloadCause& cause) {
    if (reloading) return;
    if (!message) return TriggerReloadGame(cause.closeAllDialogs);
    reloading = globalContext.rootUI->OpenLasting<ConfirmationPopup>(
        *message, globalContext.localisation->GetTranslation(cause.buttonLocalizationStr),
        Action::To<&GameReloader::ReLoginGame>(this));
    if (!reloading) return ReLoginGame();
    globalContext.LogOnLoggly("RELOAD", "CausedBy: " + protobuf::NameOf(cause.causedByRequest) +
                                            ", LastSent: " + protobuf::NameOf(cause.lastRequestSent) + ": " + *message);
}

void GameReloader::UnderMaintenance() {
    if (displayingUnderMaintenance) return;
    const LocalisationRepository& texts = *globalContext.localisation;
    displayingUnderMaintenance = globalContext.rootUI->OpenLasting<ConfirmationPopup>(
        texts.GetTranslation("Message_MaintenanceDialog"), texts.GetTranslation("OK_MaintenanceDialog"),
        Action::To<&GameReloader::ReLoginGame>(this));
    LoginDialog::Reopen(globalContext, LoginDialog::Purpose::Background);
}

void GameReloader::ForceUpgrade(const VersionInfoTO& version) {
    if (displayingUpgrade) return;
    const std::string& ownPage = globalContext.buildConfig->services.storePage;
    const std::string page = version.androidUpgradeUrl.empty() ? ownPage : version.androidUpgradeUrl.str();
    const auto update = [this, page] {
        displayingUpgrade = nullptr;  // the next one comes at once
        System::OpenAddress(page);
    };
    const LocalisationRepository& texts = *globalContext.localisation;
    displayingUpgrade = globalContext.rootUI->OpenLasting<ConfirmationPopup>(
        texts.GetFormattedTranslation("Message_ForceUpgradeDialog", version.latestVersion.str()),
        texts.GetTranslation("OK_ForceUpgradeDialog"), Action(this, update));
    LoginDialog::Reopen(globalContext, LoginDialog::Purpose::Background);
}

// ---- Back to the login

// Whoever reloads while the login dialog is open, because another configuration has come, goes on there.
void GameReloader::TriggerReloadGame(bool closeAllDialogs) {
    const bool isLoggingIn = globalContext.rootUI->IsDialogOpen(LoginDialog::DialogID);
    if (closeAllDialogs || !isLoggingIn) return ReLoginGame();
    LoginSequence::OfPlayer(globalContext).ReloadPlayer();
}

void GameReloader::CloseGame() {
    reloading = displayingUnderMaintenance = nullptr;
    globalContext.spritesheetPool->ClearSpritesheetPool();
    AssetBundleHelper::UnloadAll();
}

void GameReloader::ReLoginGame() {
    CloseGame();
    LoginDialog::Reopen(globalContext, LoginDialog::Purpose::Reload);
}

void GameReloader::ReShowLoginPage() {
    CloseGame();
    LoginDialog& dialog = LoginDialog::Reopen(globalContext, LoginDialog::Purpose::Login);
    globalContext.CacheAssets(&dialog, {});
}

void GameReloader::TriggerReloadGameAndFbLogin() {
    CloseGame();
    globalContext.outsideServices->eventAnalytics->LogOut();
    NetLoginSequence::GetInstance(globalContext).ReloadPlayerAndFbLogin();
}
