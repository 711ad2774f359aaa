#include "../Checks.h"
#include "config/GameConfigConstants.h"
#include "schema/chests.h"
#include "schema/currency_types.h"

CONFIG_CHECK(Chests) {
    for (const ChestTemplate& chest : config.chests) {
        At("chests", chest.chestId);
        NeedSprite(GameConfigConstants::ChestsAndCardCommonSheetName, chest.shopSpriteName);
        Need(!chest.pools.empty(), "is empty: give it pools");
        for (const ChestItemPool& pool : chest.pools) {
            int64_t weights = 0;
            for (const ChestItem& item : pool.itemPool) weights += item.weight;
            Need(weights > 0 && pool.numOfItems > 0,
                 "has the pool " + pool.poolName.str() + " that gives nothing: it needs numOfItems and weights");
        }
        if (const auto& trade = chest.tradeCost) {
            Need(trade->starsRequiredToTrade > 0 &&
                     (trade->minsBetweenTrades == 0 || !trade->costToRemoveCooldown.empty()),
                 "needs starsRequiredToTrade, and a costToRemoveCooldown when trades have to wait");
        }
        if (!chest.availableInShop) continue;
        const ChestLevelMatrix* price = config.GetChestRewardMatrix(chest.chestId, 1);
        Need(price && !price->cost.empty(),
             "is in the shop without a price: add " + chest.chestId.str() + "-1 to chestLevelMatrix");
    }
}

CONFIG_CHECK(CardSets) {
    for (const CardSetTemplate& set : config.cardSets) {
        At("cardSets", set.cardSetId);
        Need(!set.currencyTemplateIds.empty(), "has no cards: name them in currencyTemplateIds");
        Need(
            std::ranges::any_of(set.rewardCurrencies, [](const auto& it) { return it.currencyTemplateId == "Energy"; }),
            "needs Energy among its rewardCurrencies: the celebration counts that");
        Need(!set.spriteSheetName.empty(), "needs a spriteSheetName");
        if (!set.iconName.empty()) NeedSprite(set.iconSpritesheetName, set.iconName);
        for (const auto& id : set.currencyTemplateIds) {
            const CurrencyTemplate* card = config.GetCurrencyById(id);
            Need(!card || card->currencyType == CurrencyType::Cards,
                 "has " + id.str() + ", whose currencyType is not Cards");
        }
    }
}
