// Building and repairing: what the record and the server get, and what is refused.
#include "app/EnvBuildConfig.h"
#include "game/board/items/MergeItemService.h"
#include "game/lands/BuildingActions.h"
#include "model/LandHelper.h"
#include "schema/board_audits.h"
#include "schema/config.h"
#include "schema/currency_types.h"
#include "schema/events.h"
#include "schema/items.h"
#include "schema/land_progress.h"
#include "schema/lands.h"
#include "schema/model_types.h"
#include "schema/pets.h"
#include "schema/progress.h"
#include "services/StandIns.h"
#include "tests/model/Session.h"

namespace {

class BuildingTest : public SessionTest {
protected:
    void SetCoins(int64_t coins) { Currency(CurrencyType::Standard) = coins; }
    int64_t& Currency(CurrencyType type) {
        return context.playerCurrencyService->GetCurrency(*context.player->coreInfo, type)->amount;
    }
    int64_t PriceOf(int level) {
        return LandHelper::GetLandFeaturePurchaseCost(context.Config(), land, level, feature.id);
    }
    LandFeatureProgressTO& Progress() {
        return context.player->coreInfo->landProgress->GetOrCreateLandFeatureProgress(feature.featureOrder);
    }
    UpgradeLandResultStatus Upgrade(int landNumber = 5) {
        return BuildingActions::UpgradeLand(context, landNumber, feature.featureOrder).status;
    }
    FixLandFeatureResult Fix(bool useDiscount) {
        return BuildingActions::FixLandFeature(context, 5, feature.featureOrder, useDiscount);
    }

    const LandTemplate& land = *context.Config().GetLandById(5);
    const LandFeatureTemplate& feature = land.landFeatures[2];
    const int lastLevel = static_cast<int>(feature.levels.size()) - 1;
};

TEST_F(BuildingTest, AStepCostsItsPriceBringsAStarAndUncoversItems) {
    Currency(CurrencyType::Stars) = 19;
    for (const char* item : {R"({"groupId": "a", "mergeItemStatus": "CoveredByLevel", "requiredLandLevel": 20})",
                             R"({"groupId": "b", "mergeItemStatus": "CoveredByLevel", "requiredLandLevel": 21})",
                             R"({"groupId": "c", "mergeItemStatus": "CoveredBlankByLevel", "requiredLandLevel": 20})",
                             R"({"groupId": "d", "mergeItemStatus": "CoveredOpenByLevel", "requiredLandLevel": 3})",
                             R"({"groupId": "e", "mergeItemStatus": "CoveredBySand", "requiredLandLevel": 3})",
                             R"({"groupId": "f", "mergeItemStatus": "CoveredByLevel", "generatorInfo": {}})"}) {
        Shared<MergeItemTO> covered = FromJson<MergeItemTO>(item);
        covered->position.Ensure().Set(covered->groupId.view()[0] - 'a', 0);
        context.player->gameData->mergeItems.Add(covered);
    }
    std::string redrawn;
    context.mergeItemService->onItemsUncovered.Add({&context, [&](const MergeItemService::UncoveredItems& items) {
                                                        for (const auto& item : items.after)
                                                            redrawn += item.groupId.str();
                                                    }});
    SetCoins(PriceOf(0) + 7);
    EXPECT_EQ(Upgrade(), UpgradeLandResultStatus::NoError);
    EXPECT_EQ(Currency(CurrencyType::Standard), 7);
    EXPECT_EQ(Currency(CurrencyType::Stars), 20);
    EXPECT_EQ(Progress().levelNumber, 0);
    EXPECT_EQ(redrawn, "adf");
    std::string board;
    for (const MergeItemTO& item : context.player->gameData->mergeItems) {
        board += item.groupId.str() + " " + protobuf::NameOf(item.mergeItemStatus) + ", ";
    }
    EXPECT_EQ(board, "a Locked, b CoveredByLevel, d Open, e CoveredBySand, f Open, ");

    ASSERT_EQ(server->audits.size(), 1u);
    ASSERT_TRUE(server->audits[0].starts_with("2 UpgradeLandFeature ")) << server->audits[0];
    const auto heard = FromJson<UpgradeLandFeatureAudit>(server->audits[0].substr(server->audits[0].find('{')));
    EXPECT_EQ(heard->landNumber, 5);
    EXPECT_EQ(heard->landFeatureNumber, feature.featureOrder);
    EXPECT_EQ(heard->levelBefore, -1);
    EXPECT_EQ(heard->levelAfter, 0);
    EXPECT_EQ(TextOf(heard->currenciesBefore), "Spins 2, Stars 19, Standard " + std::to_string(PriceOf(0) + 7));
    EXPECT_EQ(TextOf(heard->currenciesAfter), "Spins 2, Stars 20, Standard 7");
    EXPECT_EQ(heard->affectedMergeItemsBefore.size(), 4u);
    EXPECT_EQ(heard->affectedMergeItemsAfter.size(), 3u);
}

TEST_F(BuildingTest, WhatIsRefusedChangesNothing) {
    using Status = UpgradeLandResultStatus;
    SetCoins(PriceOf(0) - 1);
    ExpectNoChange("too dear", [&] { EXPECT_EQ(Upgrade(), Status::NotEnoughCurrency); });
    ExpectNoChange("never built",
                   [&] { EXPECT_EQ(Fix(false).status, FixLandFeatureResultStatus::LandFeatureNotFound); });
    ExpectNoChange("asked", [&] { BuildingActions::NumLandUpgradesPlayerCanAfford(context); });
    SetCoins(int64_t{1} << 40);
    ExpectNoChange("another land", [&] { EXPECT_EQ(Upgrade(4), Status::LandFeatureNotFound); });
    ExpectNoChange("no such building", [&] {
        EXPECT_EQ(BuildingActions::UpgradeLand(context, 5, 99).status, Status::LandFeatureNotFound);
    });
    Progress().levelNumber = lastLevel;
    ExpectNoChange("finished", [&] { EXPECT_EQ(Upgrade(), Status::AlreadyFullyUpgraded); });
    ExpectNoChange("whole", [&] { EXPECT_EQ(Fix(false).status, FixLandFeatureResultStatus::NotDestroyed); });
    Progress().destroyed = true;
    ExpectNoChange("destroyed", [&] { EXPECT_EQ(Upgrade(), Status::LandFeatureDestroyed); });
    SetCoins(0);
    ExpectNoChange("repair too dear",
                   [&] { EXPECT_EQ(Fix(false).status, FixLandFeatureResultStatus::NotEnoughCurrency); });
}

TEST_F(BuildingTest, ARepairIsCheaperWithPetsAndADiscount) {
    std::string helper;
    for (const PetTemplate& pet : context.Config().pets) {
        if (dynamic_cast<const FixPetTemplate*>(&pet)) helper = pet.petId.str();
    }
    const struct {
        bool asksForDiscount;
        int discounts, mana;
    } cases[] = {{false, 0, 0}, {true, 0, 0}, {false, 1, 0}, {true, 1, 0}, {true, 1, 100}, {false, 0, 100}};
    const int64_t full = PriceOf(3) / 100 * std::as_const(context.Config().root)->discountRateForFixCost;
    for (const auto& row : cases) {
        SCOPED_TRACE(testing::PrintToString(std::vector<int>{row.asksForDiscount, row.discounts, row.mana}));
        Progress().levelNumber = 3;
        Progress().destroyed = true;
        Currency(CurrencyType::FixDiscount) = row.discounts;
        SetCoins(full);
        auto pet = FromJson<PetTO>(R"({"level": 1})");
        pet->petId = helper;
        pet->mana = row.mana;
        pet->lastManaSync = context.serverTime->NowMs();
        context.player->coreInfo->activePets.Put(helper, pet);
        const bool isDiscounted = row.asksForDiscount && row.discounts > 0;
        const int64_t price =
            LandHelper::GetLandFeatureFixCost(context.Config(), *context.player, context.serverTime->NowMs(),
                                              PriceOf(3), {.pets = true, .advert = isDiscounted});
        const bool hasHelper = row.mana > 0;
        EXPECT_EQ(price < full, isDiscounted || hasHelper);

        const FixLandFeatureResult result = Fix(row.asksForDiscount);
        EXPECT_EQ(result.status, FixLandFeatureResultStatus::NoError);
        EXPECT_EQ(Currency(CurrencyType::Standard), full - price);
        EXPECT_EQ(Currency(CurrencyType::FixDiscount), row.discounts - isDiscounted);
        EXPECT_EQ(result.usedPets, hasHelper ? std::vector{helper} : std::vector<std::string>());
        EXPECT_EQ(pet->mana < row.mana, hasHelper);
        EXPECT_FALSE(Progress().destroyed);
        EXPECT_EQ(Progress().levelNumber, 3);
        const std::string& audit = server->audits.back();
        ASSERT_TRUE(audit.starts_with("8 FixLandFeature ")) << audit;
        const auto heard = FromJson<FixLandFeatureAudit>(audit.substr(audit.find('{')));
        EXPECT_EQ(heard->isUsingDiscount, isDiscounted);
        EXPECT_EQ(heard->petsUsed.size(), result.usedPets.size());
    }
}

TEST_F(BuildingTest, TheSignCountsWhatCouldBePaidNow) {
    const auto count = [&](int64_t coins) {
        SetCoins(coins);
        return BuildingActions::NumLandUpgradesPlayerCanAfford(context);
    };
    std::vector<int64_t> prices;
    for (const LandFeatureTemplate& each : land.landFeatures) {
        prices.push_back(LandHelper::GetLandFeaturePurchaseCost(context.Config(), land, 0, each.id));
    }
    std::sort(prices.begin(), prices.end());
    EXPECT_EQ(count(prices[0] - 1), 0);
    EXPECT_EQ(count(prices.back()), static_cast<int>(prices.size()));
    Progress().levelNumber = lastLevel;
    EXPECT_EQ(count(int64_t{1} << 40), static_cast<int>(prices.size()) - 1);
    Progress().destroyed = true;
    EXPECT_EQ(count(int64_t{1} << 40), static_cast<int>(prices.size()));
    Currency(CurrencyType::FixDiscount) = 1;
    EXPECT_EQ(count(0), 0);
}

TEST_F(BuildingTest, TheSpecialLandsSignLeavesOutWhatStands) {
    const auto event = FromJson<SpecialLandMetaGameTemplate>(R"({"id": "Isle", "buildRewards": [
        {"level": 1, "cost": [{"currencyTemplateId": "Shell", "amount": 5}]},
        {"level": 2, "cost": [{"currencyTemplateId": "Shell", "amount": 5}, {"currencyTemplateId": "Shell", "amount": 2}]},
        {"level": 3, "cost": [{"currencyTemplateId": "Shell", "amount": 8}]}]})");
    context.playerCurrencyService->TopUpCurrency(*context.player->coreInfo, "Shell", 7);
    ExpectNoChange("asked",
                   [&] { EXPECT_EQ(BuildingActions::NumSpecialLandUpgradesPlayerCanAfford(context, *event), 2); });
    context.player->coreInfo->metaGameProgress.Put(
        "Isle", FromJson<MetaGameProgress>(R"({"id": "Isle", "roundsProgress": [2]})"));
    EXPECT_EQ(BuildingActions::NumSpecialLandUpgradesPlayerCanAfford(context, *event), 1);
}

TEST_F(BuildingTest, WhatWasPaidIsReportedNotWhatWasAsked) {
    auto& analytics = dynamic_cast<StandIn&>(*context.outsideServices->eventAnalytics);
    context.buildConfig->devMode = false;  // the makers' own games are not reported
    const auto upgrade = [&](int64_t coins) {
        SetCoins(coins);
        analytics.Forget();
        BuildingActions::UpgradeFeature(context, feature, {});
        std::string reports;
        for (const std::string& told : analytics.Told()) reports += told.substr(6, told.find(' ', 6) - 6) + ", ";
        return reports;
    };
    EXPECT_EQ(upgrade(PriceOf(0) - 1), "");
    EXPECT_EQ(upgrade(PriceOf(0)), "use_coins, star_level_up, build, ");
}

// A button calls one operation and hears the one thing that it must answer.
TEST_F(BuildingTest, ABuildButtonBuildsOrRepairs) {
    std::string heard;
    const BuildCallbacks callbacks = {
        .onUpgraded = {&context, [&](const std::string& id, const UpgradeLandResult&) { heard = "built " + id; }},
        .onFixed = {&context, [&](const std::string& id, const FixLandFeatureResult&) { heard = "fixed " + id; }},
        .onFailedWithNotEnoughCurrency = {&context, [&] { heard = "poor"; }}};
    const auto press = [&](int64_t coins) {
        heard.clear();
        SetCoins(coins);
        BuildingActions::UpgradeFeature(context, feature, callbacks);
        return heard;
    };
    EXPECT_EQ(press(0), "poor");
    EXPECT_EQ(press(PriceOf(0)), "built " + feature.id.str());
    Progress().destroyed = true;
    Currency(CurrencyType::FixDiscount) = 1;  // no video is offered then
    EXPECT_EQ(press(0), "poor");
    EXPECT_EQ(press(PriceOf(0)), "fixed " + feature.id.str());
    Progress().levelNumber = lastLevel;
    EXPECT_EQ(press(int64_t{1} << 40), "");
}

}  // namespace
