#include "schema/lands.h"
#include "../Checks.h"
#include "schema/combat.h"
#include "schema/config_types.h"
#include "schema/wheel.h"

CONFIG_CHECK(Lands) {
    const auto& sharing = config.buildingCostDistributions;
    for (const LandTemplate& land : config.lands) {
        At("lands", land.order);
        Need(land.order == 1 || config.lands.Contains(land.order - 1), "follows a gap: lands go from 1 without one");
        Need(land.totalBuildingCost >= 10000 && land.totalBuildingCost % 10000 == 0,
             "needs a totalBuildingCost that is a multiple of 10000: with another, buildings are free");
        Need(!land.buildingCostDistributionId.empty() || sharing.empty(), "needs a buildingCostDistributionId");
        Need(land.order < root.newPlayerConfig->levelThatWheelUnlocks || !land.wheelRewardSetId.empty(),
             "needs a wheelRewardSetId: the wheel turns there");
        Need(!land.rewardsForReachingLand.empty(), "needs rewardsForReachingLand");
        Need(land.prefab.empty() || folder.HasTemplate("Lands/" + land.prefab.str()),
             "has a prefab that nobody drew: write ui/Lands/" + land.prefab.str() + ".ui");
        if (!land.mapImageName.empty()) NeedSprite(land.mapImageSpriteSheet, land.mapImageName);
    }
}

CONFIG_CHECK(Buildings) {
    for (const LandTemplate& land : config.lands) {
        std::set<int> orders;
        std::set<std::string> ids;
        const auto needPicture = [&](GraphicAssetMode mode, std::string_view asset) {
            if (mode == GraphicAssetMode::Sprite) NeedSprite(land.spritesheet, asset);
        };
        const auto needTemplate = [&](GraphicAssetMode mode, const char* place, const protobuf::Str& asset) {
            const std::string path = place + asset.str();
            Need(mode == GraphicAssetMode::Sprite || folder.HasTemplate(path), "needs ui/" + path + ".ui");
        };
        for (const LandFeatureTemplate& feature : land.landFeatures) {
            At("lands", std::to_string(land.order) + ", " + feature.id.str());
            Need(ids.insert(feature.id.str()).second, "stands there twice");
            Need(orders.insert(feature.featureOrder).second, "has the featureOrder of another");
            Need(feature.featureOrder >= 0 && feature.featureOrder < 5,
                 "needs a featureOrder from 0 to 4: only these have a price");
            Need(feature.levels.size() == root.buildingCostPhaseDistribution.size(),
                 "has " + std::to_string(feature.levels.size()) +
                     " levels, but buildingCostPhaseDistribution has prices for " +
                     std::to_string(root.buildingCostPhaseDistribution.size()));
            for (const LandFeatureLevel& level : feature.levels) {
                needPicture(level.assetMode, level.assetName);
                if (level.destroyedLandFeature) {
                    needPicture(level.destroyedLandFeature->assetMode, level.destroyedLandFeature->assetName);
                }
            }
            if (const auto& ruin = feature.featureDefaultDestroyedLandFeature)
                needPicture(ruin->assetMode, ruin->assetName);
        }
        At("lands", land.order);
        Need(land.landFeatures.empty() || land.raidPoints.size() >= 3, "needs three raidPoints or more");
        for (const LandItemTemplate& item : land.landItems) {
            Need(ids.contains(item.requiredFeature.str()),
                 "has an item of the unknown feature " + item.requiredFeature.str());
            for (const LandItemLevel& level : item.levels) {
                if (level.assetName.empty()) continue;  // from there on nothing is shown
                needPicture(level.assetMode, level.assetName);
                needTemplate(level.assetMode, "Lands/LandItems/", level.assetName);
            }
        }
        for (const CompleteLandItem& item : land.completeLandItems) {
            needTemplate(GraphicAssetMode::Prefab, "Lands/CompleteLandObjects/", item.prefab);
        }
    }
}

CONFIG_CHECK(SharesOfCost) {
    for (const BuildingCostDistribution& shares : config.buildingCostDistributions) {
        At("buildingCostDistributions", shares.id);
        Need(shares.phase_1 + shares.phase_2 + shares.phase_3 + shares.phase_4 + shares.phase_5 == 100,
             "must share out 100 percent");
    }
    int levels = 0;
    for (const int share : root.buildingCostPhaseDistribution) levels += share;
    AtRoot("buildingCostPhaseDistribution");
    Need(levels == 100 || root.buildingCostPhaseDistribution.empty(), "must share out 100 percent");
}

CONFIG_CHECK(PerLand) {
    for (const LandTemplate& land : config.lands) {
        At("stealAttackRewardMatrix", land.order);
        const StealAttackRewardInfo* fights = config.stealAttackRewardMatrix.Find(land.order);
        Need(fights && fights->stealPlayerCap >= 100 && fights->attackPlayerCap >= 100,
             "needs a row with a stealPlayerCap and an attackPlayerCap of 100 or more");
        Need(!fights || (fights->attackBotLowerBound <= fights->attackBotUpperBound &&
                         fights->stealBotLowerBound <= fights->stealBotUpperBound &&
                         fights->stealBotUpperBound <= fights->stealPlayerCap),
             "pays from more to less: exchange the two, and let raids pay no more than the most");
    }
    for (const WheelRewardInfo& wheel : config.wheelRewardMatrix) {
        int free = 0, gold = 0;
        for (const WheelReward& reward : wheel.wheelRewards) ++(reward.isIapReward ? gold : free);
        At("wheelRewardMatrix", wheel.rewardSetId);
        Need(free == 8 && gold == 8, "needs eight segments for the free and eight for the gold wheel (isIapReward)");
    }
}

CONFIG_CHECK(Maps) {
    int next = 1;
    for (const MapTemplate* map : config.GetSortedMapTemplates()) {
        At("maps", map->id);
        Need(map->startLandOrder == next && map->lastLandOrder >= next, "must begin with land " + std::to_string(next));
        Need(map->startLandOrder == 1 ? folder.HasSheet(map->spriteName) : !map->prefab.empty(),
             "needs a sheet as spriteName if it is the world map, else a prefab");
        const std::string drawn =
            map->startLandOrder == 1 ? "UI/MapDialog/WorldMapDialog_1" : "UI/ExplorationMap/" + map->prefab.str();
        for (int land = map->startLandOrder; land <= map->lastLandOrder; ++land) {
            const std::string marker = "land=" + std::to_string(land);
            Need(folder.TemplateHas(drawn, marker), "has no marker with " + marker + ": add it to ui/" + drawn + ".ui");
        }
        for (int land = next; map->startLandOrder == 1 && land <= map->lastLandOrder; ++land) {
            NeedSprite(map->spriteName, "land_" + std::to_string(land));  // on its marker
        }
        next = map->lastLandOrder + 1;
    }
    At("maps", "all");
    Need(next > static_cast<int>(config.lands.size()), "end before the last land");
}

CONFIG_CHECK(BoardColours) {
    bool fromTheStart = false;
    for (const LandGridColorsSetTemplate& set : config.landGridColorsSetTemplates) {
        At("landGridColorsSetTemplates", set.id);
        fromTheStart |= set.unlockLevel <= 1;
        Need(set.colors.size() >= 4, "needs four colours or more");
        for (const auto& colour : set.colors) {
            const std::string text = colour.str();
            Need(text.size() == 7 && text[0] == '#' && text.find_first_not_of("0123456789abcdefABCDEF", 1) == text.npos,
                 "has the colour " + text + ": write #RRGGBB");
            Need(text != "#FFFFFF" && text != "#ffffff", "has white, which stands for no colour");
        }
    }
    At("landGridColorsSetTemplates", "all");
    Need(fromTheStart, "need one with unlockLevel 1, for the first land");
}
