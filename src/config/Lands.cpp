#include "schema/lands.h"
#include "schema/config.h"

namespace tallowbay::gameconfig {

const LandFeatureTemplate* LandTemplate::GetLandFeatureById(std::string_view landFeatureId) const {
    for (const LandFeatureTemplate& feature : landFeatures) {
        if (feature.id == landFeatureId) return &feature;
    }
    return nullptr;
}
const LandFeatureTemplate* LandTemplate::GetLandFeatureByOrder(int32_t landFeatureOrder) const {
    for (const LandFeatureTemplate& feature : landFeatures) {
        if (feature.featureOrder == landFeatureOrder) return &feature;
    }
    return nullptr;
}

const LandFeatureLevel* LandFeatureTemplate::GetLandFeatureLevel(int32_t levelIndex) const {
    const size_t index = static_cast<size_t>(levelIndex);  // a negative index lies beyond every list
    return index < levels.size() ? &levels[index] : nullptr;
}

int32_t BuildingCostDistribution::GetCostDistributionForFeature(int32_t featureNumber) const {
    switch (featureNumber) {
        case 1:
            return phase_2;
        case 2:
            return phase_3;
        case 3:
            return phase_4;
        case 4:
            return phase_5;
        default:
            return phase_1;
    }
}

}  // namespace tallowbay::gameconfig
