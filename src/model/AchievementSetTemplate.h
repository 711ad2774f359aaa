// Something that the player does again and again, with a reward at each number.
#pragma once

#include "codec/Containers.h"
#include "codec/Descriptor.h"
#include "schema/forward/daily.h"
#include "schema/forward/player.h"

namespace tallowbay::gameconfig {

class AchievementSetTemplate : public protobuf::Message {
public:
    // How often it was done, or how much of its currency the player holds.
    int32_t GetAmountCollectedForAchievement(PlayerCoreTO& coreInfo) const;

#include "schema/AchievementSetTemplate.fields.inc"
};

}  // namespace tallowbay::gameconfig
