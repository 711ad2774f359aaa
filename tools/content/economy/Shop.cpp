#include "schema/shop.h"
#include "Economy.h"
#include "schema/ads.h"
#include "schema/currency.h"

namespace {

// Takes {"Spins": 10} or {"worth": 80} out of what is written for a product or an advert.
struct Goods {
    std::string currency = "Standard";
    double amount = 0;
    bool grows = false;  // coins, by land

    Goods(const Economy& economy, Json& row) {
        for (const auto& [name, value] : row.items()) {
            if (!economy.config.currencies.Contains(name) && name != "worth") continue;
            grows = name == "worth";
            if (!grows) currency = name;
            At(name, [&] {
                if (!value.is_number() || value <= 0) throw std::runtime_error("should be a number above 0");
                amount = grows ? value.get<double>() : static_cast<double>(Whole(value));
            });
            row.erase(name);
            return;
        }
        throw std::runtime_error("gives none of the currencies that there are");
    }

    CurrencyType TypeIn(const Economy& economy) const { return economy.config.currencies.Find(currency)->currencyType; }

    // Calls with the key of each row of a matrix whose keys are the id, or land and id, and the amount.
    template <class Add>
    void ForEachRow(const Economy& economy, const std::string& id, Add&& add) const {
        if (!grows) return add(id, static_cast<int64_t>(amount));
        for (int land = 1; land <= economy.lands; ++land) {
            add(std::to_string(land) + "-" + id, economy.Coins(amount, land));
        }
    }
};

template <class Product>
void AddGoods(Economy& economy, Product& product, const std::string& id, Json row) {
    const Goods goods(economy, row);
    product.name = goods.currency;
    product.currencyType = goods.TypeIn(economy);
    product.rewardDynamicByLandOrder = goods.grows;
    goods.ForEachRow(economy, id, [&](const std::string& key, int64_t amount) {
        AddRow(economy.config.productRewardMatrix, &ProductRewardAmount::id, key).amount = amount;
    });
    Fill(product, row);
}

}  // namespace

std::string StoreId(const Economy& economy, const std::string& id) {
    return economy.config.root->iapConfig->packageName.str() + "." + id;
}

void AddShop(Economy& economy, const Json& shop) {
    ForEach(shop.at("money"), [&](const std::string& name, Json row) {
        const std::string id = StoreId(economy, name);
        IAPProduct& product = AddRow(economy.config.products, &IAPProduct::iapId, id);
        product.isConsumable = true;
        At("cost, in cents", [&] { product.usdPrice = static_cast<int>(Whole(row.at("cost"))); });
        row.erase("cost");
        if (row.contains("name")) return Fill(product, row);  // what it gives is up to the event that sells it
        AddGoods(economy, product, id, row);
    });
    const auto addInGame = [&](auto& table, const char* currency, const Json& products) {
        ForEach(products, [&](const std::string& id, Json row) {
            InGameProduct& product = AddRow(table, &InGameProduct::id, id);
            product.sortOrder = static_cast<int>(table.size());
            row["cost"] = {{currency, row.at("cost")}};
            AddGoods(economy, product, id, row);
        });
    };
    addInGame(economy.config.inGameProducts, "Premium", shop.at("gems"));
    addInGame(economy.config.tribeMarketProducts, "TribeCoin", shop.at("tribe"));
}

void AddAdverts(Economy& economy, const Json& adverts) {
    ForEach(adverts, [&](const std::string& id, Json row) {
        const Goods goods(economy, row);
        if (row.contains("shop")) {  // the shop's entry has the id of what it pays
            AdsWatchingProduct& product = AddRow(economy.config.adsWatchingProducts, &AdsWatchingProduct::id, id);
            product.currencyAdRewardId = id;
            product.currencyType = goods.TypeIn(economy);
            product.availableInShop = true;
            product.disableForPaidUser = false;
            product.spriteName = row.value("spriteName", "");
            Fill(product, row["shop"]);
            row.erase("shop");
        }
        const int64_t needed = row.value("pool", 0);
        row.erase("pool");
        CurrencyAdReward& reward = AddRow(economy.config.currencyAdRewards, &CurrencyAdReward::id, id);
        reward.currencyType = goods.TypeIn(economy);
        reward.rewardDynamicByLandOrder = goods.grows;
        reward.minSecondsBetweenClaims = static_cast<int>(row.value("hours", 0.0) * 3600);
        row.erase("hours");
        Fill(reward, row);
        goods.ForEachRow(economy, id, [&](const std::string& key, int64_t amount) {
            CurrencyAdRewardMatrix& paid =
                AddRow(economy.config.currencyAdRewardMatrix, &CurrencyAdRewardMatrix::landOrderAndCurrencyAdId, key);
            paid.rewardAmount = amount;
            paid.requiredAmount = needed;
        });
    });
}
