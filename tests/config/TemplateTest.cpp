// What lands, products, items and card sets answer about themselves.
#include <gtest/gtest.h>

#include "engine/core/Geometry.h"
#include "schema/board.h"
#include "schema/chests.h"
#include "schema/config.h"
#include "schema/daily.h"
#include "schema/items.h"
#include "schema/lands.h"
#include "schema/player.h"
#include "schema/shop.h"
#include "tests/model/Records.h"

namespace {

TEST(Templates, LandsKnowWhatIsBuiltOnThem) {
    const auto land = FromJson<LandTemplate>(R"({"landFeatures": [
        {"id": "mill", "featureOrder": 4, "levels": [{"assetName": "a", "iconSprite": "b"}, {"assetName": "c"}]},
        {"id": "mill", "featureOrder": 2}, {"id": "inn", "featureOrder": 2}]})");
    const auto& features = land->landFeatures;
    EXPECT_EQ(land->GetLandFeatureById("mill"), &features[0]);
    EXPECT_EQ(land->GetLandFeatureById("inn"), &features[2]);
    EXPECT_EQ(land->GetLandFeatureById("Mill"), nullptr);
    EXPECT_EQ(land->GetLandFeatureByOrder(2), &features[1]);
    EXPECT_EQ(land->GetLandFeatureByOrder(0), nullptr);

    const auto& levels = features[0].levels;
    EXPECT_EQ(features[0].GetLandFeatureLevel(-1), nullptr);
    EXPECT_EQ(features[0].GetLandFeatureLevel(1), &levels[1]);
    EXPECT_EQ(features[0].GetLandFeatureLevel(2), nullptr);
    EXPECT_EQ(levels[0].GetIconSpriteName(), "b");
    EXPECT_EQ(levels[1].GetIconSpriteName(), "c");

    const auto shares =
        FromJson<BuildingCostDistribution>(R"({"phase_1": 1, "phase_2": 2, "phase_3": 3, "phase_4": 4, "phase_5": 5})");
    std::string text;
    for (const int feature : {-1, 0, 1, 2, 3, 4, 5}) {
        text += std::to_string(shares->GetCostDistributionForFeature(feature));
    }
    EXPECT_EQ(text, "1123451");
}

TEST(Templates, TheBoardsColoursMayBeOthersForSomePlayers) {
    PlayerCoreTO player;
    player.abTestGroupNo = 2;
    const char* const on =
        R"({"root": {"abTestConfig": {"testGroupNo": 2}}, "abTests": [{"abTestId": "gridColors", "enable": true}]})";
    const char* const off =
        R"({"root": {"abTestConfig": {"testGroupNo": 2}}, "abTests": [{"abTestId": "gridColors"}]})";
    const char* const otherGroup =
        R"({"root": {"abTestConfig": {"testGroupNo": 3}}, "abTests": [{"abTestId": "gridColors", "enable": true}]})";
    const char* const both = R"({"colors": ["#ff0000", "#000000"], "abTestColors": ["#0000ff"]})";
    constexpr Color red{1, 0, 0}, blue{0, 0, 1}, white;
    const struct {
        const char *config, *colours, *hex;
        Color color;
    } cases[] = {
        {on, both, "#0000ff", blue},        {off, both, "#ff0000", red},
        {otherGroup, both, "#ff0000", red}, {on, R"({"colors": ["#ff0000"]})", "#ff0000", red},
        {on, "{}", "FFFFFF", white},        {on, R"({"colors": ["no colour"]})", "no colour", white},
    };
    for (const auto& row : cases) {
        SCOPED_TRACE(std::string(row.config) + " " + row.colours);
        const auto config = FromJson<GameConfig>(row.config);
        const auto colours = FromJson<LandGridColorsSetTemplate>(row.colours);
        EXPECT_EQ(colours->GetDisplayColorHex(player, *config), row.hex);
        EXPECT_EQ(colours->GetDisplayColor(player, *config), row.color);
    }
}

TEST(Templates, WhatAProductGivesOnEachLand) {
    const auto config = FromJson<GameConfig>(R"({"productRewardMatrix": [
        {"id": "gems", "amount": 50}, {"id": "3-coins", "amount": 300}, {"id": "7-coins", "amount": 5000000000}]})");
    const char* const fixed = R"("gems"})";
    const char* const byLand = R"("coins", "rewardDynamicByLandOrder": true})";
    const struct {
        const char* product;
        int land;
        int64_t inGame, forMoney;  // only the former falls back to lower lands
    } cases[] = {{fixed, 12, 50, 50},
                 {fixed, 1, 50, 50},
                 {fixed, 0, 0, 50},
                 {byLand, 2, 0, 0},
                 {byLand, 3, 300, 300},
                 {byLand, 6, 300, 0},
                 {byLand, 7, 5'000'000'000, 5'000'000'000},
                 {byLand, 12, 5'000'000'000, 0}};
    for (const auto& row : cases) {
        SCOPED_TRACE(std::string(row.product) + " on land " + std::to_string(row.land));
        EXPECT_EQ(FromJson<InGameProduct>(std::string("{\"id\": ") + row.product)->GetRewardAmount(row.land, *config),
                  row.inGame);
        EXPECT_EQ(FromJson<IAPProduct>(std::string("{\"iapId\": ") + row.product)->GetRewardAmount(row.land, *config),
                  row.forMoney);
    }
    const auto coins = FromJson<InGameProduct>(R"({"id": "coins", "rewardDynamicByLandOrder": true})");
    EXPECT_EQ(coins->GetReward(9, *config), std::as_const(config->productRewardMatrix).Find("7-coins"));
    EXPECT_EQ(coins->GetReward(2, *config), nullptr);
}

TEST(Templates, ProductsHaveAnOrder) {
    const char* const inOrder[] = {
        R"({"id": "z", "sortOrder": -1, "currencyType": "Spins"})",
        R"({"id": "z", "currencyType": "Standard"})",
        R"({"id": "a1", "currencyType": "Energy"})",
        R"({"id": "A2", "currencyType": "Energy"})",
        R"({"id": "a2", "currencyType": "Energy"})",
        R"({"id": "b", "currencyType": "Energy"})",
        R"({"id": "a", "sortOrder": 1, "currencyType": "Standard"})",
    };
    for (size_t i = 0; i < std::size(inOrder); ++i) {
        const auto product = FromJson<InGameProduct>(inOrder[i]);
        EXPECT_EQ(product->CompareTo(nullptr), 1);
        for (size_t k = 0; k < std::size(inOrder); ++k) {
            const int expected = i < k ? -1 : i > k ? 1 : 0;
            EXPECT_EQ(product->CompareTo(FromJson<InGameProduct>(inOrder[k]).get()), expected) << i << " " << k;
        }
    }
}

TEST(Templates, OnlyAScheduledBundleCountsDown) {
    EXPECT_TRUE(FromJson<BundleProduct>(R"({"schedule": {}, "bundleTimeLimitMins": 20})")->HasTimeLimit());
    EXPECT_FALSE(FromJson<BundleProduct>(R"({"schedule": {}})")->HasTimeLimit());
    const auto bundle = FromJson<BundleProduct>(R"({"bundleTimeLimitMins": 20, "popupPrefabName": ""})");
    EXPECT_FALSE(bundle->HasTimeLimit());
    EXPECT_EQ(bundle->GetPopupPrefabName(), "BundlePopup");
    EXPECT_EQ(FromJson<BundleProduct>(R"({"popupPrefabName": "Pirate"})")->GetPopupPrefabName(), "Pirate");
}

TEST(Templates, ItemsAreMadeFromTheirId) {
    const struct {
        const char *id, *group;
        int level;  // 0: it names none
    } cases[] = {
        {"mysBox-3", "mysBox", 3}, {"a-12-7", "a", 12}, {"a- +4 ", "a", 4},        {"a-", "a", 0}, {"a", "a", 0},
        {"a-x", "a", 0},           {"a-3x", "a", 0},    {"a-99999999999", "a", 0}, {"", "", 0}};
    for (const auto& [id, group, level] : cases) {
        SCOPED_TRACE(id);
        ItemLevelTemplate item;
        item.groupIdAndLevel = id;
        item.generatorId = "well";
        EXPECT_EQ(item.GetID(), group);
        if (level) {
            EXPECT_EQ(protobuf::ToJson(*item.CreateMergeItemTO(2, 5)), R"({"groupId": ")" + std::string(group) +
                                                                           R"(", "level": )" + std::to_string(level) +
                                                                           R"(, "position": {"x": 2, "y": 5}})");
        } else {
            EXPECT_THROW(item.GetLevel(), std::logic_error);
            EXPECT_THROW(item.CreateMergeItemTO(2, 5), std::logic_error);
        }
    }
    EXPECT_TRUE(FromJson<ItemLevelTemplate>(R"({"groupIdAndLevel": "a-1", "useCooldownSeconds": 1})")
                    ->CreateMergeItemTO(0, 0)
                    ->useNeedCooldown);
    EXPECT_EQ(FromJson<ItemLevelTemplate>(R"({"groupIdAndLevel": "a-12-7"})")->GetRewardKey(), "a127");
    EXPECT_EQ(
        FromJson<ItemLevelTemplate>(R"({"groupIdAndLevel": "a-1", "rewardKeyForGainCurrency": "k"})")->GetRewardKey(),
        "k");
}

TEST(Templates, CardSetsOpenOnTheirLand) {
    const auto set = FromJson<CardSetTemplate>(R"({"unlockLevel": 4})");
    EXPECT_FALSE(set->IsUnlocked({}, 3));
    EXPECT_TRUE(set->IsUnlocked({}, 4));
}

TEST(Templates, AchievementsCountWhatWasDoneOrIsOwned) {
    auto player = FromJson<PlayerCoreTO>(R"({"stats": [{"statId": "Build", "count": 7}],
        "currencies": [{"currencyTemplateId": "Stars", "amount": 12}, {"currencyTemplateId": "Standard", "amount": 5000000000}]})");
    const struct {
        const char* set;
        int32_t amount;
    } cases[] = {
        {R"({"statType": "Build", "currencyTemplateIdInsteadOfStatType": "Stars"})", 7},
        {R"({"statType": "Merge"})", 0},
        {R"({"currencyTemplateIdInsteadOfStatType": "Stars"})", 12},
        {R"({"currencyTemplateIdInsteadOfStatType": "Standard"})", 2'147'483'647},  // never negative
        {R"({"currencyTemplateIdInsteadOfStatType": "Frogs"})", 0},
        {R"({})", 0},
    };
    for (const auto& [set, amount] : cases) {
        SCOPED_TRACE(set);
        EXPECT_EQ(FromJson<AchievementSetTemplate>(set)->GetAmountCollectedForAchievement(*player), amount);
    }
    EXPECT_EQ(TextOf(player->currencies), "Stars 12, Standard 5000000000, Frogs 0");
}

}  // namespace
