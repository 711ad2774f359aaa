// Takes a running game back to the login, when it cannot or should not go on as it is.
//
//     globalContext->gameReloader->ReloadGame(Translate("..."), {.buttonLocalizationStr = "OK_ReloadGame"});
//
// The player reads why and confirms. The record, its balances and what is queued for the server stay.
#pragma once

#include <string>

#include "engine/core/Callback.h"
#include "schema/request_types.h"

class GlobalContext;

struct ReloadCause {
    GameRequestType causedByRequest = GameRequestType::Unknown, lastRequestSent = GameRequestType::Unknown;
    std::string buttonLocalizationStr = "OK_ReloadGame";
};

class GameReloader : public Tracked {
public:
    explicit GameReloader(GlobalContext& context) : globalContext(context) {}

    void ReloadGame(const std::string& message, const ReloadCause& cause);  // while one is asked for: nothing
    void ReLoginGame();                                                     // at once

private:
    GlobalContext& globalContext;
    bool reloading = false;
};
