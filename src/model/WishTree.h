// What the tribe's wish tree brings. Each of its levels has two gifts for every member: from so many points on, and
// for those who were members when these were reached.
#pragma once

#include <vector>

#include "schema/forward/config.h"
#include "schema/player.h"
#include "schema/tribes.h"

enum class TreeRewardState { Locked, Claimed, Open };

struct WishTreeLevel {
    const WishTreeReward* regular = nullptr;  // of the configuration, as the other one
    const WishTreeReward* additional = nullptr;
    TreeRewardState regularState = TreeRewardState::Locked, additionalState = TreeRewardState::Locked;
    bool missed = false;  // the tribe had reached it before the player joined
};

namespace WishTree {

// For a member of that tribe, the first level first.
std::vector<WishTreeLevel> LevelsOf(const PlayerTO& player, const TribeTO& tribe, const GameConfig& config);

// A member has no right to rewards that the tribe had reached before they joined.
bool HasMetTribeRewardJoinTime(const TribeTO& tribe, int64_t joinTimeMs, const WishTreeReward& reward);
bool HasMetTribeRewardRequirements(const PlayerCoreTO& core, const WishTreeReward& reward, const TribeTO& tribe,
                                   int64_t joinTimeMs);

}  // namespace WishTree
