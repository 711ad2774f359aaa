#include <gtest/gtest.h>

#include <limits>

#include "codec/Codec.h"
#include "config/WildCards.h"
#include "schema/chests.h"
#include "schema/config.h"
#include "schema/config_types.h"
#include "schema/control.h"
#include "schema/currency.h"
#include "schema/lands.h"
#include "schema/pets.h"
#include "schema/rewards.h"
#include "schema/shop.h"

namespace {

Shared<GameConfig> Document(std::string_view json) {
    static const bool once = (protobuf::RegisterPolymorphicMessages(), true);
    (void)once;
    auto config = protobuf::Make<GameConfig>();
    protobuf::MergeFromJson(*config, json);
    return config;
}

std::string KeyOf(const LandTemplate* land) {
    return land ? std::to_string(land->order) : "none";
}

TEST(Lookup, Lands) {
    const auto config = Document(R"({
        "lands": [{"order": 3}, {"order": 1}, {"order": 2}],
        "specialLands": [{"order": 1, "id": "Fair"}, {"order": 2, "id": "Moon"}],
        "maps": [{"id": "b", "startLandOrder": 3, "lastLandOrder": 5}, {"id": "a", "startLandOrder": 1, "lastLandOrder": 2}]
    })");
    const struct {
        int number;
        const char *land, *next, *previous, *map;
    } cases[] = {{-5, "1", "none", "none", ""}, {0, "1", "1", "none", ""},        {1, "1", "2", "none", "a"},
                 {3, "3", "none", "2", "b"},    {5, "none", "none", "none", "b"}, {6, "none", "none", "none", ""}};
    for (const auto& expected : cases) {
        SCOPED_TRACE(expected.number);
        EXPECT_EQ(KeyOf(config->GetLandById(expected.number)), expected.land);
        EXPECT_EQ(KeyOf(config->GetNextLandTemplate(expected.number)), expected.next);
        EXPECT_EQ(KeyOf(config->GetPreviousLandTemplate(expected.number)), expected.previous);
        const MapTemplate* map = config->GetMapByLandNumber(expected.number);
        EXPECT_EQ(map ? map->id.view() : "", expected.map);
    }
    EXPECT_EQ(KeyOf(config->GetSpecialLandById("Moon")), "2");
    EXPECT_EQ(config->GetSpecialLandById("moon"), nullptr);
}

TEST(Lookup, ARewardKeyIsWorthWhatItsLatestLandSays) {
    const auto config = Document(R"({"rewardMatrix": [
        {"rewardIdAndLandOrder": "coins-3", "currencyTemplateId": "Standard", "amount": 300},
        {"rewardIdAndLandOrder": "coins-5", "currencyTemplateId": "Standard", "amount": 500},
        {"rewardIdAndLandOrder": "gem", "currencyTemplateId": "Premium", "amount": 1},
        {"rewardIdAndLandOrder": "gem-4", "currencyTemplateId": "Premium", "amount": 4}
    ]})");
    const auto amount = [&](const char* key, int land) {
        const CurrencyAmount* found = config->GetRewardKeyCurrencyAmount(key, land);
        return found ? found->ToString() : "nothing";
    };
    EXPECT_EQ(amount("coins", 7), "Standard 500");
    EXPECT_EQ(amount("coins", 5), "Standard 500");
    EXPECT_EQ(amount("coins", 4), "Standard 300");
    EXPECT_EQ(amount("coins", 2), "nothing");
    EXPECT_EQ(amount("coins", -1), "nothing");
    EXPECT_EQ(amount("coins", std::numeric_limits<int>::min()), "nothing");
    EXPECT_EQ(amount("coin", 7), "nothing");
    EXPECT_EQ(amount("gem", 4), "Premium 1");

    const auto amounts = config->GetRewardKeyCurrencyAmounts({"gem", "none", "coins", "gem"}, 3);
    ASSERT_EQ(amounts.size(), 3u);
    EXPECT_EQ(amounts[1].amount, 300);
    EXPECT_EQ(&amounts[0], &amounts[2]);
    EXPECT_EQ(&amounts[0], config->GetRewardKeyCurrencyAmount("gem", 9));
}

TEST(Lookup, PricesAndBundlesFallBackToLowerLands) {
    const auto config = Document(R"({
        "chestLevelMatrix": [
            {"chestIdAndLandOrder": "wood-6"}, {"chestIdAndLandOrder": "wood-2"}, {"chestIdAndLandOrder": "wooden-4"},
            {"chestIdAndLandOrder": "wood-x"}, {"chestIdAndLandOrder": "gold-3"}, {"chestIdAndLandOrder": "gold"}],
        "bundleProductsMatrix": [{"iapIdAndLandOrder": "a-2"}]
    })");
    const auto row = [&](const char* chest, int land) {
        const ChestLevelMatrix* found = config->GetChestRewardMatrix(chest, land);
        return found ? found->chestIdAndLandOrder.str() : "none";
    };
    EXPECT_EQ(row("wood", 9), "wood-6");
    EXPECT_EQ(row("wood", 4), "wood-2");
    EXPECT_EQ(row("wood", 1), "none");
    EXPECT_EQ(row("wooden", 3), "none");
    EXPECT_EQ(row("gold", 2), "gold");
    EXPECT_EQ(row("gold", 3), "gold-3");
    EXPECT_EQ(config->GetBundleProductMatrix("a", 3)->iapIdAndLandOrder, "a-2");
}

TEST(Lookup, ItemsAndPets) {
    const auto config = Document(R"({
        "itemLevels": [{"groupIdAndLevel": "spawn1-3", "id": 7}],
        "petLevelMatrix": [{"petIdAndLevel": "bat-2", "requiredXp": 9}],
        "pets": [{"@RaidPetTemplate": {"petId": "bat", "landNumberUnlock": 12}},
                 {"@AttackPetTemplate": {"petId": "puffin", "landNumberUnlock": 9, "percentageIncreaseToAttackRewards": 5}}]
    })");
    EXPECT_EQ(config->GetMergeItemLevel("spawn1", 3), config->GetMergeItemTemplateById(7));
    EXPECT_EQ(config->GetMergeItemLevel("spawn1", 3), config->GetMergeItemLevelById("spawn1-3"));
    EXPECT_NE(config->GetMergeItemLevel("spawn1", 3), nullptr);
    EXPECT_EQ(config->GetPetLevelMatrix("bat", 2)->requiredXp, 9);
    EXPECT_EQ(config->GetPetLevelMatrix("bat", 3), nullptr);
    const auto attack = config->GetPetTemplatesOfType<AttackPetTemplate>();
    ASSERT_EQ(attack.size(), 1u);
    EXPECT_EQ(attack[0]->percentageIncreaseToAttackRewards, 5);
    EXPECT_EQ(config->GetSortedPets()[0]->petId, "puffin");
}

TEST(Lookup, EveryCardHasAWildCard) {
    const auto config = Document(R"({"currencies": [{"id": "bronze", "currencyType": "WildCard", "rarity": "Common"},
        {"id": "silver", "currencyType": "WildCard", "rarity": "Rare"},
        {"id": "gold", "currencyType": "WildCard", "rarity": "Epic"}]})");
    const std::pair<CurrencyRarity, const char*> rows[] = {{CurrencyRarity::Common, "bronze"},
                                                           {CurrencyRarity::Uncommon, "silver"},
                                                           {CurrencyRarity::Rare, "silver"},
                                                           {CurrencyRarity::Epic, "gold"},
                                                           {CurrencyRarity::Legendary, "bronze"}};
    for (const auto& [rarity, expected] : rows) {
        CurrencyTemplate card;
        card.rarity = rarity;
        const CurrencyTemplate* wildCard = WildCardFor(card, *config);
        EXPECT_EQ(wildCard ? wildCard->id.view() : "none", expected);
    }
}

TEST(Lookup, AnEmptyIdNamesNothing) {
    const auto config = Document(R"({"chests": [{"chestId": ""}, {"chestId": "wood"}]})");
    EXPECT_EQ(config->GetChestById(""), nullptr);
    EXPECT_EQ(config->GetChestById({}), nullptr);
    EXPECT_NE(config->GetChestById("wood"), nullptr);
}

TEST(Lookup, CardSetsOfOneLandAreSortedByTheirReward) {
    const auto config = Document(R"({"cardSets": [
        {"cardSetId": "late", "unlockLevel": 9},
        {"cardSetId": "rich", "unlockLevel": 3, "rewardCurrencies": [{"amount": 5000000000}]},
        {"cardSetId": "poor", "unlockLevel": 3, "rewardCurrencies": [{"amount": 200}]},
        {"cardSetId": "bare", "unlockLevel": 3}
    ]})");
    std::string order;
    for (const CardSetTemplate* set : config->GetSortedCardSets()) order += set->cardSetId.str() + " ";
    EXPECT_EQ(order, "bare poor rich late ");
    EXPECT_EQ(&config->GetSortedCardSets(), &config->GetSortedCardSets());
}

TEST(Lookup, ATestIsActiveForItsGroupOnly) {
    const auto config = Document(R"({
        "root": {"abTestConfig": {"testGroupNo": 2}},
        "abTests": [{"abTestId": "gridColors", "enable": true, "abTestType": "Generic"},
                    {"abTestId": "prices", "abTestType": "InGameProduct"}]
    })");
    EXPECT_TRUE(config->IsABTestActive("gridColors", 2));
    EXPECT_TRUE(config->IsABTestActive(AbTestType::Generic, 2));
    EXPECT_FALSE(config->IsABTestActive("gridColors", 1));
    EXPECT_FALSE(config->IsABTestActive(AbTestType::InGameProduct, 2));
    EXPECT_FALSE(config->IsABTestActive("unknown", 2));
}

TEST(Lookup, ANewPlayersFirstEvents) {
    const auto config = Document(R"({"root": {"newPlayerConfig": {"initialMetaGameEventSchedule":
        {"durations": [{"lengthInHours": 24}, {"lengthInHours": 2000000000}]}}}})");
    EXPECT_EQ(config->MetaGameScheduleTotalTime(), 2'000'000'024 * int64_t{3'600'000});
    EXPECT_EQ(Document("{}")->MetaGameScheduleTotalTime(), 0);
}

}  // namespace
