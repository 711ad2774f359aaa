#include <cstdlib>
#include <fstream>
#include <set>

#include "Economy.h"
#include "schema/combat.h"
#include "schema/control.h"
#include "schema/lands.h"
#include "schema/wheel.h"

namespace {

constexpr int kWidth = 1440, kHeight = 1920, kLevels = 5, kBuildings = 5;
constexpr std::pair kSeen = {180, 1260};  // of the width, on a phone

// How large a building is drawn: all levels alike, so that they stand on one spot.
std::pair<int, int> DrawnSize(const fs::path& drawing) {
    std::string head(500, '\0');
    std::ifstream(drawing).read(head.data(), static_cast<std::streamsize>(head.size()));
    const auto read = [&](const std::string& side) {
        const size_t at = head.find(" " + side + "=\"");
        const int length = at == head.npos ? 0 : std::atoi(head.c_str() + at + side.size() + 3);
        if (length <= 0) throw std::runtime_error(drawing.string() + " is missing or does not say its " + side);
        return length;
    };
    return {read("width"), read("height")};
}

// What turns or smokes on a building from some levels on: templates in ui/Lands/LandItems, over all of its drawing.
void AddItem(LandTemplate& land, const LandFeatureTemplate& feature, const Json& looks) {
    LandItemTemplate& item = land.landItems.Add();
    item.parentFeature = item.requiredFeature = feature.id;
    item.anchorPoint = feature.anchorPoint;
    item.xPosition = feature.xPosition;
    item.yPosition = feature.yPosition;
    ForEach(looks, [&](const std::string& fromLevel, const Json& look) {
        LandItemLevel& level = item.levels.Add();
        level.requiredFeatureMinLevel = WholeIn(fromLevel) - 1;
        if (level.requiredFeatureMinLevel < 0 || level.requiredFeatureMinLevel >= kLevels)
            throw std::runtime_error("a building has the levels 1 to " + std::to_string(kLevels));
        level.assetName = look.get<std::string>();
        level.assetMode = GraphicAssetMode::Prefab;
        level.spriteWidth = feature.levels[0].spriteWidth;
        level.spriteHeight = feature.levels[0].spriteHeight;
        level.hideWhenDestroyed = true;
    });
}

// The land's sign where nothing stands yet.
void AddSign(LandTemplate& land, const LandFeatureTemplate& feature, const fs::path& drawing) {
    const auto [width, height] = DrawnSize(drawing);
    LandItemTemplate& item = land.landItems.Add();
    item.parentFeature = item.requiredFeature = feature.id;
    item.anchorPoint = feature.anchorPoint;
    item.xPosition = feature.xPosition + (feature.levels[0].spriteWidth - width) / 2;
    item.yPosition = feature.yPosition;
    LandItemLevel& sign = item.levels.Add();
    sign.requiredFeatureMinLevel = -1;
    sign.assetName = drawing.stem().string();
    sign.spriteWidth = width;
    sign.spriteHeight = height;
    item.levels.Add();  // from the first level on nothing
}

void AddBuildings(const Economy& economy, LandTemplate& land, const Json& buildings, int firstLevel = 1) {
    const fs::path art = economy.content / "art" / land.spritesheet.str();
    if (buildings.size() != kBuildings)
        throw std::runtime_error("has " + std::to_string(buildings.size()) +
                                 " buildings: " + std::to_string(kBuildings) + " share a land's price");
    std::set<std::pair<int, int>> taken;
    ForEach(buildings, [&](const std::string& name, const Json& place) {
        const auto [width, height] = DrawnSize(art / (name + ".svg"));
        const int middle = place.at(0), foot = place.at(1);
        if (middle < kSeen.first || middle > kSeen.second || foot < 0 || foot + height > kHeight)
            throw std::runtime_error("stands outside the picture: it is " + std::to_string(height) +
                                     " high, its middle " + "may be from " + std::to_string(kSeen.first) + " to " +
                                     std::to_string(kSeen.second) + " and its foot up to " +
                                     std::to_string(kHeight - height));
        if (!taken.emplace(middle, foot).second) throw std::runtime_error("stands on the place of another");
        const int x = middle, y = kHeight - foot;
        LandFeatureTemplate& feature = land.landFeatures.Add();
        feature.id = name;
        feature.featureOrder = static_cast<int>(land.landFeatures.size()) - 1;
        feature.anchorPoint = AnchorPoint::BottomLeft;
        feature.xPosition = x - width / 2;
        feature.yPosition = y;
        for (int i = firstLevel; i <= kLevels; ++i) {
            LandFeatureLevel& level = feature.levels.Add();
            level.assetName = name + "_" + std::to_string(i);
            level.spriteWidth = width;
            level.spriteHeight = height;
        }
        if (place.size() > 2) AddItem(land, feature, place.at(2));
        RaidPoint& point = land.raidPoints.Add();  // raiders dig where it stood
        point.x = x;
        point.y = y - 60;
    });
}

}  // namespace

void AddLands(Economy& economy, const Json& lands) {
    std::map<std::string, Json> scenes;
    ForEach(lands, [&](const std::string& id, Json row) {
        const int number = ++economy.lands;
        if (id != std::to_string(number))
            throw std::runtime_error("should be land " + std::to_string(number) +
                                     ": players stand on lands by their number, so put another in its place");
        const std::string scene = row.at("scene");
        if (row.contains("buildings")) scenes[scene] = row["buildings"];
        row.erase("scene");
        row.erase("buildings");
        LandTemplate& land = AddRow(economy.config.lands, &LandTemplate::order, number);
        land.id = id;
        land.prefab = land.spritesheet = "Land" + scene;
        land.width = kWidth;
        land.height = kHeight;
        if (row.contains("mapImageName")) land.mapImageSpriteSheet = "Exploration";
        Fill(land, row);
        AddBuildings(economy, land, scenes[scene]);
        for (const LandFeatureTemplate& feature : land.landFeatures) {
            AddSign(land, feature, economy.content / "art" / land.spritesheet.str() / "plot.svg");
        }
    });

    for (MapTemplate& map : economy.config.maps) {
        if (!map.lastLandOrder) map.lastLandOrder = economy.lands;
    }
    AssetBundleConfig& bundles = *economy.config.root->assetBundleConfig;  // all lands come with the game
    bundles.defaultPackageIncludeLevels = economy.lands;
    bundles.levelThatDownloadBundles = economy.lands + 1;
}

void AddSpecialLands(Economy& economy, const Json& lands) {
    ForEach(lands, [&](const std::string& id, Json row) {
        const int number = static_cast<int>(economy.config.specialLands.size()) + 1;
        LandTemplate& land = AddRow(economy.config.specialLands, &LandTemplate::order, number);
        land.id = id;
        land.prefab = "Special" + id;
        land.spritesheet = "Land" + row.at("scene").get<std::string>();
        land.width = kWidth;
        land.height = kHeight;
        AddBuildings(economy, land, row.at("buildings"), kLevels);
        row.erase("scene");
        row.erase("buildings");
        Fill(land, row);
    });
}

void AddLandRewards(Economy& economy, const Json& form) {
    const Json& fights = form.at("fights");
    NeedOnly(fights, {"attack", "raid", "most"});
    NeedOnly(form.at("wheel"), {"free", "gold"});
    const auto coins = [&](const Json& energy, int land) { return economy.Coins(energy.get<double>(), land); };
    for (LandTemplate& land : economy.config.lands) {
        const int number = land.order;
        Json shared = form.at("all");
        for (const auto& [step, changes] : form.at("every").items()) {
            if (number % AboveZero(WholeIn(step)) == 0) shared.update(changes);
        }
        if (number + 1 < economy.config.root->newPlayerConfig->levelThatChestsAndCardsUnlock)
            shared.erase("weightsForChestAwardedOnReachingLand");
        if (!land.completeLandItems.empty()) shared.erase("completeLandItems");  // it has its own
        Fill(land, shared);
        // The first building is drawn before the others, and balloons are small: they fly behind all of them.
        for (CompleteLandItem& item : land.completeLandItems) {
            if (!land.landFeatures.empty()) item.appearBehindLandFeature = land.landFeatures[0].id;
        }
        land.totalBuildingCost = economy.LandPrice(number);
        land.wheelRewardSetId = std::to_string(number);
        land.questSetId = "land" + std::to_string(number);

        WheelRewardInfo& wheel =
            AddRow(economy.config.wheelRewardMatrix, &WheelRewardInfo::rewardSetId, land.wheelRewardSetId);
        for (const char* kind : {"free", "gold"}) {
            for (const Json& energy : form.at("wheel").at(kind)) {
                WheelReward& reward = wheel.wheelRewards.Add();
                reward.currencyAmount = coins(energy, number);
                reward.weight = 100;
                reward.isIapReward = kind == std::string_view("gold");
            }
        }

        StealAttackRewardInfo& fight =
            AddRow(economy.config.stealAttackRewardMatrix, &StealAttackRewardInfo::landOrder, number);
        fight.attackBotLowerBound = coins(fights.at("attack").at(0), number);
        fight.attackBotUpperBound = fight.attackPlayerCap = coins(fights.at("attack").at(1), number);
        fight.stealBotLowerBound = coins(fights.at("raid").at(0), number);
        fight.stealBotUpperBound = coins(fights.at("raid").at(1), number);
        fight.stealPlayerCap = coins(fights.at("most"), number);
    }
}
