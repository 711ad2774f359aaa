// Turns what the player has collected in an event into its rewards: every level that can be paid for, in one step that
// the server hears of once. Whoever shows the rewards finds here which levels they were.
#pragma once

#include <vector>

#include "schema/events.h"

class GlobalContext;

struct ClaimedLevels {
    int32_t startLevel = 0, endLevel = 0;                          // up to the first that is still to be reached
    std::vector<int32_t> completedLevels, additionalRewardLevels;  // the latter paid more, as they came early
};

// Nothing is claimed of events whose levels cost neither currency nor points, and of the season pass: there the player
// does it.
ClaimedLevels ClaimMetaGameLevels(GlobalContext& context, const MetaGameTemplate& event);
int64_t AdditionalReward(const MetaGameReward& level, int64_t amount);  // what an early claim adds to it
