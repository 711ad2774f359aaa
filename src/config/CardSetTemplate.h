// A set of cards, which pays when all of them are owned.
#pragma once

#include "codec/Containers.h"
#include "codec/Descriptor.h"
#include "schema/forward/chests.h"
#include "schema/forward/config.h"

namespace tallowbay::gameconfig {

class CardSetTemplate : public protobuf::Message {
public:
    bool IsUnlocked(const GameConfig&, int32_t currentLandNumber) const { return currentLandNumber >= unlockLevel; }

#include "schema/CardSetTemplate.fields.inc"
};

}  // namespace tallowbay::gameconfig
