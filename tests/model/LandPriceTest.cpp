#include "model/LandHelper.h"
#include "schema/currency_types.h"
#include "schema/land_progress.h"
#include "schema/lands.h"
#include "schema/progress.h"
#include "tests/model/ActionsTest.h"

namespace {

const char* const kConfig = R"({
    "root": {"buildingCostPhaseDistribution": [10, 20, 30], "discountRateForFixCost": 50,
             "fixPercentageCostAfterWatchingAd": 50, "fixDiscountAdRewardId": "hammer",
             "petsConfig": {"maxMana": 100}},
    "currencyAdRewards": [{"id": "hammer", "minSecondsBetweenClaims": 3000000}],
    "buildingCostDistributions": [{"id": "even", "phase_1": 20, "phase_2": 15, "phase_3": 25}],
    "lands": [{"order": 1, "totalBuildingCost": 1009999, "buildingCostDistributionId": "even", "spritesheet": "Harbour",
               "landFeatures": [{"id": "mill", "featureOrder": 7, "levels": [{}, {}]},
                                {"id": "inn", "featureOrder": 8, "levels": [{}, {}]},
                                {"id": "pier", "featureOrder": 9, "levels": [{}, {}]}]},
              {"order": 2, "spritesheet": "Moor", "additionalSpritesheets": ["Harbour", "Birds"]}],
    "pets": [{"@FixPetTemplate": {"petId": "dog", "manaCostPerUsage": 5, "percentageDecreaseOfFixCosts": 10}},
             {"@FixPetTemplate": {"petId": "owl", "manaCostPerUsage": 5, "percentageDecreaseOfFixCosts": 5}},
             {"@RaidPetTemplate": {"petId": "bat", "percentageIncreaseToRaidRewards": 50}}],
    "petLevelMatrix": [{"petIdAndLevel": "dog-1", "percentageOfBaseValueSkill": 100},
                       {"petIdAndLevel": "owl-1", "percentageOfBaseValueSkill": 200},
                       {"petIdAndLevel": "bat-1", "percentageOfBaseValueSkill": 100}]})";

struct LandPriceTest : ActionsTest {
    LandPriceTest()
        : ActionsTest(kConfig, R"({"coreInfo": {"landProgress": {"landNumber": 1}}, "gameData": {}, "stats": {}})") {}
    void ActivatePet(const char* id, int mana) {
        auto pet = FromJson<PetTO>(R"({"level": 1})");
        pet->petId = id;
        pet->mana = mana;
        pet->lastManaSync = Now();
        player.coreInfo->activePets.Put(id, pet);
    }
    int64_t FixCost(int64_t purchaseCost, FixDiscounts discounts) {
        return LandHelper::GetLandFeatureFixCost(config, player, context.serverTime->NowMs(), purchaseCost, discounts);
    }
    const GameConfig& config = context.Config();
    PlayerTO& player = *context.player;
};

}  // namespace

TEST_F(LandPriceTest, BuildingHasRoundPrices) {
    const struct {
        int64_t landCost;
        int level;
        const char* feature;
        int64_t price;
    } cases[] = {{1'000'000, 1, "pier", 50'000},
                 {1'000'000, 7, "pier", 25'000},
                 {1'000'000, -1, "pier", 25'000},
                 {1'009'999, 1, "pier", 50'000},  // whole shares of ten thousand
                 {1'000'000, 0, "nothing", 20'000},
                 {9'999, 0, "mill", 0},
                 {6'170'000, 0, "mill", 120'000},  // 123400
                 {70'000, 0, "inn", 1'000},        // 1050
                 {4'000'000'000'000'000, 2, "pier", 300'000'000'000'000}};
    for (const auto& row : cases) {
        SCOPED_TRACE(std::to_string(row.landCost) + " " + row.feature + " " + std::to_string(row.level));
        const auto land = config.GetLandById(1)->Clone();
        const_cast<LandTemplate&>(*land).totalBuildingCost = row.landCost;
        EXPECT_EQ(LandHelper::GetLandFeaturePurchaseCost(config, *land, row.level, row.feature), row.price);
    }
}

TEST_F(LandPriceTest, RepairsAreCheaperWithPetsAndAdverts) {
    EXPECT_EQ(FixCost(12345, {}), 6150);
    ActivatePet("dog", 5);
    ActivatePet("bat", 5);
    EXPECT_EQ(FixCost(12345, {}), 6150);
    EXPECT_EQ(FixCost(12345, {.pets = true, .advert = true}), 5535);
    context.playerCurrencyService->TopUpCurrency(*player.coreInfo, CurrencyType::FixDiscount, 1);
    EXPECT_EQ(FixCost(12345, {.pets = true, .advert = true}), 2767);
    EXPECT_EQ(FixCost(12345, {.pets = true}), 5535);
    ActivatePet("owl", 5);
    EXPECT_EQ(FixCost(2000, {.pets = true}), 810);
    ActivatePet("dog", 4);
    EXPECT_EQ(FixCost(2000, {.pets = true}), 900) << "it is too tired";
}

TEST_F(LandPriceTest, TheAdvertForRepairsIsOfferedNowAndThen) {
    const auto isOffered = [&] {
        return LandHelper::IsFixDiscountAdAvailable(player, config, context.serverTime->NowMs());
    };
    EXPECT_TRUE(isOffered());
    player.gameData->adRewardsInfo.Find("hammer")->lastClaimed = Now() - 2'999'000'000;  // more than 32 bits hold
    EXPECT_FALSE(isOffered());
    player.gameData->adRewardsInfo.Find("hammer")->lastClaimed = Now() - 3'001'000'000;
    EXPECT_TRUE(isOffered());
    player.stats->totalUSDSpent = 1;
    EXPECT_FALSE(isOffered());
    player.stats->totalUSDSpent = 0;
    context.playerCurrencyService->TopUpCurrency(*player.coreInfo, CurrencyType::FixDiscount, 1);
    EXPECT_FALSE(isOffered()) << "there is a discount already";
}

TEST_F(LandPriceTest, TheCheapestStepIsFound) {
    LandProgressTO progress;
    progress.landNumber = 1;
    const auto cheapest = [&] { return LandHelper::GetCheapestAvailableUpgradeID(progress, config); };
    const auto build = [&](int feature, int level) {
        LandFeatureProgressTO& built = progress.featureProgress.Add();
        built.featureOrderNumber = feature;
        built.levelNumber = level;
    };
    EXPECT_EQ(cheapest(), "inn");  // 15
    build(8, 0);
    EXPECT_EQ(cheapest(), "mill");  // 20; the inn's next level is 30
    build(7, 1);
    EXPECT_EQ(cheapest(), "pier");
    build(9, 1);
    EXPECT_EQ(cheapest(), "inn");
    EXPECT_FALSE(LandHelper::IsLandFeatureFullyUpgraded(progress.featureProgress[0], *config.GetLandById(1)));
    progress.featureProgress[0].levelNumber = 1;
    EXPECT_EQ(cheapest(), "");
    EXPECT_TRUE(LandHelper::IsLandFeatureFullyUpgraded(progress.featureProgress[0], *config.GetLandById(1)));
}

TEST_F(LandPriceTest, PicturesOfLands) {
    EXPECT_EQ(LandHelper::GetFirstLandWithSpritesheet("Harbour", config)->order, 1);
    EXPECT_EQ(LandHelper::GetFirstLandWithSpritesheet("Birds", config)->order, 2);
    EXPECT_EQ(LandHelper::GetFirstLandWithSpritesheet("Fish", config), nullptr);
    EXPECT_FLOAT_EQ(LandHelper::GetScaleAtLandYPosition(0.45f), 0.7f);
    EXPECT_FLOAT_EQ(LandHelper::GetScaleAtLandYPosition(2), 0.4f);
    EXPECT_FLOAT_EQ(LandHelper::GetZDepthAtScreenPosition(960, 1920), 90);
}
