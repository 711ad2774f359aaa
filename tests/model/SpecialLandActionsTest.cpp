// Building on the land of an event: what is paid, what it brings and what is refused.
#include "events/specialland/SpecialLandActions.h"
#include "model/MetaGameService.h"
#include "schema/progress.h"
#include "tests/model/ActionsTest.h"

namespace {

const char* const kConfig = R"({
    "rewardMatrix": [{"rewardIdAndLandOrder": "coins-1", "currencyTemplateId": "Standard", "amount": 100},
                     {"rewardIdAndLandOrder": "coins-7", "currencyTemplateId": "Standard", "amount": 900},
                     {"rewardIdAndLandOrder": "gems", "currencyTemplateId": "Premium", "amount": 5}],
    "specialLands": [{"order": 1, "id": "Isle", "specialLandMetaGameId": "night", "landFeatures": [
        {"id": "inn", "featureOrder": 0, "levels": [{}]}, {"id": "gate", "featureOrder": 4, "levels": [{}, {}]}]}],
    "metaGames": [{"@SpecialLandMetaGameTemplate": {"id": "night", "schedule": {"startTime": "01/01/2000 00:00:00", "endTime": "01/01/2100 00:00:00"}, "associatedCurrency": "Moth", "associatedSpecialLandOrder": 1,
        "buildRewards": [
            {"level": 0, "cost": [{"currencyTemplateId": "Moth", "amount": 10}], "rewardkeys": ["coins"]},
            {"level": 4, "cost": [{"currencyTemplateId": "Moth", "amount": 20}, {"currencyTemplateId": "Ember", "amount": 3}], "rewardkeys": ["gems"]}],
        "landCompleteRewardKeys": ["gems", "coins"]}}]})";

struct SpecialLandActionsTest : ActionsTest {
    SpecialLandActionsTest()
        : ActionsTest(
              kConfig,
              R"({"coreInfo": {"timeStartMetaGames": 1, "landProgress": {"landNumber": 7}}, "gameData": {}, "stats": {}})") {
    }
    BoughtFeature Build(int32_t order) {
        const auto* event = MetaGameService::GetSpecialLandMetaGameTemplateWithId(context.Config(), "night");
        return BuildSpecialLandFeature(context, *event, order);
    }
    void Give(const char* amounts) {
        context.playerCurrencyService->TopUpCurrency(*context.player->coreInfo, Amounts(amounts));
    }
};

}  // namespace

TEST_F(SpecialLandActionsTest, EachBuildingPaysAndTheLastOneForTheWholeLand) {
    Give("Moth 31, Ember 3");
    const BoughtFeature gate = Build(4);
    EXPECT_EQ(gate.status, BoughtFeature::NoError);
    EXPECT_EQ(TextOf(gate.rewards), "Premium 5");
    EXPECT_EQ(Balances(), "Moth 11, Ember 0, Premium 5");
    const BoughtFeature inn = Build(0);
    EXPECT_EQ(TextOf(inn.rewards), "Standard 1800, Premium 5") << "each currency once";
    EXPECT_EQ(Balances(), "Moth 1, Ember 0, Premium 10, Standard 1800");
    const MetaGameProgress& progress = *context.player->coreInfo->metaGameProgress.Find("night");
    EXPECT_EQ(progress.roundsProgress, (std::vector<int32_t>{4, 0}));
    EXPECT_EQ(progress.lastClaimedLevel, 2);
    EXPECT_EQ(
        Heard().back(),
        R"(77 BuildSpecialLandMetaFeature {"metaGameId": "night", "currenciesBefore": [{"currencyTemplateId": "Moth", "amount": 11}, {"currencyTemplateId": "Ember"}, {"currencyTemplateId": "Premium", "amount": 5}], )"
        R"("currenciesAfter": [{"currencyTemplateId": "Moth", "amount": 1}, {"currencyTemplateId": "Ember"}, {"currencyTemplateId": "Premium", "amount": 10}, {"currencyTemplateId": "Standard", "amount": 1800}]})");
}

TEST_F(SpecialLandActionsTest, WhatIsRefusedChangesNothing) {
    Give("Moth 99, Ember 2");
    ExpectNoChange("a price of which a part is missing",
                   [&] { EXPECT_EQ(Build(4).status, BoughtFeature::NotEnoughCurrency); });
    ExpectNoChange("an unknown building", [&] { EXPECT_EQ(Build(2).status, BoughtFeature::LandFeatureNotFound); });
    Give("Ember 10");
    EXPECT_EQ(Build(4).status, BoughtFeature::NoError);
    ExpectNoChange("one that stands, though it has another level",
                   [&] { EXPECT_EQ(Build(4).status, BoughtFeature::AlreadyBuilt); });
    context.serverTime->AddDebugMinutes(100 * 365 * 24 * 60);
    ExpectNoChange("who still looks at the land when its event is over",
                   [&] { EXPECT_EQ(Build(0).status, BoughtFeature::EventIsOver); });
}
