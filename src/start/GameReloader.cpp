#include "app/GameReloader.h"

#include "app/GlobalContext.h"
#include "app/LocalisationRepository.h"
#include "app/Pools.h"
#include "engine/device/System.h"
#include "schema/gateway.h"
#include "start/LoginDialog.h"
#include "ui/ConfirmationPopup.h"
#include "ui/DialogQueue.h"
#include "ui/RootUI.h"

void GameReloader::ReloadGame(const std::optional<std::string>& message, const ReloadCause& cause) {
    if (reloading) return;
    if (!message) return ReLoginGame();
    auto* popup = globalContext.rootUI->ShowLastingPopup<ConfirmationPopup>("UI/ConfirmationPopup");
    if (!popup) return ReLoginGame();
    reloading = true;
    popup->InitOneButton(*message, globalContext.localisation->GetTranslation(cause.buttonLocalizationStr),
                         Action::To<&GameReloader::ReLoginGame>(this));
    globalContext.LogOnLoggly("RELOAD", "CausedBy: " + protobuf::NameOf(cause.causedByRequest) +
                                            ", LastSent: " + protobuf::NameOf(cause.lastRequestSent) + ": " + *message);
}

void GameReloader::UnderMaintenance() {
    if (displayingUnderMaintenance) return;
    auto* popup = globalContext.rootUI->ShowLastingPopup<ConfirmationPopup>("UI/ConfirmationPopup");
    if (!popup) return;
    displayingUnderMaintenance = true;
    const LocalisationRepository& texts = *globalContext.localisation;
    popup->InitOneButton(texts.GetTranslation("Message_MaintenanceDialog"),
                         texts.GetTranslation("OK_MaintenanceDialog"), {this, [this] {
                                                                            displayingUnderMaintenance = false;
                                                                            ReLoginGame();
                                                                        }});
}

void GameReloader::ForceUpgrade(const VersionInfoTO& version) {
    if (displayingUpgrade) return;
    auto* popup = globalContext.rootUI->ShowLastingPopup<ConfirmationPopup>("UI/ConfirmationPopup");
    if (!popup) return;
    displayingUpgrade = true;
    const LocalisationRepository& texts = *globalContext.localisation;
    const std::string page = version.androidUpgradeUrl.str();
    popup->InitOneButton(texts.GetFormattedTranslation("Message_ForceUpgradeDialog", version.latestVersion.str()),
                         texts.GetTranslation("OK_ForceUpgradeDialog"),
                         {this, [this, page] {
                              displayingUpgrade = false;  // the game stays at this message until it is another version
                              System::OpenAddress(page);
                          }});
}

void GameReloader::ReLoginGame() {
    reloading = false;
    globalContext.spritesheetPool->ClearSpritesheetPool();
    globalContext.dialogQueue->Clear();
    globalContext.rootUI->CloseAll();
    auto* login = globalContext.rootUI->ShowDialogByDefault<LoginDialog>("UI/LoginDialog");
    if (!login) return;
    login->object->MoveToBack();
    globalContext.CacheAssets(login, {});
}
