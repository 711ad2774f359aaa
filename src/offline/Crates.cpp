#include "offline/Crates.h"

#include "schema/board.h"
#include "schema/model_types.h"

Shared<MergeItemTO> MakeRewardCrate(const GameConfig& config, const std::vector<std::string>& itemIds,
                                    std::string_view crateGroupId) {
    const ItemLevelTemplate* level = config.GetMergeItemLevel(crateGroupId, 1);
    if (!level) throw std::runtime_error("the configuration has no crate " + std::string(crateGroupId));
    // Not on a cell: the player may put something there before the crate arrives.
    Shared<MergeItemTO> crate = level->CreateMergeItemTO(-1, -1);
    crate->mergeItemStatus = MergeItemStatus::Open;
    GeneratorInfo& content = crate->generatorInfo.Ensure();
    content.generatorId = "crate-level1";
    for (const std::string& id : itemIds) content.generatorOutputs.Add().groupIdAndLevelList.push_back(id);
    return crate;
}
