// The player's own land, feature by feature.
#pragma once

#include "schema/land_progress.h"

class PlayerProfileService {
public:
    static const LandFeatureProgressTO* GetLandFeatureProgress(const LandProgressTO& land, int32_t featureOrder);
};
