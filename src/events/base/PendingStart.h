// A game costs once, and a round is drawn once, also when the screen was left and opened again before the server's
// answer came.
#pragma once

#include <memory>

#include "engine/core/Callback.h"

class BackEndServiceCommand;
class GlobalContext;

class PendingStart {
public:
    void Note(const std::shared_ptr<BackEndServiceCommand>& command) { asked = command; }
    // False: nothing was asked, or it is over. Otherwise the action runs when the answer has come, or after a while.
    bool IsAwaited(GlobalContext& context, Action whenOver) const;

private:
    std::weak_ptr<BackEndServiceCommand> asked;
};
