#include <stdexcept>

#include "schema/board.h"
#include "schema/items.h"

int32_t MergeItemHelper::GetLevel(std::string_view groupIdAndLevel) {
    const size_t hyphen = groupIdAndLevel.find('-');
    if (hyphen != groupIdAndLevel.npos) {
        std::string level(groupIdAndLevel.substr(hyphen + 1));
        level.resize(std::min(level.find('-'), level.size()));  // without what stands behind another hyphen
        size_t end = 0;
        const int32_t number = std::stoi(level, &end);
        if (level.find_first_not_of(' ', end) == level.npos) return number;
    }
    throw std::invalid_argument("no level in the item id \"" + std::string(groupIdAndLevel) + "\"");
}

namespace tallowbay::gameconfig {

protobuf::Shared<MergeItemTO> ItemLevelTemplate::CreateMergeItemTO(int32_t xPosition, int32_t yPosition) const {
    auto item = protobuf::Make<MergeItemTO>();
    item->groupId = GetID();
    item->level = GetLevel();
    Position& position = item->position.Ensure();
    position.x = xPosition;
    position.y = yPosition;
    item->useNeedCooldown = useCooldownSeconds > 0;
    return item;
}

std::string ItemLevelTemplate::GetRewardKey() const {
    if (!rewardKeyForGainCurrency.empty()) return rewardKeyForGainCurrency.str();
    std::string key = groupIdAndLevel.str();
    std::erase(key, '-');
    return key;
}

}  // namespace tallowbay::gameconfig
