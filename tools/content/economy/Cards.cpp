#include <sstream>

#include "Economy.h"
#include "codec/Codec.h"
#include "schema/chests.h"
#include "schema/currency.h"
#include "schema/currency_types.h"

namespace {

void AddSet(Economy& economy, const std::string& id, Json row, const Json& stars) {
    CardSetTemplate& set = AddRow(economy.config.cardSets, &CardSetTemplate::cardSetId, id);
    set.unlockLevel = economy.Land(row.at("fromLand"));
    row.erase("fromLand");
    Fill(set, {{"rewardCurrencies", row}});
    set.spriteSheetName = "CardSet" + id.substr(2);
    set.iconSpritesheetName = "CardSets";
    set.iconName = id;
    int number = 0;
    for (const int starsOfCard : stars) {
        const std::string card = id + "_" + std::to_string(++number) + "_" + std::to_string(starsOfCard) + "star";
        CurrencyTemplate& currency = AddRow(economy.config.currencies, &CurrencyTemplate::id, card);
        currency.iconName = card;
        currency.currencyType = CurrencyType::Cards;
        currency.rarity = static_cast<CurrencyRarity>(starsOfCard - 1);
        currency.requiredLandNumber = set.unlockLevel;
        set.currencyTemplateIds.push_back(card);
    }
}

void AddPool(const Economy& economy, ChestTemplate& chest, const std::string& rarities, int amount,
             const Json& weights) {
    ChestItemPool& pool = chest.pools.Add();
    pool.poolName = rarities;
    pool.numOfItems = amount;
    std::istringstream named(rarities);
    for (std::string rarity; named >> rarity;) {
        if (!weights.contains(rarity)) throw std::runtime_error("pools: there is no rarity " + rarity);
    }
    for (const CurrencyTemplate& card : economy.config.currencies) {
        const std::string rarity = protobuf::NameOf(card.rarity);
        if (card.currencyType != CurrencyType::Cards ||
            (" " + rarities + " ").find(" " + rarity + " ") == rarities.npos)
            continue;
        ChestItem& item = pool.itemPool.Add();
        item.weight = weights.at(rarity);
        item.amount = 1;
        item.itemCurrencyTemplateId = card.id;
    }
}

}  // namespace

void AddCards(Economy& economy, const Json& cards) {
    ForEach(cards.at("sets"),
            [&](const std::string& id, const Json& row) { AddSet(economy, id, row, cards.at("stars")); });

    ForEach(cards.at("chests"), [&](const std::string& id, Json row) {
        ChestTemplate& chest = AddRow(economy.config.chests, &ChestTemplate::chestId, id);
        chest.shopSpriteName = id + "_chest_closed";
        for (const auto& [rarities, amount] : row.at("pools").items()) {
            AddPool(economy, chest, rarities, amount, cards.at("weights"));
        }
        row.erase("pools");
        if (row.contains("price")) {
            const Json price = row["price"];
            row.erase("price");
            chest.availableInShop = true;
            chest.shopOrder = static_cast<int>(economy.config.chests.size());
            const bool grows = price.contains("worth");
            for (int land = 1; land <= (grows ? economy.lands : 1); ++land) {
                Fill(AddRow(economy.config.chestLevelMatrix, &ChestLevelMatrix::chestIdAndLandOrder,
                            id + "-" + std::to_string(land)),
                     {{"cost", grows ? Json{{"Standard", economy.Coins(price["worth"].get<double>(), land)}} : price}});
            }
        }
        Fill(chest, row);
    });
}
