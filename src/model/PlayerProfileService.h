// The player's own land, feature by feature.
#pragma once

#include "schema/land_progress.h"

class PlayerProfileService {
public:
    // Null: nothing was built there yet.
    static const LandFeatureProgressTO* GetLandFeatureProgress(const LandProgressTO& land, int32_t featureOrder);
    static LandFeatureProgressTO* GetLandFeatureProgress(LandProgressTO& land, int32_t featureOrder) {
        return const_cast<LandFeatureProgressTO*>(GetLandFeatureProgress(std::as_const(land), featureOrder));
    }
};
