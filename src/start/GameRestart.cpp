#include "start/GameRestart.h"

#include "app/AssetBundles.h"
#include "app/EnvBuildConfig.h"
#include "app/GlobalContext.h"
#include "app/LocalisationRepository.h"
#include "app/Pools.h"
#include "app/SecureStorage.h"
#include "engine/device/System.h"
#include "net/AuthTicketService.h"
#include "net/BackendRpcService.h"
#include "schema/gateway.h"
#include "services/OutsideServices.h"
#include "social/base/FriendsService.h"
#include "start/LoginDialog.h"
#include "start/MockGameRpcService.h"
#include "start/NetLoginSequence.h"
#include "ui/ConfirmationPopup.h"
#include "ui/RootUI.h"

// ---- What the player has to know first. These popups last whatever else opens or closes.

void GameRestart::ReloadGame(const std::optional<std::string>& message, const ReloadCause& cause) {
    if (reloading) return;
    // A player who has just come back need not be asked again because of having played on another device meanwhile.
    // Once only: two devices would take the login from each other for ever.
    const bool isComingBack = std::exchange(hasConfirmed, false) && cause.isLoggedOut &&
                              globalContext.rootUI->IsDialogOpen(LoginDialog::DialogID);
    if (!message || isComingBack) return TriggerReloadGame(cause.closeAllDialogs);
    const Action confirmed(this, [this] {
        hasConfirmed = true;
        ReLoginGame();
    });
    reloading = globalContext.rootUI->OpenLasting<ConfirmationPopup>(
        *message, globalContext.localisation->GetTranslation(cause.buttonLocalizationStr), confirmed);
    if (!reloading) return ReLoginGame();
    globalContext.LogOnLoggly("RELOAD", "CausedBy: " + protobuf::NameOf(cause.causedByRequest) +
                                            ", LastSent: " + protobuf::NameOf(cause.lastRequestSent) + ": " + *message);
}

void GameRestart::UnderMaintenance() {
    if (displayingUnderMaintenance) return;
    const LocalisationRepository& texts = *globalContext.localisation;
    displayingUnderMaintenance = globalContext.rootUI->OpenLasting<ConfirmationPopup>(
        texts.GetTranslation("Message_MaintenanceDialog"), texts.GetTranslation("OK_MaintenanceDialog"),
        Action::To<&GameReloader::ReLoginGame>(this));
    LoginDialog::Reopen(globalContext, LoginDialog::Purpose::Background);
}

void GameRestart::ForceUpgrade(const VersionInfoTO& version) {
    if (displayingUpgrade) return;
    const std::string& ownPage = globalContext.buildConfig->services.storePage;
    const std::string page = version.androidUpgradeUrl.empty() ? ownPage : version.androidUpgradeUrl.str();
    const auto update = [this, page] {
        displayingUpgrade = nullptr;  // the next notice may come while this one closes
        System::OpenAddress(page);
    };
    const LocalisationRepository& texts = *globalContext.localisation;
    displayingUpgrade = globalContext.rootUI->OpenLasting<ConfirmationPopup>(
        texts.GetFormattedTranslation("Message_ForceUpgradeDialog", version.latestVersion),
        texts.GetTranslation("OK_ForceUpgradeDialog"), Action(this, update));
    LoginDialog::Reopen(globalContext, LoginDialog::Purpose::Background);
}

// ---- Back to the login

// A reload while the login dialog is open, because another configuration has come, goes on in that dialog.
void GameRestart::TriggerReloadGame(bool closeAllDialogs) {
    const bool isLoggingIn = globalContext.rootUI->IsDialogOpen(LoginDialog::DialogID);
    if (closeAllDialogs || !isLoggingIn) return ReLoginGame();
    LoginSequence::OfPlayer(globalContext).ReloadPlayer();
}

void GameRestart::CloseGame() {
    reloading = displayingUnderMaintenance = nullptr;
    globalContext.spritesheetPool->ClearSpritesheetPool();
    AssetBundleHelper::UnloadAll();
}

void GameRestart::ReLoginGame() {
    CloseGame();
    LoginDialog::Reopen(globalContext, LoginDialog::Purpose::Reload);
}

void GameRestart::ReShowLoginPage() {
    CloseGame();
    LoginDialog& dialog = LoginDialog::Reopen(globalContext, LoginDialog::Purpose::Login);
    globalContext.CacheAssets(&dialog, {});
}

void GameRestart::EraseGame() {
    for (const char* account :
         {SecureStorage::GuestKeychainId, SecureStorage::FacebookKeychainId, SecureStorage::AppleKeychainId}) {
        globalContext.secureStorage->DeleteValue(account);
    }
    globalContext.outsideServices->socialNetwork->LogOut();  // or it would lead back to this game unasked
    if (auto* service = dynamic_cast<BackendRpcService*>(globalContext.gameRpcService.get())) service->Close();
    globalContext.ticketService->ticket.clear();
    MockGameRpcService::ErasePlayer(globalContext);
    ReShowLoginPage();
    // The next offline player has the same id, and would get what still waits for this one.
    globalContext.player->playerId = "erased";
    globalContext.friendsService->OnLogin();
    globalContext.onRecordReplaced(true);
}

void GameRestart::TriggerReloadGameAndFbLogin() {
    CloseGame();
    globalContext.outsideServices->eventAnalytics->LogOut();
    NetLoginSequence::GetInstance(globalContext).ReloadPlayerAndFbLogin();
}

// ---- The connection

// Does not repeat a message that is still unread: the server may say so in every answer, and the game goes on asking
// while nobody looks.
void GameRestart::TellUnlessUnread(const std::string& message, Action whenRead) {
    Ref<ConfirmationPopup>& told = unread[message];
    if (told) return;
    told = globalContext.rootUI->OpenLasting<ConfirmationPopup>(
        message, globalContext.localisation->GetTranslation("Standard_OK"), std::move(whenRead));
}
void GameRestart::TellOutOfStep(const std::string& changes) {
    TellUnlessUnread(globalContext.localisation->GetFormattedTranslation("OutOfSync_MessageFormat", changes), {});
}
void GameRestart::TellClientTooOld() {
    const std::string page = globalContext.buildConfig->services.storePage;
    TellUnlessUnread(globalContext.localisation->GetTranslation("InvalidClientVersion_Message"),
                     Action::Unowned([page] { System::OpenAddress(page); }));
}

Action GameRestart::AwaitConfig(Callback<bool> reload) {
    if (awaitingConfig) return {};
    if (auto* login = globalContext.rootUI->GetDialog<LoginDialogBase>(LoginDialogBase::DialogID)) {
        login->StartLoadingContent({this, [reload] { reload(false); }});
        return Action::To<&LoginDialogBase::FinishedContentLoading>(login);
    }
    awaitingConfig = globalContext.rootUI->OpenLasting<ConfirmationPopup>(
        globalContext.localisation->GetTranslation("DownloadConfig_Message"));
    return {this, [this, reload] {
                if (awaitingConfig) awaitingConfig->Close();
                reload(true);
            }};
}

void GameRestart::AskToReconnect(const std::string& question, Action onConfirmed) {
    constexpr float kQuestionSize = 70;
    reconnecting = globalContext.rootUI->OpenLasting<ConfirmationPopup>(
        question, globalContext.localisation->GetTranslation("Reconnect"), kQuestionSize, std::move(onConfirmed));
}
void GameRestart::StopAskingToReconnect() {
    if (reconnecting) reconnecting->Close();
}
void GameRestart::ShowReconnecting(bool isReconnecting) {
    whileReconnecting = isReconnecting ? globalContext.rootUI->ShowLoadingScreen() : nullptr;
}
