// What lessons and popups ask about the board and its chains.
#include <cctype>

#include "app/GlobalContext.h"
#include "engine/core/Contains.h"
#include "game/board/items/MergeItemService.h"
#include "model/PlayerService.h"
#include "schema/board.h"
#include "schema/config.h"
#include "schema/config_types.h"

// Two of the level below make one, two of the level below that make one of those: whatever is missing of a level counts
// twice on the next one down. Items that are stuck count where an open one can join them.
bool MergeItemService::CanPlayerCreateByMerging(const ItemLevelTemplate& wanted) const {
    const GameConfig& config = globalContext.Config();
    const auto& items = GameData().mergeItems;
    int32_t needed = 2;
    for (int32_t level = wanted.GetLevel() - 1; const auto* below = config.GetMergeItemLevel(wanted.GetID(), level);
         --level) {
        const Items open = PlayerService::GetAllOpenMergeItemsWithID(GameData(), below->groupIdAndLevel);
        int32_t found = static_cast<int32_t>(open.size());
        if (!open.empty() && found >= needed - needed / 2) {
            for (size_t i = 0; i < items.size() && found < needed; ++i) {
                const bool isCounted = Contains(open, items.At(i));
                if (!isCounted && open[0]->CanMerge(items[i], config)) ++found;
            }
        }
        if (found >= needed) return true;
        needed = (needed - found) * 2;
    }
    return false;
}

const ItemLevelTemplate* MergeItemService::FindGeneratorForGroup(std::string_view groupId) const {
    const GameConfig& config = globalContext.Config();
    const std::string first = std::string(groupId) + "-1";
    const auto isSame = [&](std::string_view itemId) {  // keys are written with capitals and without
        return std::equal(itemId.begin(), itemId.end(), first.begin(), first.end(),
                          [](unsigned char a, unsigned char b) { return std::tolower(a) == std::tolower(b); });
    };
    for (const ItemLevelTemplate& level : config.itemLevels) {
        if (level.itemType != ItemType::Generator) continue;
        const GeneratorTemplate* generator = config.GetMergeGeneratorTemplate(level.generatorId);
        if (generator && std::ranges::any_of(generator->itemWeights, [&](const ItemWeight& weight) {
                return isSame(weight.groupIdAndLevel);
            })) {
            return &level;
        }
    }
    return nullptr;
}

MergeItemService::Item MergeItemService::GetCrateContainingItemWithID(std::string_view itemId) const {
    return FindItem([itemId](const MergeItemTO& item) {
        if (!item.IsGenerator()) return false;
        const auto& outputs = item.generatorInfo->generatorOutputs;
        return !outputs.empty() && !outputs[0].groupIdAndLevelList.empty() &&
               outputs[0].groupIdAndLevelList[0] == itemId;
    });
}

std::vector<const ItemLevelTemplate*> MergeItemService::GetAllItemLevelsInGroup(std::string_view groupId) const {
    std::vector<const ItemLevelTemplate*> levels;
    const GameConfig& config = globalContext.Config();
    while (const auto* level = config.GetMergeItemLevel(groupId, static_cast<int32_t>(levels.size()) + 1)) {
        levels.push_back(level);
    }
    return levels;
}
