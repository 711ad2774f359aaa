#include "schema/shop.h"
#include "../Checks.h"
#include "config/GameConfigConstants.h"
#include "schema/ads.h"
#include "schema/currency_types.h"
#include "schema/lands.h"

namespace {
constexpr int kLeastPrice = 25;  // in US cents; what costs less was meant in dollars
std::string LeastPrice(int price) {
    return "costs " + std::to_string(price) + " cents: write 199 for 1.99 dollars";
}
}  // namespace

// What a product gives stands in the matrix under its id, or under the land and its id.
CONFIG_CHECK(Products) {
    const auto needAmounts = [&](const std::string& id, bool byLand) {
        const auto need = [&](const std::string& row) {
            Need(config.productRewardMatrix.Contains(row), "gives nothing: add " + row + " to productRewardMatrix");
        };
        if (!byLand) return need(id);
        for (const LandTemplate& land : config.lands) need(std::to_string(land.order) + "-" + id);
    };
    const auto check = [&](std::string_view table, const protobuf::Table<protobuf::Str, InGameProduct>& products) {
        for (const InGameProduct& product : products) {
            At(table, product.id);
            needAmounts(product.id.str(), product.rewardDynamicByLandOrder);
            Need(product.cost && product.cost->amount > 0, "has no cost");
            Need(config.currencies.Contains(product.name.str()),
                 "credits \"" + product.name.str() + "\": set name to a currency");
            NeedSprite(GameConfigConstants::ShopSheetName, product.spriteName);
        }
    };
    check("inGameProducts", config.inGameProducts);
    check("tribeMarketProducts", config.tribeMarketProducts);
    for (const InGameProduct& product : config.tribeMarketProducts) {
        At("tribeMarketProducts", product.id);
        Need(product.maxInventoryInPeriod > 0, "is always sold out: give it a maxInventoryInPeriod");
    }
    for (const IAPProduct& product : config.products) {
        At("products", product.iapId);
        Need(product.usdPrice >= kLeastPrice, LeastPrice(product.usdPrice));
        if (product.name == "PiggyBankProduct") {  // gives what the event's goals say
            NeedSprite(GameConfigConstants::ShopSheetName, product.spriteName);
            continue;
        }
        needAmounts(product.iapId.str(), product.rewardDynamicByLandOrder);
        Need(config.currencies.Contains(product.name.str()),
             "credits \"" + product.name.str() + "\": set name to a currency");
        NeedSprite(GameConfigConstants::ShopSheetName, product.spriteName);
    }
    for (const BundleProduct& bundle : config.bundles) {
        At("bundles", bundle.iapId);
        Need(config.GetBundleProductMatrix(bundle.iapId, std::max(bundle.firstAvailableLandNumber, 1)),
             "is empty on its first land: add it to bundleProductsMatrix");
        if (!bundle.spriteName.empty()) NeedSprite(bundle.spritesheetName, bundle.spriteName);
        if (!bundle.iconSprite.empty()) NeedSprite(GameConfigConstants::ShopSheetName, bundle.iconSprite);
        Need(bundle.usdPrice >= kLeastPrice, LeastPrice(bundle.usdPrice));
        Need(bundle.withoutOfferUSDPrice > bundle.usdPrice, "saves nothing: the shop asks " +
                                                                std::to_string(bundle.withoutOfferUSDPrice) +
                                                                " cents for the same things");
    }
}

CONFIG_CHECK(Adverts) {
    for (const CurrencyAdReward& reward : config.currencyAdRewards) {
        At("currencyAdRewards", reward.id);
        const std::string row = (reward.rewardDynamicByLandOrder ? "1-" : "") + reward.id.str();
        Need(config.currencyAdRewardMatrix.Contains(row) || reward.currencyType == CurrencyType::AdChestReward,
             "pays nothing: add " + row + " to currencyAdRewardMatrix");
        Need(reward.currencyType != CurrencyType::AdChestReward || !reward.chestIds.empty(),
             "opens no chest: name some in chestIds");
        // For other rewards a maxCurrencyAmount would cap the player's balance.
        Need((reward.currencyType == CurrencyType::AdChestReward) == (reward.maxCurrencyAmount > 0),
             "needs a maxCurrencyAmount if it pays chests, and none if not");
        if (!reward.spriteName.empty()) NeedSprite(GameConfigConstants::ShopSheetName, reward.spriteName);
    }
    // Points buy the adverts of a row one after the other; one that costs none would fill the pool at once.
    for (const auto* rows : {&root.adPoolIdsMatrix, &root.iapPlayerAdPoolIdsMatrix}) {
        for (const AdPoolIdsMatrix& row : *rows) {
            AtRoot(rows == &root.adPoolIdsMatrix ? "adPoolIdsMatrix" : "iapPlayerAdPoolIdsMatrix");
            Need(!row.adPoolIds.empty(), "names no adverts for land " + std::to_string(row.landOrder));
            for (const protobuf::Str& id : row.adPoolIds) {
                const CurrencyAdReward* reward = config.GetCurrencyAdRewardById(id);
                const std::string key = (reward && reward->rewardDynamicByLandOrder ? "1-" : "") + id.str();
                const CurrencyAdRewardMatrix* price = config.currencyAdRewardMatrix.Find(key);
                Need(price && price->requiredAmount > 0, "has " + id.str() +
                                                             ", which costs no points: set a requiredAmount for " +
                                                             key + " in currencyAdRewardMatrix");
            }
        }
    }
    for (const AdsWatchingProduct& product : config.adsWatchingProducts) {
        At("adsWatchingProducts", product.id);
        Need(product.id == product.currencyAdRewardId,
             "must have the id of its currencyAdRewardId: the reward is found by it");
    }
}
