// Several of a kind at once: new cards, complete sets, events, chests on offer.
#include "game/cards/ChestActions.h"

#include "events/base/ChestBonus.h"
#include "game/cards/CardCache.h"
#include "game/cards/CardTrades.h"
#include "schema/currency_types.h"
#include "schema/land_requests.h"
#include "tests/model/ActionsTest.h"

namespace {

const char* const kConfig = R"({
    "root": {"starRewards": {"rewardStarOnGainCard": true}},
    "currencies": [{"id": "A1", "currencyType": "Cards", "rarity": "Rare"}, {"id": "B1", "currencyType": "Cards"},
                   {"id": "Old", "currencyType": "Cards"}],
    "cardSets": [{"cardSetId": "A", "currencyTemplateIds": ["A1"]}, {"cardSetId": "B", "currencyTemplateIds": ["B1"]}],
    "chests": [{"chestId": "wood", "shopOrder": 1, "tradeCost": {"starsRequiredToTrade": 1,
                    "costToRemoveCooldown": [{"currencyTemplateId": "Premium", "amount": 15}]}},
               {"chestId": "gold", "shopOrder": 2, "tradeCost": {"starsRequiredToTrade": 2}},
               {"chestId": "magic", "shopOrder": 3, "tradeCost": {"starsRequiredToTrade": 3}}],
    "metaGames": [
        {"@ChestRewardsMetaGameTemplate": {"id": "flurry", "numberOfChestRewardsPercentage": 150,
            "schedule": {"startTime": "01/01/2020 00:00:00", "endTime": "01/01/2099 00:00:00"}}},
        {"@ChestRewardsMetaGameTemplate": {"id": "feast", "numberOfChestRewardsPercentage": 120,
            "schedule": {"startTime": "01/01/2020 00:00:00", "endTime": "01/01/2099 00:00:00"}}}]})";
const char* const kPlayer = R"({
    "coreInfo": {"currencies": [{"currencyTemplateId": "Premium", "amount": 40}],
                 "timeStartMetaGames": 1, "landProgress": {"landNumber": 5},
                 "lessUsedCurrencies": [{"currencyTemplateId": "Old", "amount": 3}]},
    "gameData": {"rewardChests": [{"chestId": "wood"}]}, "stats": {}})";

struct ChestActionsTest : ActionsTest {
    ChestActionsTest() : ActionsTest(kConfig, kPlayer) { context.cardCache->LoadCardCache(*context.player->coreInfo); }
    int64_t Balance(CurrencyType type) {
        return context.playerCurrencyService->GetTotalAvailableCurrencyAmount(*context.player->coreInfo, type);
    }
};

}  // namespace

TEST_F(ChestActionsTest, EachNewCardAndEachCompleteSetIsPaid) {
    const auto opened = FromJson<RespOpenChest>(R"({
        "currencies": [{"currencyTemplateId": "A1", "amount": 2}, {"currencyTemplateId": "B1", "amount": 1},
                       {"currencyTemplateId": "Old", "amount": 1}],
        "newlyCompletedCardSets": [
            {"cardSetTemplateId": "A", "rewardCurrenciesForCompleting": [{"currencyTemplateId": "Standard", "amount": 100}]},
            {"cardSetTemplateId": "B", "rewardCurrenciesForCompleting": [{"currencyTemplateId": "Standard", "amount": 20}],
             "bonusRewards": [{"currencyTemplateId": "Standard", "amount": 3}]}]})");
    const auto asked = FromJson<ReqOpenChest>(R"({"chestId": "wood", "isRewardChest": true})");
    EXPECT_EQ(ChestActions::Receive(context, *asked, *opened).newCards.size(), 2u);
    EXPECT_EQ(Balance(CurrencyType::Stars), 3 + 1);
    EXPECT_EQ(Balance(CurrencyType::Standard), 123);
}

TEST_F(ChestActionsTest, EventsAtTheSameTimeAddUp) {
    EXPECT_EQ(BonusOfEvents(context).percent, 50 + 20);
}

TEST_F(ChestActionsTest, AllTradesInReachAreTold) {
    EXPECT_EQ(CardTrades::TradesOnOffer(context), 2) << "for two stars";
}

TEST_F(ChestActionsTest, EachSkippedWaitIsPaid) {
    const ChestTemplate& chest = *context.Config().GetChestById("wood");
    for (const int64_t left : {25, 10}) {
        EXPECT_TRUE(CardTrades::SkipCooldown(context, chest));
        EXPECT_EQ(Balance(CurrencyType::Premium), left);
    }
    EXPECT_FALSE(CardTrades::SkipCooldown(context, chest));
}
