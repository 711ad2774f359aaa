// Takes a running game back to the login, when it cannot or should not go on as it is.
//
//     globalContext->gameReloader->ReloadGame(Translate("..."), {.buttonLocalizationStr = "OK_ReloadGame"});
//
// The player reads why and confirms. The record, its balances and what is queued for the server stay. What it does lies
// in src/start, beside the login.
#pragma once

#include <optional>
#include <string>

#include "engine/core/Callback.h"
#include "engine/core/Ref.h"
#include "schema/forward.h"
#include "schema/request_types.h"

class ConfirmationPopup;
class GlobalContext;

struct ReloadCause {
    GameRequestType causedByRequest = GameRequestType::Unknown, lastRequestSent = GameRequestType::Unknown;
    std::string buttonLocalizationStr = "OK_ReloadGame";
    bool closeAllDialogs = true;
};

class GameReloader : public Tracked {
public:
    explicit GameReloader(GlobalContext& context) : globalContext(context) {}

    // These may be called again and again: while the player has yet to answer they do nothing.
    void ReloadGame(const std::optional<std::string>& message, const ReloadCause& cause);  // none: at once
    void UnderMaintenance();
    void ForceUpgrade(const VersionInfoTO& version);  // there is no way back into the game
    bool IsAsking() const;

    // At once. Every screen closes, and the login dialog opens:
    void ReLoginGame();                  // back into the game
    void ReShowLoginPage();              // as after the start of the program, with the accounts that are known now
    void TriggerReloadGameAndFbLogin();  // with the game that belongs to the player's Facebook account

private:
    void TriggerReloadGame(bool closeAllDialogs);
    void CloseGame();

    GlobalContext& globalContext;
    Ref<ConfirmationPopup> reloading, displayingUnderMaintenance, displayingUpgrade;  // open and not answered yet
};
