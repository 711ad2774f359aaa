// One item of the merge board, the crate holder or the backpack.
#pragma once

#include <string>

#include "codec/Containers.h"
#include "codec/Descriptor.h"
#include "schema/forward/config.h"
#include "schema/forward/items.h"

namespace tallowbay::gamemodel {

class MergeItemTO : public protobuf::Message {
public:
    std::string groupIdAndLevel() const;  // "tree-3", as the configuration calls it

    // Whether the two become one of the next level; asked with either of them first.
    bool CanMerge(const MergeItemTO& otherItem, const GameConfig& config) const;
    bool IsMaxLevel(const GameConfig& config) const;
    bool IsGenerator() const { return static_cast<bool>(generatorInfo); }  // crates too
    bool IsCrate(const GameConfig& config) const;
    std::string ToString() const;  // for the log

#include "schema/MergeItemTO.fields.inc"
};

}  // namespace tallowbay::gamemodel
