// The levels of merge items. Their ids are the group, a hyphen and the level, which counts from 1: "mysBox-3".
#pragma once

#include <string>
#include <string_view>

#include "codec/Containers.h"
#include "codec/Descriptor.h"
#include "schema/forward/board.h"
#include "schema/forward/items.h"

struct MergeItemHelper {
    static std::string_view GetID(std::string_view groupIdAndLevel) {  // the group
        return groupIdAndLevel.substr(0, groupIdAndLevel.find('-'));
    }
    static int32_t GetLevel(std::string_view groupIdAndLevel);  // throws std::invalid_argument for what names none
};

namespace tallowbay::gameconfig {

class ItemLevelTemplate : public protobuf::Message {
public:
    std::string_view GetID() const { return MergeItemHelper::GetID(groupIdAndLevel); }
    int32_t GetLevel() const { return MergeItemHelper::GetLevel(groupIdAndLevel); }
    // A new item on a cell of the board; a generator's outputs are for the caller to add.
    protobuf::Shared<MergeItemTO> CreateMergeItemTO(int32_t xPosition, int32_t yPosition) const;
    std::string GetRewardKey() const;  // what using it gives, for RewardMatrix

#include "schema/ItemLevelTemplate.fields.inc"
};

}  // namespace tallowbay::gameconfig
