#include "events/pick/PickOrBank.h"

#include "events/boxes/DealOrNoDeal.h"
#include "tests/model/EventActionsTest.h"

namespace {

const char* const kConfig = R"({
    "rewardMatrix": [{"rewardIdAndLandOrder": "coins", "currencyTemplateId": "Standard", "amount": 100},
                     {"rewardIdAndLandOrder": "gems", "currencyTemplateId": "Premium", "amount": 5}],
    "metaGames": [{"@PickOrBankMetaGameTemplate": {"id": "eggs",
        "schedule": {"startTime": "01/01/2000 00:00:00", "endTime": "01/01/2100 00:00:00"}, "associatedCurrency": "Tickets", "associatedTournamentCurrency": "Points",
        "requiredCurrencyAmountPerPlay": 1, "alternativeCurrencyToPlay": {"currencyTemplateId": "Premium", "amount": 10},
        "costToContinueAfterLose": {"currencyTemplateId": "Premium", "amount": 100}, "numberOfThousandsOfReviveCostPerRevive": 500,
        "goldenRoundsFactor": 3, "specialTokenMultiplier": 3, "pickWeights": [
        {"id": 1, "rewardKeys": ["coins"]}, {"id": 2, "rewardKeys": ["gems", "coins"]}, {"id": 3, "isLosingPick": true}]}},
        {"@DealOrNoDealMetaGameTemplate": {"id": "boxes", "associatedTournamentCurrency": "Points"}}]})";

struct PickOrBankTest : EventActionsTest {
    PickOrBankTest() : EventActionsTest(kConfig) {}
    void Take(int32_t pick, bool withSpecialToken = false) {
        eggs.TakeRound(context, *event.pickWeights.Find(pick), withSpecialToken);
    }
    const PickOrBankMetaGameTemplate& event = Event<PickOrBankMetaGameTemplate>("eggs");
    const PickOrBank eggs{event};
    const PickOrBankRules rules{event};
    MetaGameProgress& progress = Progress("eggs");
};

}  // namespace

TEST_F(PickOrBankTest, PrizesGatherUntilTheyAreBanked) {
    Hold("Tickets 1");
    ASSERT_TRUE(eggs.StartGame(context));
    EXPECT_EQ(Balances(), "Tickets 0");
    ExpectNoChange("neither tickets nor gems", [&] { EXPECT_FALSE(eggs.StartGame(context)); });
    EXPECT_EQ(rules.RoundsToGolden(progress), 2);
    Take(1);
    Take(2, true);
    EXPECT_EQ(rules.RoundsToGolden(progress), 0);
    EXPECT_EQ(TextOf(rules.GetAccumulatedRewards(progress, context.Config(), 5)), "Standard 400, Premium 15");
    Heard();
    eggs.Collect(context);
    EXPECT_EQ(Balances(), "Tickets 0, Points 2, Standard 400, Premium 15");
    EXPECT_EQ(Heard().size(), 1u);
    EXPECT_FALSE(RoundGame::IsPlaying(progress));
    ExpectNoChange("banked already", [&] { EXPECT_TRUE(eggs.Collect(context).empty()); });
}

TEST_F(PickOrBankTest, WhatLiesOnTheTableIsPaidAfterTheEnd) {
    Hold("Tickets 2");
    const auto pay = [&] {
        constexpr int64_t kAfterwards = 100 * 366 * DayMS;
        return TextOf(
            MetaGameService::PayWhatIsLeft(*context.player, event, context.Config(), kAfterwards + Now()).currencies);
    };
    ASSERT_TRUE(eggs.StartGame(context));
    Take(1);
    EXPECT_EQ(pay(), "Standard 100");
    EXPECT_EQ(Balances(), "Tickets 1, Points 1, Standard 100");
    ASSERT_TRUE(eggs.StartGame(context));
    Take(1);
    Take(3);
    Heard();
    eggs.GiveUp(context);
    EXPECT_EQ(Heard().size(), 1u) << "or the server asks again after the next login";
    EXPECT_EQ(pay(), "") << "given up";
}

TEST_F(PickOrBankTest, AnEmptyEggTakesThePrizesUnlessThePlayerGoesOn) {
    Hold("Premium 410");
    ASSERT_TRUE(eggs.StartGame(context));  // for gems
    Take(1);
    Take(3);
    EXPECT_FALSE(RoundGame::IsPlaying(progress));
    ExpectNoChange("lost", [&] { EXPECT_TRUE(eggs.Collect(context).empty()); });
    ASSERT_TRUE(eggs.ContinueGame(context, true));
    EXPECT_TRUE(RoundGame::HasContinuedByAd(progress));
    for (const int64_t price : {100, 150}) {
        Take(3);
        EXPECT_EQ(rules.PriceToContinue(progress)->amount, price);
        ASSERT_TRUE(eggs.ContinueGame(context, false));
        ExpectNoChange("paid for nothing", [&] { EXPECT_FALSE(eggs.ContinueGame(context, false)); });
    }
    EXPECT_EQ(rules.RoundsWon(progress), 1);
    EXPECT_EQ(Balances(), "Premium 150, Points 1");
    Take(3);
    ExpectNoChange("200 gems are too many", [&] { EXPECT_FALSE(eggs.ContinueGame(context, false)); });
    EXPECT_EQ(TextOf(rules.GetAccumulatedRewards(progress, context.Config(), 5)), "Standard 100");
    eggs.GiveUp(context);
    ASSERT_TRUE(eggs.StartGame(context));
    Take(3);
    EXPECT_EQ(rules.PriceToContinue(progress)->amount, 100) << "the next game begins with the first price";
}

TEST_F(PickOrBankTest, EachBoxIsAPointToo) {
    const DealOrNoDeal boxes(Event<DealOrNoDealMetaGameTemplate>("boxes"));
    for (const int32_t box : {4, 1, 2}) boxes.TakeBox(context, box, box, {});
    EXPECT_EQ(Balances(), "Points 3");
}
