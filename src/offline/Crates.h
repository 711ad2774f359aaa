// Merge items that the player wins come in crates, which wait beside the board.
#pragma once

#include <string_view>
#include <vector>

#include "schema/config.h"
#include "schema/currency.h"
#include "schema/items.h"

Shared<MergeItemTO> MakeRewardCrate(const GameConfig& config, const std::vector<std::string>& itemIds,
                                    std::string_view crateGroupId = "crate");

template <class Amounts>  // of items: a list or a table
Shared<MergeItemTO> MakeRewardCrate(const GameConfig& config, const Amounts& rewards,
                                    std::string_view crateGroupId = "crate") {
    std::vector<std::string> items;
    for (const MergeItemAmount& reward : rewards) {
        items.insert(items.end(), static_cast<size_t>(std::max<int64_t>(reward.amount, 0)),
                     reward.groupIdAndLevel.str());
    }
    return MakeRewardCrate(config, items, crateGroupId);
}
