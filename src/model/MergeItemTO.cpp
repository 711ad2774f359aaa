#include "codec/Codec.h"
#include "schema/board.h"
#include "schema/config.h"
#include "schema/config_types.h"
#include "schema/items.h"
#include "schema/model_types.h"

namespace tallowbay::gamemodel {

std::string MergeItemTO::groupIdAndLevel() const {
    return groupId + "-" + std::to_string(level);
}

bool MergeItemTO::CanMerge(const MergeItemTO& otherItem, const GameConfig& config) const {
    const bool isItself =
        this == &otherItem || (position && position == otherItem.position);  // the object, not the cell
    if (bubbleStartTime != 0 || otherItem.bubbleStartTime != 0 || isItself) return false;
    if (groupId.view() != otherItem.groupId.view() || level != otherItem.level || IsMaxLevel(config)) return false;
    const bool otherIsOpen = otherItem.mergeItemStatus == MergeItemStatus::Open;
    if (mergeItemStatus == MergeItemStatus::Locked) return otherIsOpen;
    return mergeItemStatus == MergeItemStatus::Open &&
           (otherIsOpen || otherItem.mergeItemStatus == MergeItemStatus::Locked);
}
bool MergeItemTO::IsMaxLevel(const GameConfig& config) const {
    return !config.GetMergeItemLevel(groupId, level + 1);
}
bool MergeItemTO::IsCrate(const GameConfig& config) const {
    if (!generatorInfo) return false;
    const GeneratorTemplate* generator = config.GetMergeGeneratorTemplate(generatorInfo->generatorId);
    return generator && generator->generatorTemplateType == GeneratorTemplateType::Crate;
}

std::string MergeItemTO::ToString() const {
    std::string text =
        groupIdAndLevel() + ": Position: " + (position ? position->ToString() : "") +
        " Status: " + protobuf::NameOf(mergeItemStatus) + ", Required Level: " + std::to_string(requiredLandLevel) +
        ", Source: " + protobuf::NameOf(mergeItemSource) + ", Use Cooldown: " + (useNeedCooldown ? "True" : "False") +
        ", Cooldown Start Time: " + std::to_string(useCooldownStartTime);
    if (!generatorInfo) return text;
    return text + " generatorInfo: (" + generatorInfo->generatorId +
           ", Output Count:" + std::to_string(generatorInfo->generatorOutputs.size()) + ")";
}

}  // namespace tallowbay::gamemodel
