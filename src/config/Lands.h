// Lands, what is built on them, and the colours of the merge board.
#pragma once

#include <string>
#include <string_view>

#include "codec/Containers.h"
#include "codec/Descriptor.h"
#include "schema/forward/config.h"
#include "schema/forward/lands.h"
#include "schema/forward/player.h"

struct Color;

namespace tallowbay::gameconfig {

class LandTemplate : public protobuf::Message {
public:
    // Null for what the land does not have. Of two with the same id or number, the first.
    const LandFeatureTemplate* GetLandFeatureById(std::string_view landFeatureId) const;
    const LandFeatureTemplate* GetLandFeatureByOrder(int32_t landFeatureOrder) const;

#include "schema/LandTemplate.fields.inc"
};

class LandFeatureTemplate : public protobuf::Message {
public:
    const LandFeatureLevel* GetLandFeatureLevel(int32_t levelIndex) const;  // null for -1, which is not built yet

#include "schema/LandFeatureTemplate.fields.inc"
};

class LandFeatureLevel : public protobuf::Message {
public:
    const protobuf::Str& GetIconSpriteName() const { return iconSprite.empty() ? assetName : iconSprite; }

#include "schema/LandFeatureLevel.fields.inc"
};

class BuildingCostDistribution : public protobuf::Message {
public:
    // By the feature's place in the land's list. What has no share of its own costs as much as the first.
    int32_t GetCostDistributionForFeature(int32_t featureNumber) const;

#include "schema/BuildingCostDistribution.fields.inc"
};

class LandGridColorsSetTemplate : public protobuf::Message {
public:
    // Other colours are tried out on some players.
    const protobuf::List<protobuf::Str>& GetColors(const PlayerCoreTO& playerCore, const GameConfig& config) const;
    // The colour that stands for the whole set, white when it has none.
    std::string GetDisplayColorHex(const PlayerCoreTO& playerCore, const GameConfig& config) const;
    Color GetDisplayColor(const PlayerCoreTO& playerCore, const GameConfig& config) const;

#include "schema/LandGridColorsSetTemplate.fields.inc"
};

}  // namespace tallowbay::gameconfig
