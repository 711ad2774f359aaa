#include "events/pass/TravelPass.h"

#include "model/EventNotes.h"
#include "model/EventPurchases.h"
#include "model/events/LadderRules.h"
#include "schema/land_progress.h"
#include "schema/progress.h"
#include "tests/model/EventActionsTest.h"

namespace {

const char* const kConfig = R"({
    "rewardMatrix": [{"rewardIdAndLandOrder": "coins-1", "currencyTemplateId": "Standard", "amount": 100},
                     {"rewardIdAndLandOrder": "coins-9", "currencyTemplateId": "Standard", "amount": 900},
                     {"rewardIdAndLandOrder": "gems", "currencyTemplateId": "Premium", "amount": 5}],
    "metaGames": [
        {"@TravelPassMetaGameTemplate": {"id": "pass", "associatedCurrency": "Stamps", "productId": "theseason", "seasonLengthInDays": 28,
            "activeMonths": [1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12], "regularRewards": [
            {"level": 1, "progressAmountCost": 10, "rewardkeys": ["coins"]}, {"level": 2, "progressAmountCost": 20, "chestIds": ["gold", "gold"]},
            {"level": 3, "progressAmountCost": 30, "rewardkeys": ["coins"]}], "travelPassRewards": [
            {"level": 1, "rewardkeys": ["gems"]}, {"level": 2, "rewardkeys": ["gems"]}, {"level": 3, "rewardkeys": ["gems"]}]}},
        {"@PiggyBankMetaGameTemplate": {"id": "pig", "productId": "thepig", "goals": [{"pointsRequired": 5}]}},
        {"@PiggyBankMetaGameTemplate": {"id": "nextpig", "productId": "thepig"}},
        {"@LadderMetaGameTemplate": {"id": "ladder", "stages": [{"numberInStage": 2}, {"numberInStage": 1}, {}, {"numberInStage": 3}]}}]})";

struct TravelPassTest : EventActionsTest {
    TravelPassTest() : EventActionsTest(kConfig) { core.timeStartTravelPass = Now() - 1000; }
    const TravelPass pass{Event<TravelPassMetaGameTemplate>("pass")};
    const TravelPassRules rules{Event<TravelPassMetaGameTemplate>("pass")};
};

}  // namespace

TEST_F(TravelPassTest, PointsClimbTiersThatCostMoreAndMore) {
    const struct {
        int64_t points;
        int32_t tier, inGoal;
        float goal;
    } cases[] = {{-5, 0, 0, 10},  {0, 0, 0, 10},   {9, 0, 9, 10},
                 {10, 1, 0, 20},  {29, 1, 19, 20}, {30, 2, 0, 30},
                 {59, 2, 29, 30}, {60, 3, 30, 30}, {5'000'000'000, 3, 30, 30}};
    for (const auto& row : cases) {
        SCOPED_TRACE(row.points);
        Hold(("Stamps " + std::to_string(row.points)).c_str());
        EXPECT_EQ(rules.GetLastUnlockedTier(core), row.tier);
        EXPECT_EQ(rules.GetButtonProgressValue(*context.player, Progress("pass")),
                  (MetaButtonProgressValues{row.inGoal, row.goal, 0, row.tier}));
    }
}

TEST_F(TravelPassTest, EachRewardIsClaimedOnceAndThatOfThePassOnlyWithIt) {
    Hold("Stamps 30");
    Progress("pass");
    core.landProgress->landNumber = 9;  // it goes on paying for the land on which the season began
    EXPECT_EQ(rules.GetNumberOfClaimableRewards(core, Progress("pass")), 2);
    ASSERT_TRUE(pass.Claim(context, 1));
    EXPECT_EQ(Balances(), "Stamps 30, Standard 100");
    for (const int32_t key : {0, 1, 3, rules.PassRewardKey(1), 99}) {
        ExpectNoChange("not to be claimed", [&] { EXPECT_FALSE(pass.Claim(context, key)) << key; });
    }
    RecordEventPurchase(*context.player, context.Config(), "theseason", {}, Now());
    EXPECT_EQ(rules.GetNumberOfClaimableRewards(core, Progress("pass")), 3);
    ASSERT_TRUE(pass.Claim(context, rules.PassRewardKey(1)));
    Heard();
    ASSERT_TRUE(pass.Claim(context, 2));
    EXPECT_EQ(Balances(), "Stamps 30, Standard 100, Premium 5");
    EXPECT_EQ(context.player->gameData->rewardChests.Find("gold")->numberOfFreeOpenings, 2) << "until they are opened";
    const auto heard = Heard();
    ASSERT_EQ(heard.size(), 1u);
    EXPECT_TRUE(heard[0].starts_with(
        R"(41 ClaimTravelPassRewards {"metaId": "pass", "rewardIndexesToClaim": [2], "chestsGained": ["gold", "gold"], "currenciesBefore")"))
        << heard[0];
}

TEST_F(TravelPassTest, WhatWasReachedIsPaidWhenTheSeasonIsOver) {
    Hold("Stamps 30");
    Progress("pass");
    ASSERT_TRUE(pass.Claim(context, 1));
    const auto pay = [&](int days) {
        return MetaGameService::PayWhatIsLeft(*context.player, Event<TravelPassMetaGameTemplate>("pass"),
                                              context.Config(), Now() + days * int64_t{86'400'000});
    };
    ExpectNoChange("it goes on", [&] { EXPECT_TRUE(pay(27).IsEmpty()); });
    RecordEventPurchase(*context.player, context.Config(), "theseason", {}, Now());
    EXPECT_EQ(TextOf(pay(29).currencies), "Premium 10") << "both of the pass";
    EXPECT_EQ(Balances(), "Stamps 30, Standard 100, Premium 10");
    EXPECT_EQ(context.player->gameData->rewardChests.Find("gold")->numberOfFreeOpenings, 2) << "the second free one";
    ExpectNoChange("once", [&] { EXPECT_TRUE(pay(29).IsEmpty()); });
}

TEST_F(TravelPassTest, APiggyBankStaysBoughtWithoutAScreen) {
    for (int pig = 1; pig <= 2; ++pig) {
        NoteOf(Progress("pig"), EventNote::Progressive).longValue = 5;
        Progress("pig").lastClaimedLevel = 0;  // the goal may have been a higher one until now
        RecordEventPurchase(*context.player, context.Config(), "thepig", {}, Now());
        EXPECT_EQ(Progress("pig").lastClaimedLevel, -1);
        EXPECT_EQ(Progress("pig").lastClaimedTime, Now());
        run.SkipTime(60);
    }
    EXPECT_FALSE(core.metaGameProgress.Contains("nextpig")) << "it has yet to come";
    EXPECT_FALSE(TravelPassRules::IsActivated(Progress("pass")));
}

TEST_F(TravelPassTest, StepsOfALadderStayBoughtWithoutAScreen) {
    const LadderRules ladder(Event<LadderMetaGameTemplate>("ladder"));
    const struct {
        size_t current;
        std::vector<int32_t> left;
    } steps[] = {{0, {2, 1, 0, 3}}, {0, {1, 1, 0, 3}}, {1, {0, 1, 0, 3}}, {3, {0, 0, 0, 3}},
                 {3, {0, 0, 0, 2}}, {3, {0, 0, 0, 1}}, {4, {0, 0, 0, 0}}};
    for (const auto& step : steps) {
        EXPECT_EQ(ladder.CurrentStage(*context.player), step.current);
        for (size_t stage = 0; stage < step.left.size(); ++stage) {
            EXPECT_EQ(ladder.PurchasesLeft(stage, *context.player), step.left[stage]) << step.current << " " << stage;
        }
        RecordEventPurchase(*context.player, context.Config(), {}, "ladder", Now());
    }
}
