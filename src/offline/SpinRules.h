// How the game server decides a slot spin: the rules alone, without a screen or a connection.
#pragma once

#include <deque>

#include "schema/config.h"
#include "schema/player.h"
#include "schema/spin.h"

struct SpinState {                                         // what the server remembers between spins
    std::deque<Shared<SpecificSlotResult>> forcedResults;  // used up from the front
    int lastSpinMultiplier = 1;
};

// Throws std::runtime_error when the configuration has no result to give.
Shared<RespSpin> AnswerSpin(const ReqSpin& request, const GameConfig& config, SpinState& state);

// Puts a result before all that are queued.
void ForceSpinResult(SpinState& state, std::string_view slotWeightingId);
