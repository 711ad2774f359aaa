// For what others wait for, or what the player is owed: an action that runs exactly once. That is at its first call,
// or, when nobody is left who could make it, before the next frame. So a popup that is replaced or destroyed, an
// opening that fails and a routine that is stopped all keep the promise:
//
//     popup->AddCloseAction(Assured({this, [this] { CreditRewards(); }}));
#pragma once

#include "engine/core/Callback.h"

Action Assured(Action action);
