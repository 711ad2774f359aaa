#include "game/cards/CardCache.h"

#include "app/LocalPlayerDataStore.h"
#include "tests/model/ActionsTest.h"

namespace {
constexpr const char* kConfig = R"({
  "currencies": [{"id": "A1", "currencyType": "Cards", "rarity": "Rare"}, {"id": "A2", "currencyType": "Cards"},
                 {"id": "B1", "currencyType": "Cards"}, {"id": "B2", "currencyType": "Cards", "rarity": "Epic"},
                 {"id": "Alone", "currencyType": "Cards"}, {"id": "Standard"}],
  "cardSets": [{"cardSetId": "A", "currencyTemplateIds": ["A1", "A2"]},
               {"cardSetId": "B", "currencyTemplateIds": ["B1", "B2"]}]})";
constexpr const char* kPlayer = R"({"coreInfo": {"lessUsedCurrencies": [
  {"currencyTemplateId": "A1", "amount": 3}, {"currencyTemplateId": "A2", "amount": 0},
  {"currencyTemplateId": "B1", "amount": 1}]}, "gameData": {}})";

class CardCacheTest : public ActionsTest {
protected:
    CardCacheTest() : ActionsTest(kConfig, kPlayer) {}
    void Gain(const char* id, int64_t amount) {
        CurrencyList gained;
        CurrencyAmount& card = gained.Add();
        card.currencyTemplateId = id;
        card.amount = amount;
        cache.UpdateCardCache(gained, true);
    }
    std::string State() const {
        return std::to_string(cache.GetCardSetProgress("A")) + std::to_string(cache.GetCardSetProgress("B")) + " " +
               std::to_string(cache.duplicateCardStars());
    }
    CardCache& cache = *context.cardCache;
};
}  // namespace

// Cards that arrive while the cache is still loading count once, as do those that arrive later.
TEST_F(CardCacheTest, CountsSetsAndSpareCopies) {
    for (const bool wait : {false, true}) {
        cache.LoadCardCache(*context.player->coreInfo);
        if (wait) {
            run.Advance(0.1);
            EXPECT_TRUE(cache.initialized());
            EXPECT_EQ(State(), "11 6");
            EXPECT_FALSE(cache.IsComplete(*context.Config().GetCardSetById("A"))) << "one is missing";
        }
        Gain("B2", 2);        // new: one spare copy of an epic card
        Gain("A1", 2);        // owned
        Gain("A2", 1);        // had an entry with 0
        Gain("Alone", 1);     // in no set
        Gain("Standard", 9);  // no card
        run.Advance(0.1);
        EXPECT_EQ(State(), "22 16") << wait;
        EXPECT_TRUE(cache.IsComplete(*context.Config().GetCardSetById("A")));
        EXPECT_EQ(cache.GetCopies("Alone"), 1);
        EXPECT_EQ(cache.GetCardSetIdForCard("B2"), "B");
        EXPECT_EQ(cache.GetCardSetIdForCard("Alone"), "");
    }
    cache.UpdateCardCache(CurrencyAmount("A1", 3), false, false);
    EXPECT_EQ(State(), "22 7") << "what was given away";
    cache.UpdateCardCache(CurrencyAmount("A2", 1), false, false);
    EXPECT_EQ(State(), "12 7") << "a gift that the server has refused";
    EXPECT_EQ(context.localPlayerDataStore->GetNewCardCount(context.Config().cardSets), 2);
}
