// Several things for less, and how much less: players are told what the shop asks for the same things.
#include <limits>

#include "Economy.h"
#include "schema/chests.h"
#include "schema/currency.h"
#include "schema/shop.h"

namespace {

// What something costs on a land, bought in packs: at the rate of the smallest one that holds it all, or else of the
// largest. What is in no pack is free, as nobody could say what is saved.
class Packs {
public:
    void Add(int64_t amount, double price) { prices[static_cast<double>(amount)] = price; }
    double PriceOf(double amount) const {
        if (prices.empty()) return 0;
        auto pack = prices.lower_bound(amount);
        if (pack == prices.end()) --pack;
        return amount * pack->second / pack->first;
    }

private:
    std::map<double, double> prices;  // by what they hold
};

double PriceInGems(const GameConfig& config, const CurrencyAmount& thing, int land) {
    if (thing.currencyTemplateId == "Premium") return static_cast<double>(thing.amount);
    Packs packs;
    for (const InGameProduct& product : config.inGameProducts) {
        if (product.name != thing.currencyTemplateId) continue;
        packs.Add(product.GetRewardAmount(land, config), static_cast<double>(product.cost->amount));
    }
    return packs.PriceOf(static_cast<double>(thing.amount));
}

int PriceInShop(const GameConfig& config, const BundleProductMatrix& holds, int land) {
    double gems = 0;
    for (const CurrencyAmount& thing : holds.currencies) gems += PriceInGems(config, thing, land);
    for (const protobuf::Str& chest : holds.gachaIds) {
        const ChestLevelMatrix* price = config.GetChestRewardMatrix(chest, land);
        if (!price) continue;
        for (const CurrencyAmount& part : price->cost) gems += PriceInGems(config, part, land);
    }
    Packs packs;
    for (const IAPProduct& product : config.products) {
        if (product.name != "Premium" || !product.availableInShop) continue;
        packs.Add(product.GetRewardAmount(land, config), product.usdPrice);
    }
    return static_cast<int>(packs.PriceOf(gems));
}

void AddForGems(Economy& economy, const std::string& id, const Json& row) {
    NeedOnly(row, {"cost", "holds", "gachaIds"});
    InGameCurrencyBundleProduct& bundle = AddRow(economy.config.inGameBundles, &InGameCurrencyBundleProduct::id, id);
    if (row.contains("cost")) Fill(bundle, {{"cost", row["cost"]}});
    Json contents = {{"currencies", row.at("holds")}};
    if (row.contains("gachaIds")) contents["gachaIds"] = row["gachaIds"];
    Fill(AddRow(economy.config.bundleProductsMatrix, &BundleProductMatrix::iapIdAndLandOrder, id + "-1"), contents);
}

void AddForMoney(Economy& economy, const std::string& name, const Json& all, Json row) {
    const std::string id = StoreId(economy, name);
    Json contents = {{"currencies", row.at("holds")}};
    if (row.contains("gachaIds")) contents["gachaIds"] = row["gachaIds"];
    row.erase("holds");
    row.erase("gachaIds");
    BundleProduct& bundle = AddRow(economy.config.bundles, &BundleProduct::iapId, id);
    bundle.name = name;
    Fill(bundle, all);
    Fill(bundle, row);

    const bool grows = contents["currencies"].contains("worth");
    const double worth = contents["currencies"].value("worth", 0.0);
    contents["currencies"].erase("worth");
    int price = std::numeric_limits<int>::max();  // on the land where it is lowest: coins are round numbers
    for (int land = 1; land <= (grows ? economy.lands : 1); ++land) {
        if (grows) contents["currencies"]["Standard"] = economy.Coins(worth, land);
        BundleProductMatrix& holds = AddRow(economy.config.bundleProductsMatrix,
                                            &BundleProductMatrix::iapIdAndLandOrder, id + "-" + std::to_string(land));
        Fill(holds, contents);
        price = std::min(price, PriceInShop(economy.config, holds, land));
    }
    bundle.withoutOfferUSDPrice = price;
}

}  // namespace

void AddBundles(Economy& economy, const Json& bundles) {
    ForEach(bundles.at("inGame"), [&](const std::string& id, const Json& row) { AddForGems(economy, id, row); });
    ForEach(bundles.at("bundles"),
            [&](const std::string& name, const Json& row) { AddForMoney(economy, name, bundles.at("all"), row); });
}
