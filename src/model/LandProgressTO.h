// How far a player has built the current land.
#pragma once

#include "codec/Containers.h"
#include "codec/Descriptor.h"
#include "schema/forward/land_progress.h"

namespace tallowbay::gamemodel {

class LandProgressTO : public protobuf::Message {
public:
    LandFeatureProgressTO& GetOrCreateLandFeatureProgress(int32_t featureOrder);  // a new one is not built: level -1
    bool IsLandUpgraded() const;                                                  // something stands there
    int32_t NumberOfCompletedUpgrades() const;

#include "schema/LandProgressTO.fields.inc"
};

}  // namespace tallowbay::gamemodel
