// A turn of the slot machine, with a screen or without.
#pragma once

#include <memory>

#include "engine/core/Callback.h"
#include "model/Turns.h"

class BackEndServiceCommand;
class GlobalContext;

namespace SlotActions {

// Null: the player cannot pay, and nothing has changed. The answer credits what is won; then the callback runs.
std::shared_ptr<BackEndServiceCommand> Spin(GlobalContext& context, int bet,
                                            Callback<const RespSpin&, const SlotTurn&> whenCredited);

}  // namespace SlotActions
