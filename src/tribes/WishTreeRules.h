// What the tribe's wish tree brings. Each of its levels has two gifts for every member: from so many points on, and
// for those who had joined by then.
#pragma once

#include <string>
#include <vector>

#include "schema/tribes.h"

class GlobalContext;

enum class TreeRewardState { Locked, Claimed, Open };

struct WishTreeLevel {
    const WishTreeReward* regular = nullptr;  // of the configuration, as the other one
    const WishTreeReward* additional = nullptr;
    TreeRewardState regularState = TreeRewardState::Locked, additionalState = TreeRewardState::Locked;
    bool missed = false;  // the tribe had reached it before the player joined
};

struct ClaimedWishes {
    protobuf::MessageList<CurrencyAmount> currencies;
    std::vector<std::string> chestIds;
};

namespace WishTreeRules {

Shared<TribeTO> OwnTribe(const GlobalContext& context);  // empty: the player is in none
std::vector<WishTreeLevel> LevelsOf(const GlobalContext& context, const TribeTO& tribe);  // the first one first

// Credits what is open of these levels, and tells the server.
ClaimedWishes Claim(GlobalContext& context, const std::vector<int32_t>& regularLevels,
                    const std::vector<int32_t>& additionalLevels);

}  // namespace WishTreeRules
