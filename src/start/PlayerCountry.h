// Finds out which country the player is in, for the leaderboards: by their address, or else by the device's language.
#pragma once

#include "engine/core/Ref.h"
#include "engine/core/Routine.h"

class GlobalContext;

Routine FindPlayerCountry(Ref<GlobalContext> context);  // of the player who is logged in; nobody waits for it
