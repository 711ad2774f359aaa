// Chests, cards and what complete sets bring, as the offline server decides them.
#include <set>

#include "engine/core/Milliseconds.h"
#include "offline/Audits.h"
#include "schema/events.h"
#include "schema/items.h"
#include "schema/land_progress.h"
#include "schema/land_requests.h"
#include "schema/model_types.h"
#include "schema/player_audits.h"
#include "schema/progress.h"
#include "schema/schedule.h"
#include "schema/social_requests.h"
#include "schema/tribe.h"
#include "tests/model/OfflineAnswers.h"

namespace {

const char* const kConfig = R"({
    "root": {"starRewards": {"amountOfStarsGainedOnCardSetCompletion": 10, "rewardStarOnGainCard": true},
             "mergeBoardConfig": {"useItemGainChestWeights": [{"chestId": "wood", "weight": 1}, {"chestId": "gold", "weight": 1}]}},
    "currencies": [
        {"id": "a", "currencyType": "Cards"}, {"id": "b", "currencyType": "Cards", "rarity": "Rare"}, {"id": "c", "currencyType": "Cards"},
        {"id": "far", "currencyType": "Cards", "requiredLandNumber": 9}, {"id": "Wild", "currencyType": "WildCard", "rarity": "Rare"},
        {"id": "Standard", "currencyType": "Standard"}, {"id": "Stars", "currencyType": "Stars"}],
    "cardSets": [{"cardSetId": "fish", "currencyTemplateIds": ["a", "b"], "rewardCurrencies": [{"currencyTemplateId": "Standard", "amount": 500}]},
                 {"cardSetId": "ships", "currencyTemplateIds": ["c", "far"]}],
    "chests": [
        {"chestId": "wood", "pools": [{"numOfItems": 2, "itemPool": [
            {"amount": 1, "itemCurrencyTemplateId": "a"}, {"amount": 1, "itemCurrencyTemplateId": "b"}, {"amount": 1, "itemCurrencyTemplateId": "c"},
            {"amount": 1, "itemCurrencyTemplateId": "far"}, {"amount": 1, "itemCurrencyTemplateId": "unknown"}]}]},
        {"chestId": "gold", "pools": [{"numOfItems": 1, "itemPool": [{"amount": 2, "itemCurrencyTemplateId": "b"}]},
                                      {"numOfItems": 1, "itemPool": [{"amount": 1, "itemCurrencyTemplateId": "far"}]}]}],
    "chestLevelMatrix": [{"chestIdAndLandOrder": "gold-1", "cost": [{"currencyTemplateId": "Standard", "amount": 300}]}],
    "itemLevels": [{"groupIdAndLevel": "chest-1", "itemType": "GainChest", "usable": true}, {"groupIdAndLevel": "box-1", "itemType": "GainChest"},
                   {"groupIdAndLevel": "shell-1", "usable": true}, {"groupIdAndLevel": "crate-1"}]})";

const char* const kEvents = R"({"metaGames": [
    {"@ChestRewardsMetaGameTemplate": {"id": "more", "numberOfChestRewardsPercentage": 200, "schedule": {"availableDaysOfWeek": [1, 2, 3, 4, 5]}}},
    {"@ChestFlurryMetaGameTemplate": {"id": "flurry", "schedule": {"availableDaysOfWeek": [1, 2, 3, 4, 5]}, "chestRewardsProgressiveRewards": [
        {"chestId": "gold", "itemRewards": [{"groupIdAndLevel": "shell-1", "amount": 2}, {"groupIdAndLevel": "box-1", "amount": 1}]}]}},
    {"@CompleteCardSetMetaGameTemplate": {"id": "album", "percentageIncreaseToRewards": 250, "schedule": {"availableDaysOfWeek": [1, 2, 3, 4, 5]}}}]})";

class OfflineChests : public OfflineAnswers {
protected:
    OfflineChests()
        : OfflineAnswers(kConfig, R"({"coreInfo": {"timeStartMetaGames": 1, "landProgress": {"landNumber": 5},
              "currencies": [{"currencyTemplateId": "Standard", "amount": 300}, {"currencyTemplateId": "Wild", "amount": 1}],
              "lessUsedCurrencies": [{"currencyTemplateId": "a", "amount": 1}, {"currencyTemplateId": "b", "amount": 0}]},
              "gameData": {"mergeItems": [
                  {"groupId": "chest", "level": 1, "position": {"x": 1, "y": 0}}, {"groupId": "chest", "level": 1, "position": {"x": 2, "y": 0}, "mergeItemStatus": "Locked"},
                  {"groupId": "shell", "level": 1, "position": {"x": 3, "y": 0}}, {"groupId": "box", "level": 1, "position": {"x": 4, "y": 0}}],
              "rewardChests": [{"chestId": "wood", "numberOfFreeOpenings": 1}]},
              "social": {}})") {
        isClientsRecord = false;
    }
    Shared<RespOpenChest> Open(std::string_view request) {
        return Ask<RespOpenChest, ReqOpenChest>(GameRequestType::OpenChest, request);
    }
};

// Whatever is drawn, it is different cards of the player's lands, and they lie among the cards.
TEST_F(OfflineChests, GiveDifferentItemsThatThePlayerMayHave) {
    protobuf::MergeFromJson(*config, kEvents);
    const auto chest = Open(R"({"chestId": "wood", "isRewardChest": true})");
    std::set<std::string> got;
    for (const CurrencyAmount& card : chest->currencies) got.insert(card.currencyTemplateId.str());
    EXPECT_EQ(got, (std::set<std::string>{"a", "b", "c"})) << "twice as many are asked for, but there are no more";
    EXPECT_EQ(chest->currencies.size(), 3u);
    EXPECT_EQ(Cards(), "a 2, b 1, c 1");
    EXPECT_EQ(Count(StatType::CollectCard), 2) << "those that the player had before are no new ones";
    EXPECT_EQ(Count(StatType::OpenChest), 1);
}

TEST_F(OfflineChests, HoldNoLessThanTheirEventPromises) {
    protobuf::MergeFromJson(*config, R"({"metaGames": [{"@ChestRewardsMetaGameTemplate": {
        "id": "more", "numberOfChestRewardsPercentage": 125, "schedule": {"availableDaysOfWeek": [1, 2, 3, 4, 5]}}}]})");
    EXPECT_EQ(Open(R"({"chestId": "wood", "isRewardChest": true})")->currencies.size(), 3u) << "of usually two";
}

TEST_F(OfflineChests, TheLastCardCompletesItsSet) {
    protobuf::MergeFromJson(*config, kEvents);
    const auto chest = Open(R"({"chestId": "gold"})");
    ASSERT_EQ(chest->newlyCompletedCardSets.size(), 1u);
    EXPECT_EQ(TextOf(chest->newlyCompletedCardSets[0].rewardCurrenciesForCompleting), "Standard 500, Stars 10");
    EXPECT_EQ(TextOf(chest->newlyCompletedCardSets[0].bonusRewards), "Standard 750, Stars 15");
    EXPECT_EQ(Balances(), "Standard 1250, Wild 1, Stars 28") << "10 and 15 for the set, 3 for the new card";
    ASSERT_EQ(player->gameData->crateHolder.size(), 2u) << "one for each kind of card";
    EXPECT_EQ(player->gameData->crateHolder[0].generatorInfo->generatorOutputs.size(), 3u);
    EXPECT_TRUE(Open(R"({"chestId": "gold"})")->newlyCompletedCardSets.empty()) << "it is complete already";
}

TEST_F(OfflineChests, WaitUnopenedForWhoNeverSeesTheAnswer) {
    isClientsRecord = true;
    Open(R"({"chestId": "gold"})");
    EXPECT_EQ(player->gameData->rewardChests.Find("gold")->numberOfFreeOpenings, 1);
    EXPECT_EQ(Cards(), "a 1, b 0");
    EXPECT_EQ(Count(StatType::OpenChest) + Count(StatType::CollectCard), 0) << "awards count it when it is seen";
}

TEST_F(OfflineChests, HoldWhatAnEventAddedUntilTheyAreSeen) {
    protobuf::MergeFromJson(*config, kEvents);
    player->coreInfo->landProgress->landNumber = 9;
    const auto cards = [this](int daysLater, bool isSeen) {
        OfflineGame game{*config, *player, memory, kNowMs + daysLater * DayMS};
        const auto request = FromJson<ReqOpenChest>(R"({"chestId": "wood", "isRewardChest": true})");
        const auto answer = AnswerRequest(GameRequestType::OpenChest, protobuf::MessageWriter::ToBytes(*request), game);
        if (!isSeen) {
            for (const RecordChange& change : game.owed) change(*player);
        }
        return protobuf::MessageReader::Read<RespOpenChest>(answer.value_or(""))->currencies.size();
    };
    EXPECT_EQ(cards(0, false), 4u);
    EXPECT_EQ(cards(4, false), 4u) << "the event is over";
    EXPECT_EQ(cards(4, true), 4u);
    EXPECT_EQ(cards(4, true), 2u) << "another one, won since";
}

TEST_F(OfflineChests, OneMayCompleteTwoSets) {
    player->coreInfo->landProgress->landNumber = 9;
    player->coreInfo->lessUsedCurrencies.Put("c", protobuf::Make<CurrencyAmount>("c", 1));
    EXPECT_EQ(Open(R"({"chestId": "gold"})")->newlyCompletedCardSets.size(), 2u);
}

TEST_F(OfflineChests, OfTheBoardOpenOnceAndOnlyWhenTheyCan) {
    const std::pair<const char*, ChestUnlockResult> cases[] = {
        {R"({"itemPosition": {"x": 0, "y": 0}})", ChestUnlockResult::ItemDoesNotExist},
        {R"({"itemPosition": {"x": 2, "y": 0}})", ChestUnlockResult::ItemDoesNotExist},
        {R"({"itemPosition": {"x": 3, "y": 0}})", ChestUnlockResult::ItemCannotBeRedeemed},
        {R"({"itemPosition": {"x": 4, "y": 0}})", ChestUnlockResult::ItemCannotBeRedeemed},
        {R"({"itemPosition": {"x": 1, "y": 0}})", ChestUnlockResult::NoError},
        {R"({"itemPosition": {"x": 1, "y": 0}})", ChestUnlockResult::ItemDoesNotExist},
        {R"({"chestId": "none"})", ChestUnlockResult::InvalidChest}};
    for (const auto& [request, result] : cases) {
        const auto chest = Open(request);
        EXPECT_EQ(chest->chestUnlockResult, result) << request;
        EXPECT_EQ(chest->currencies.empty(), result != ChestUnlockResult::NoError) << request;
        if (result == ChestUnlockResult::NoError) {
            EXPECT_EQ(chest->chestId, "wood") << "of two alike always the first";
        }
    }
}

// A server with a record of its own takes the price that the client has taken from its copy.
TEST_F(OfflineChests, ArePaidOnEachRecord) {
    isClientsRecord = false;
    EXPECT_EQ(Open(R"({"chestId": "gold"})")->chestUnlockResult, ChestUnlockResult::NoError);
    const std::string after = Balances();
    EXPECT_EQ(Open(R"({"chestId": "wood"})")->chestUnlockResult, ChestUnlockResult::InvalidChest) << "it has no price";
    EXPECT_EQ(Open(R"({"chestId": "gold", "isRewardChest": true})")->chestUnlockResult,
              ChestUnlockResult::InvalidAmountOfFreeChests);
    EXPECT_EQ(Balances(), after);
    player->coreInfo->currencies.Find("Standard")->amount = 299;
    EXPECT_EQ(Open(R"({"chestId": "gold"})")->chestUnlockResult, ChestUnlockResult::NotEnoughCurrency);
}

// A chest and a potion, each once in a period and from the tribe's third level on.
TEST_F(OfflineChests, AndWhatElseTheTribesMarketHasIsLimited) {
    isClientsRecord = false;
    protobuf::MergeFromJson(
        *config,
        R"({"chests": [{"chestId": "silver", "costInMarket": [{"currencyTemplateId": "Standard", "amount": 10}],
                                            "maxInventoryInPeriod": 1, "unlockTribeXpLevel": 3}],
        "tribeMarketProducts": [{"id": "potion", "maxInventoryInPeriod": 1, "unlockTribeXpLevel": 3}],
        "root": {"tribeMarketConfig": {"tribeMarketResetPeriodDays": 7}}})");
    protobuf::MergeFromJson(
        *player, R"({"coreInfo": {"playerTribeInfo": {"tribeId": "gulls"}}, "tribeInfos": [{"tribeId": "gulls"}]})");
    const auto buy = [this](int32_t tribeLevel) {
        player->tribeInfos.Find("gulls")->tribeBasicInfo.Ensure().xpLevel = tribeLevel;
        const auto chest = Open(R"({"chestId": "silver", "chestLocation": "TribeMarket"})");
        const auto potion =
            FromJson<PurchaseInGameProductAudit>(R"({"id": "potion", "amount": 1, "productLocation": "TribeMarket"})");
        OfflineGame game{*config, *player, memory, kNowMs, isClientsRecord};
        try {
            TakeAudit(GameAuditChangeType::PurchaseInGameProduct, *potion, game);
        } catch (const RequestRefused&) {
            return protobuf::NameOf(chest->chestUnlockResult) + ", refused";
        }
        return protobuf::NameOf(chest->chestUnlockResult) + ", bought";
    };
    EXPECT_EQ(buy(2), "InvalidChest, refused");
    EXPECT_EQ(buy(3), "NoError, bought");
    EXPECT_EQ(buy(3), "InvalidChest, refused");
}

TEST_F(OfflineChests, AWildCardBecomesTheCardThatIsMissing) {
    const auto trade = [&](const char* card) {
        ReqTradeInWildCard request;
        request.wildCardCurrencyId = "Wild";
        request.cardToTradeForId = card;
        return Ask<RespTradeInWildCard>(GameRequestType::TradeInWildCard, request);
    };
    EXPECT_EQ(trade("Standard")->status, TradeInWildCardStatus::InvalidCard);
    EXPECT_EQ(trade("c")->status, TradeInWildCardStatus::InvalidCard) << "the wild card is for rare ones";
    player->coreInfo->currencies.Find("Wild")->amount = 2;
    EXPECT_EQ(trade("b")->newlyCompletedCardSets.size(), 1u);
    EXPECT_EQ(Cards(), "a 1, b 1");
    EXPECT_EQ(trade("b")->status, TradeInWildCardStatus::NoError);
    EXPECT_EQ(trade("b")->status, TradeInWildCardStatus::CurrenciesOutOfSync) << "there were only two";
}

}  // namespace
