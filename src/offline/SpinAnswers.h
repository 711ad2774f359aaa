// How the game server decides a slot spin.
#pragma once

#include <deque>
#include <string>

#include "offline/Answers.h"

struct SpinState {                                         // what the server remembers between spins
    std::deque<Shared<SpecificSlotResult>> forcedResults;  // used up from the front
    size_t turnsWithoutGain = 0;                           // which the player's record does not count as first ones
    std::string shown;                                     // by the last turn: a name for each reel, with a space
};

// A quest's or a box's fight, and a revenge, are worth one spin, whatever was bet before.
void NoteFightWithoutBet(OfflineGame& game, GameState fight);

// Whether the scripted first turns, which show what fights are, have been played.
bool KnowsFights(const OfflineGame& game);

// Puts a result before all that are queued.
void ForceSpinResult(SpinState& state, std::string_view slotWeightingId);
