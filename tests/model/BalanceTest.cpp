#include <gtest/gtest.h>

#include "model/CurrencyHelper.h"
#include "model/PlayerCurrencyService.h"
#include "net/AuditedCurrencies.h"
#include "schema/config.h"
#include "schema/currency_types.h"
#include "schema/quests.h"
#include "tests/model/Records.h"
#include "ui/currency/HeldBack.h"

namespace {

CurrencyList ListOf(std::initializer_list<std::pair<const char*, int64_t>> amounts) {
    CurrencyList list;
    for (const auto& [id, amount] : amounts) list.Add(protobuf::Make<CurrencyAmount>(id, amount));
    return list;
}

struct BalanceTest : testing::Test {
    PlayerCoreTO core;
    PlayerCurrencyService balances;
};

}  // namespace

TEST_F(BalanceTest, ConsumingTakesAllOrNothing) {
    const struct {
        const char* currency;
        int64_t consumed;
        bool succeeds;
        int64_t reported, left;
    } cases[] = {
        {"A", 10, true, 0, 0},     // the last one can be spent
        {"A", 11, false, -1, 10},  // and not one more
        {"A", -5, true, 15, 15},   // giving back
        {"none", 1, false, 0, 0},
    };
    for (const auto& [currency, consumed, succeeds, reported, left] : cases) {
        SCOPED_TRACE(std::string(currency) + " " + std::to_string(consumed));
        core.currencies.Clear();
        balances.TopUpCurrency(core, "A", 10);
        const ConsumeCurrencyResult result = balances.ConsumeCurrency(core, currency, consumed);
        EXPECT_EQ(result.status == ConsumeCurrencyStatus::Success, succeeds);
        EXPECT_EQ(result.balanceAfterConsumed, reported);
        EXPECT_EQ(core.currencies.Contains(currency), left != 0 || succeeds) << "paying must not add to the record";
        EXPECT_EQ(balances.GetTotalAvailableCurrencyAmount(core, currency), left);
        EXPECT_TRUE(core.currencies.Contains(currency)) << "a balance that was asked for is there from then on";
    }
    EXPECT_EQ(balances.GetTotalAvailableCurrencyAmount(core, ""), 0);
    EXPECT_FALSE(core.currencies.Contains(""));
}

TEST_F(BalanceTest, ListsArePaidUpToTheFirstThatIsShort) {
    const struct {
        const char* balances;
        const char* amounts;
        bool enough, paid;
        const char* afterPaying;
        const char* afterEarning;
    } cases[] = {
        {"A 10, B 3", "", true, true, "A 10, B 3", "A 10, B 3"},
        {"A 10, B 3", "A 5, B 3", true, true, "A 5, B 0", "A 15, B 6"},
        {"A 10, B 3, C 1", "A 5, B 5, C 1", false, false, "A 5, B 3, C 1", "A 15, B 8, C 2"},
        {"A 10", "B 0", true, false, "A 10", "A 10, B 0"},
        {"A 10", "A 8, A 8", true, false, "A 2", "A 26"},  // each alone is there
        {"", "B 2, A 1, B 2", false, false, "", "B 4, A 1"},
        {"A 10", " 0", false, false, "A 10", "A 10"},  // a price that says nothing is not a gift
    };
    for (const auto& row : cases) {
        SCOPED_TRACE(std::string(row.balances) + " and " + row.amounts);
        const CurrencyList amounts = Amounts(row.amounts);
        core.currencies.Clear();
        balances.TopUpCurrency(core, Amounts(row.balances));
        EXPECT_EQ(balances.HasEnoughCurrency(core, amounts), row.enough);
        EXPECT_EQ(TextOf(core.currencies), row.balances) << "asking changed the record";
        EXPECT_EQ(balances.ConsumeCurrencies(core, amounts), row.paid);
        EXPECT_EQ(TextOf(core.currencies), row.afterPaying);

        core.currencies.Clear();
        balances.TopUpCurrency(core, Amounts(row.balances));
        balances.TopUpCurrency(core, amounts);
        EXPECT_EQ(TextOf(core.currencies), row.afterEarning);
    }
}

TEST_F(BalanceTest, CardsLieApart) {
    const auto config = FromJson<GameConfig>(
        R"({"currencies": [{"id": "Parrot", "currencyType": "Cards"}, {"id": "Standard", "currencyType": "Standard"}]})");
    for (const CurrencyAmount& reward : Amounts("Parrot 2, Standard 3, Unheard 1")) {
        const bool isCard = PlayerCurrencyServiceV2::IsLessUsedCurrency(reward, *config);
        balances.TopUpCurrency(PlayerCurrencyServiceV2::BalancesOf(core, isCard), reward.currencyTemplateId,
                               reward.amount);
    }
    EXPECT_EQ(TextOf(core.currencies), "Standard 3, Unheard 1");
    EXPECT_EQ(TextOf(core.lessUsedCurrencies), "Parrot 2");
}

TEST_F(BalanceTest, AnAuditTellsBothSidesOfAnAction) {
    struct {
        CurrencyList currenciesBefore, currenciesAfter;
    } audit;
    balances.TopUpCurrency(core, Amounts("A 10, B 3"));
    const AuditedCurrencies currencies(core.currencies);
    balances.TopUpCurrency(core, Amounts("A 1, C 1"));
    currencies.Tell(audit);
    balances.TopUpCurrency(core, "A", 100);
    EXPECT_EQ(TextOf(audit.currenciesBefore), "A 10, B 3");
    EXPECT_EQ(TextOf(audit.currenciesAfter), "A 11, B 3, C 1");
}

TEST_F(BalanceTest, RewardsOfTheConfigurationStayAsTheyAre) {
    const CurrencyList reward = ListOf({{"A", 5}, {"A", 2}});
    balances.TopUpCurrency(core, reward);
    balances.TopUpCurrency(core, reward);
    EXPECT_EQ(balances.GetTotalAvailableCurrencyAmount(core, "A"), 14);
    EXPECT_EQ(reward[0].amount, 5);
}

TEST_F(BalanceTest, WhatIsUpForSaleIsShownButCannotBeSpent) {
    balances.TopUpCurrency(core, CurrencyType::Standard, 100);
    balances.SetPendingCurrency(protobuf::Make<CurrencyAmount>("Standard", 50));
    EXPECT_EQ(balances.GetShownAmount(core, CurrencyType::Standard), 150);
    EXPECT_EQ(balances.GetShownAmount(core, CurrencyType::Energy), 0);
    EXPECT_FALSE(balances.HasEnoughCurrency(core, CurrencyType::Standard, 101));
    EXPECT_EQ(balances.GetCurrency(core, CurrencyType::Standard)->amount, 100);
}

TEST_F(BalanceTest, WhatIsHeldBackIsOwnedButNotShown) {
    balances.TopUpCurrency(core, Amounts("A 100, B 7"));
    using Shown = std::vector<int64_t>;
    const auto shown = [this] { return Shown{balances.GetShownAmount(core, "A"), balances.GetShownAmount(core, "B")}; };
    {
        const HeldBack won(balances, Amounts("A 30, B 7")), more(balances, CurrencyAmount("A", 5));
        const HeldBack copy = won;
        EXPECT_EQ(shown(), (Shown{65, 0}));
        EXPECT_TRUE(balances.HasEnoughCurrency(core, "A", 100));
        balances.ConsumeCurrency(core.currencies, "B", 3);
        EXPECT_EQ(shown(), (Shown{65, 0})) << "never below 0";
        copy.LetGo();
        EXPECT_EQ(shown(), (Shown{95, 4})) << "all copies let go together";
    }
    EXPECT_EQ(shown(), (Shown{100, 4})) << "the last copy is gone";
}

TEST_F(BalanceTest, ListsAreCombinedByCurrency) {
    const CurrencyList a = ListOf({{"A", 1}, {"B", 2}}), b = ListOf({{"A", 3}});
    const CurrencyList combined = PlayerCurrencyService::CombineCurrencyLists(a, b);
    ASSERT_EQ(combined.size(), 2u);
    EXPECT_EQ(combined[0].ToString(), "A 4");
    EXPECT_EQ(combined[1].ToString(), "B 2");
    EXPECT_EQ(a[0].amount, 1);
}

TEST(Amounts, AsPlayersReadThem) {
    const struct {
        int64_t amount;
        const char* text;
    } cases[] = {{0, "0"},
                 {999, "999"},
                 {1000, "1,000"},
                 {100000, "100,000"},
                 {-100000, "-100,000"},
                 {9'999'999, "9,999,999"},
                 {10'000'000, "10M"},
                 {10'200'000, "10.2M"},
                 {12'345'678, "12.3M"},
                 {-123'456'789, "-123M"},
                 {33'300'000'000, "33.3B"},
                 {99'999'999, "100M"},
                 {999'999'999, "1000M"},
                 {1'000'000'000, "1B"},
                 {2'500'000'000'000, "2.5T"}};
    for (const auto& [amount, text] : cases) EXPECT_EQ(CurrencyHelper::FormatCurrencyAmount(amount), text);
}

TEST(Amounts, CutToSignificantDigits) {
    for (const auto& [value, cut] : {std::pair{12345., 12000.}, {99999., 99000.}, {-1234., -1200.}, {0., 0.}}) {
        EXPECT_EQ(PlayerCurrencyService::TruncateToSignificantDigits(value, 2), cut);
    }
}

TEST(Energy, OfAQuestIsThatOfItsItems) {
    QuestTemplate quest;
    for (const char* item : {"boat-1", "boat-3", "nothing"}) quest.itemLevelsRequired.emplace_back(item);
    EXPECT_EQ(PlayerCurrencyServiceV2::CalcUsedEnergyQuest(quest), 1 + 4);
}
