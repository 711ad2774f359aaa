// Takes a running game back to the login, when it cannot or should not go on as it is, and shows how the connection
// fares. What it does stands in src/start, beside the login.
//
//     globalContext->gameReloader->ReloadGame(Translate("..."), {.buttonLocalizationStr = "OK_ReloadGame"});
//
// The player reads why and confirms. The record, its balances and what is queued for the server stay.
#pragma once

#include <optional>
#include <string>

#include "engine/core/Callback.h"
#include "engine/core/Ref.h"
#include "schema/forward/gateway.h"
#include "schema/request_types.h"

struct ReloadCause {
    GameRequestType causedByRequest = GameRequestType::Unknown, lastRequestSent = GameRequestType::Unknown;
    std::string buttonLocalizationStr = "OK_ReloadGame";
    bool closeAllDialogs = true;
    bool isLoggedOut = false;  // by a login on another device
};

class GameReloader : public Tracked {
public:
    virtual ~GameReloader() = default;

    // These may be called again and again: while the player has yet to answer they do nothing.
    virtual void ReloadGame(const std::optional<std::string>& message, const ReloadCause& cause) = 0;  // none: at once
    virtual void UnderMaintenance() = 0;
    virtual void ForceUpgrade(const VersionInfoTO& version) = 0;  // there is no way back into the game
    virtual bool IsAsking() const = 0;

    // At once. Every screen closes, and the login dialog opens:
    virtual void ReLoginGame() = 0;                  // back into the game
    virtual void ReShowLoginPage() = 0;              // as after the start of the program, with the accounts known now
    virtual void EraseGame() = 0;                    // the same, and this device has forgotten accounts and game
    virtual void TriggerReloadGameAndFbLogin() = 0;  // with the game that belongs to the player's Facebook account

    // ---- The connection
    virtual void TellOutOfStep(const std::string& changes) = 0;  // the server did not apply them
    virtual void TellClientTooOld() = 0;
    // The server has another configuration and refuses without it. Returns an empty action when the player waits for
    // one already; otherwise call the action when the configuration has come, and `reload` follows.
    virtual Action AwaitConfig(Callback<bool /*closeAllDialogs*/> reload) = 0;
    virtual void AskToReconnect(const std::string& question, Action onConfirmed) = 0;
    virtual bool IsAskingToReconnect() const = 0;
    virtual void ShowReconnecting(bool isReconnecting) = 0;
    virtual void StopAskingToReconnect() = 0;
};
