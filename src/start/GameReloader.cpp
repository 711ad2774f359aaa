#include "start/GameReloader.h"

#include "app/GlobalContext.h"
#include "app/LocalisationRepository.h"
#include "app/Pools.h"
#include "start/LoginDialog.h"
#include "ui/ConfirmationPopup.h"
#include "ui/DialogQueue.h"
#include "ui/RootUI.h"

void GameReloader::ReloadGame(const std::string& message, const ReloadCause& cause) {
    if (reloading) return;
    auto* popup = globalContext.rootUI->ShowLastingPopup<ConfirmationPopup>("UI/ConfirmationPopup");
    if (!popup) return ReLoginGame();
    reloading = true;
    popup->InitOneButton(message, globalContext.localisation->GetTranslation(cause.buttonLocalizationStr),
                         Action::To<&GameReloader::ReLoginGame>(this));
    globalContext.LogOnLoggly("RELOAD", "CausedBy: " + protobuf::NameOf(cause.causedByRequest) +
                                            ", LastSent: " + protobuf::NameOf(cause.lastRequestSent) + ": " + message);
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
