// How the game server decides a slot spin.
#pragma once

#include <deque>

#include "offline/Answers.h"

struct SpinState {                                         // what the server remembers between spins
    std::deque<Shared<SpecificSlotResult>> forcedResults;  // used up from the front
    int lastSpinMultiplier = 1;                            // what was bet on the turn that has led to a fight
};

// Puts a result before all that are queued.
void ForceSpinResult(SpinState& state, std::string_view slotWeightingId);
