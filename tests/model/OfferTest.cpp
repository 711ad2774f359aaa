#include "config/Products.h"
#include "model/BundleInfoTO.h"
#include "schema/audit_types.h"
#include "schema/land_progress.h"
#include "schema/progress.h"
#include "schema/shop.h"
#include "shop/ShopHelper.h"
#include "shop/bundles/AvailableBundles.h"
#include "tests/model/ActionsTest.h"

namespace {

const char* const kConfig = R"({
    "root": {"newPlayerConfig": {"levelThatChestsAndCardsUnlock": 5}},
    "inGameProducts": [{"id": "bolts", "currencyType": "Energy", "cost": {"currencyTemplateId": "Premium", "amount": 10}}],
    "productRewardMatrix": [{"id": "bolts", "amount": 40}],
    "bundles": [
        {"iapId": "plain", "availableInShop": true},
        {"iapId": "hidden"},
        {"iapId": "later", "availableInShop": true, "firstAvailableLandNumber": 5},
        {"iapId": "early", "availableInShop": true, "lastAvailableLandNumber": 2},
        {"iapId": "chest", "availableInShop": true},
        {"iapId": "once", "availableInShop": true, "maxPurchases": 1}, {"iapId": "thrice", "maxPurchases": 3,
         "schedule": {"startTime": "01/01/2000 00:00:00", "endTime": "01/01/2100 00:00:00"}},
        {"iapId": "second", "availableInShop": true, "requiredPurchases": ["once"]},
        {"iapId": "next", "availableInShop": true, "firstAvailableLandNumber": 9,
         "availableAfterPurchaseWithoutAnyLimit": "once", "availableAfterPurchaseCooldownMins": 3000000},
        {"iapId": "empty", "availableInShop": true},
        {"iapId": "hour", "availableInShop": true, "bundleTimeLimitMins": 60,
         "limitedBundleBetweenAvailableCooldownMins": 30,
         "schedule": {"startTime": "01/01/2000 00:00:00", "endTime": "01/01/2100 00:00:00"}}],
    "bundleProductsMatrix": [
        {"iapIdAndLandOrder": "plain-1"}, {"iapIdAndLandOrder": "hidden-1"}, {"iapIdAndLandOrder": "later-1"},
        {"iapIdAndLandOrder": "early-1"}, {"iapIdAndLandOrder": "chest-1", "gachaIds": ["gold"]},
        {"iapIdAndLandOrder": "once-1"}, {"iapIdAndLandOrder": "second-1"}, {"iapIdAndLandOrder": "next-1"},
        {"iapIdAndLandOrder": "hour-1"}]})";

struct OfferTest : ActionsTest {
    OfferTest() : ActionsTest(kConfig, R"({"coreInfo": {"landProgress": {"landNumber": 3}}, "gameData": {}})") {}
    std::string Offers() {
        std::string ids;
        for (const BundleProduct* bundle : ShopHelper::GetAllAvailableShopBundles(context)) {
            ids += (ids.empty() ? "" : " ") + bundle->iapId.str();
        }
        return ids;
    }
    BundleInfoTO& Buy(const char* id, int64_t time) {
        auto info = FromJson<BundleInfoTO>(R"({"state": 2, "numPurchases": 1})");
        info->lastPurchaseTime = time;
        context.player->gameData->bundles.Put(id, info);
        return *info;
    }
};

}  // namespace

TEST_F(OfferTest, EachLandAndPurchaseHasItsOffers) {
    EXPECT_EQ(Offers(), "plain once hour");
    context.player->coreInfo->landProgress->landNumber = 2;
    EXPECT_EQ(Offers(), "plain early once hour");
    context.player->coreInfo->landProgress->landNumber = 5;
    EXPECT_EQ(Offers(), "plain later chest once hour");
    Buy("once", Now());
    EXPECT_EQ(Offers(), "plain later chest second hour");
    Buy("once", Now() - 3'000'001 * 60'000LL);  // more than 32 bits hold
    EXPECT_EQ(Offers(), "plain later chest second next hour");
}

TEST_F(OfferTest, SaysHowOftenItIsStillThere) {
    const BundleProduct& thrice = *context.Config().GetBundleById("thrice");
    Buy("thrice", Now());
    EXPECT_EQ(ShopHelper::GetRemainingPurchases(context, thrice), 2);
    Buy("thrice", 1);  // before it came again
    EXPECT_EQ(ShopHelper::GetRemainingPurchases(context, thrice), 3);
    for (const int left : {2, 1}) {
        RecordBundlePurchase(*context.player, thrice, context.Config(), Now());
        EXPECT_EQ(ShopHelper::GetRemainingPurchases(context, thrice), left);
    }
}

TEST_F(OfferTest, ALimitedOfferEndsAndComesBackAfterAPause) {
    const BundleProduct& hour = *context.Config().GetBundleById("hour");
    EXPECT_LE(ShopHelper::GetTimeToBundleEndMS(context, hour), 3'600'000);
    EXPECT_GT(ShopHelper::GetTimeToBundleEndMS(context, hour), 3'500'000);
    BundleInfoTO& info = Buy("hour", Now());
    EXPECT_TRUE(ShopHelper::IsBundleAvailable(context, hour));
    EXPECT_EQ(info.availableUntilTime, Now() + 3'600'000);
    info.availableUntilTime = Now() - 60'000;
    EXPECT_FALSE(ShopHelper::IsBundleAvailable(context, hour));
    info.availableUntilTime = Now() - 31 * 60'000;
    EXPECT_TRUE(ShopHelper::IsBundleAvailable(context, hour));
}

TEST_F(OfferTest, SeveralAtOnceCostAndBringSoManyTimesAsMuch) {
    context.playerCurrencyService->TopUpCurrency(*context.player->coreInfo, Amounts("Premium 45"));
    const InGameProduct& bolts = *context.Config().GetInGameProductById("bolts");
    const auto buy = [&](int amount) {
        return ShopHelper::PurchaseInGameProduct(context, bolts, ProductLocation::Shop, amount);
    };
    EXPECT_TRUE(buy(3));
    EXPECT_EQ(Balances(), "Premium 15, Energy 120");
    ExpectNoChange("too many, or none", [&] { EXPECT_FALSE(buy(2) || buy(0)); });
    EXPECT_TRUE(buy(1));
    EXPECT_EQ(Balances(), "Premium 5, Energy 160");
}
