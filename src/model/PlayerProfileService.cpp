#include "model/PlayerProfileService.h"

const LandFeatureProgressTO* PlayerProfileService::GetLandFeatureProgress(const LandProgressTO& land,
                                                                          int32_t featureOrder) {
    for (const LandFeatureProgressTO& feature : land.featureProgress) {
        if (feature.featureOrderNumber == featureOrder) return &feature;
    }
    return nullptr;
}
