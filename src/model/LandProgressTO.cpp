#include "model/PlayerProfileService.h"

namespace tallowbay::gamemodel {

LandFeatureProgressTO& LandProgressTO::GetOrCreateLandFeatureProgress(int32_t featureOrder) {
    if (LandFeatureProgressTO* known = PlayerProfileService::GetLandFeatureProgress(*this, featureOrder)) return *known;
    LandFeatureProgressTO& added = featureProgress.Add();
    added.featureOrderNumber = featureOrder;
    added.levelNumber = -1;
    return added;
}
bool LandProgressTO::IsLandUpgraded() const {
    return std::ranges::any_of(featureProgress,
                               [](const LandFeatureProgressTO& feature) { return feature.levelNumber >= 0; });
}
int32_t LandProgressTO::NumberOfCompletedUpgrades() const {
    int32_t upgrades = 0;
    for (const LandFeatureProgressTO& feature : featureProgress) upgrades += feature.levelNumber + 1;
    return upgrades;
}

}  // namespace tallowbay::gamemodel
