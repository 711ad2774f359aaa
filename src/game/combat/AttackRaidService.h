// Takes an attack or a raid that somebody has won to its screen, and back.
#pragma once

#include "engine/core/Callback.h"
#include "schema/config_types.h"

class GlobalContext;
class TargetPlayerDisplay;

class AttackRaidService {
public:
    explicit AttackRaidService(GlobalContext& context) : globalContext(context) {}

    // The callback always comes. Fights are still to come: until then the player is told so, and goes on.
    void ChangeGameStateWithMultiplier(GameState newState, int multiplier, Action onStateComplete,
                                       TargetPlayerDisplay* targetPlayer = nullptr);

private:
    GlobalContext& globalContext;
};
