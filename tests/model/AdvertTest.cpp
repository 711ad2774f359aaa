#include "schema/land_progress.h"
#include "schema/progress.h"
#include "services/StandIns.h"
#include "shop/OccasionalAdvert.h"
#include "shop/VideoRewardsService.h"
#include "tests/model/ActionsTest.h"

namespace {

constexpr int64_t kDay = 86'400'000;

const char* const kConfig = R"({
    "root": {"maxAdsInPool": 2, "adPoolIdsMatrix": [{"landOrder": 9, "adPoolIds": ["far"]}, {"landOrder": 1, "adPoolIds": ["coins", "gems", "wood"]}],
             "iapPlayerAdPoolIdsMatrix": [{"landOrder": 5, "adPoolIds": ["gems"]}]},
    "currencyAdRewards": [{"id": "coins", "currencyType": "Standard", "rewardDynamicByLandOrder": true},
                          {"id": "gems", "currencyType": "Premium", "maxCurrencyAmount": 150, "minSecondsBetweenClaims": 60},
                          {"id": "wood", "currencyType": "AdChestReward", "chestIds": ["wood", "gold"], "maxCurrencyAmount": 2}],
    "currencyAdRewardMatrix": [{"landOrderAndCurrencyAdId": "1-coins", "rewardAmount": 10, "requiredAmount": 10},
                               {"landOrderAndCurrencyAdId": "5-coins", "rewardAmount": 50, "requiredAmount": 10},
                               {"landOrderAndCurrencyAdId": "gems", "rewardAmount": 100, "requiredAmount": 10},
                               {"landOrderAndCurrencyAdId": "wood", "rewardAmount": 3, "requiredAmount": 10}],
    "adsWatchingProducts": [{"id": "gems", "currencyAdRewardId": "gems", "firstAvailableLandNumber": 7}]})";

struct AdvertTest : ActionsTest {
    AdvertTest()
        : ActionsTest(kConfig, R"({"coreInfo": {"landProgress": {"landNumber": 7}}, "stats": {}, "gameData": {
              "adsInfo": {"landNumberToday": 7}, "adRewardsInfo": [{"id": "coins"}, {"id": "gems"}, {"id": "wood"}]}})") {
    }
    std::string Pool() const {
        std::string ids;
        for (const auto& id : player.gameData->adsInfo->adsInPool) ids += id.str() + " ";
        return ids + std::to_string(player.gameData->adsInfo->currentAdPoolIndex);
    }
    VideoRewardsService& adverts = *context.videoRewardsService;
    PlayerTO& player = *context.player;
};

}  // namespace

TEST_F(AdvertTest, PayWhatTheLandSaysUpToACap) {
    const struct {
        const char *before, *reward, *after;
    } cases[] = {{"Standard 5", "coins", "Standard 55"},
                 {"Premium 0", "gems", "Premium 100"},
                 {"Premium 120", "gems", "Premium 150"},
                 {"Premium 200", "gems", "Premium 200"},
                 {"Standard 5", "none", "Standard 5"}};
    for (const auto& [before, reward, after] : cases) {
        SCOPED_TRACE(std::string(before) + " " + reward);
        player.coreInfo->currencies.Clear();
        context.playerCurrencyService->TopUpCurrency(*player.coreInfo, Amounts(before));
        adverts.OnRewarded(reward);
        EXPECT_EQ(Balances(), after);
        EXPECT_EQ(Heard().size(), std::string_view(reward) == "none" ? 0u : 1u);
    }
    EXPECT_EQ(player.gameData->adRewardsInfo.Find("gems")->amount, 3) << "one that paid nothing counts as well";
    player.coreInfo->landProgress->landNumber = 4;
    EXPECT_EQ(adverts.GetAdRewardMatrix(player, "coins")->rewardAmount, 10);
    player.coreInfo->landProgress->landNumber = 0;
    EXPECT_EQ(adverts.GetAdRewardMatrix(player, "coins"), nullptr);
}

TEST_F(AdvertTest, ChestsAreOpenedForThem) {
    adverts.OnRewarded("wood");
    EXPECT_EQ(player.gameData->rewardChests.Find("wood")->numberOfFreeOpenings, 2);
    EXPECT_EQ(player.gameData->rewardChests.Find("gold")->numberOfFreeOpenings, 2);
    EXPECT_EQ(Balances(), "AdChestReward 0");
    const auto heard = Heard();
    ASSERT_EQ(heard.size(), 1u);
    EXPECT_NE(heard[0].find(R"("currenciesAfter": [{"currencyTemplateId": "AdChestReward", "amount": 4}])"),
              std::string::npos)
        << heard[0];
}

TEST_F(AdvertTest, AreOfferedNowAndThen) {
    CurrencyAdRewardInfo& claims = *player.gameData->adRewardsInfo.Find("gems");
    claims.lastClaimed = Now() - 30'000;
    EXPECT_FALSE(adverts.IsAdRewardAvailable("gems"));
    claims.lastClaimed = Now() - 61'000;
    EXPECT_TRUE(adverts.IsAdRewardAvailable("gems"));
    claims.amount = 150;
    EXPECT_TRUE(adverts.IsAdRewardAvailable("gems")) << "what was counted before the pause says nothing";
    adverts.OnRewarded("gems");
    EXPECT_EQ(claims.amount, 1);
    EXPECT_FALSE(adverts.IsAdRewardAvailable("gems"));
    player.gameData->adRewardsInfo.Erase("gems");
    EXPECT_TRUE(adverts.IsAdRewardAvailable("gems"));
    player.coreInfo->landProgress->landNumber = 6;
    EXPECT_FALSE(adverts.IsAdRewardAvailable("gems"));
    EXPECT_FALSE(adverts.IsAdRewardAvailable("none"));
}

TEST_F(AdvertTest, TheyKnowThePlayerAsNotificationsDo) {
    const auto& adverts = dynamic_cast<const StandInAdverts&>(*context.outsideServices->adverts).Told();
    const auto& notifications =
        dynamic_cast<const StandInPushNotifications&>(*context.outsideServices->pushNotifications).Told();
    EXPECT_TRUE(std::ranges::any_of(adverts, [](auto& line) { return line.ends_with(" tracking"); }));
    EXPECT_EQ(std::ranges::count(notifications, "SetConsent yes"), 1);
}

TEST_F(AdvertTest, ThoseThatComeByThemselvesSpareWhoPaysOrWatchesOthers) {
    RootConfig& root = *const_cast<GameConfig&>(context.Config()).root;
    root.landsToCompleteBeforeShowingInterstitialAds = 6;
    root.requiredAverageAdsWatchPerActiveDaysToRemoveInterstitials = 2;
    player.coreInfo->activeDays = 3;
    const struct {
        int land, watched;
        double spentUSD;
        bool isDue;
    } cases[] = {{7, 0, 0, true}, {6, 0, 0, false}, {7, 5, 0, true}, {7, 6, 0, false}, {7, 0, 0.99, false}};
    for (const auto& row : cases) {
        player.coreInfo->landProgress->landNumber = row.land;
        player.coreInfo->stats.Ensure("WatchAd", &StatCount::statId).count = row.watched;
        player.stats->totalUSDSpent = row.spentUSD;
        EXPECT_EQ(OccasionalAdvert::IsDue(context), row.isDue) << row.land << " " << row.watched << " " << row.spentUSD;
    }
}

TEST_F(AdvertTest, NoneComesByItselfTwiceInARow) {
    const_cast<GameConfig&>(context.Config()).root->requiredAverageAdsWatchPerActiveDaysToRemoveInterstitials = 2;
    auto& network = dynamic_cast<StandInAdverts&>(*context.outsideServices->adverts);
    network.answer = ServiceResult::Success;
    network.Load(Advert::Interstitial, {});
    run.Advance(1);
    OccasionalAdvert advert;
    std::string shown;
    for (int occasion = 0; occasion < 5; ++occasion) {
        const auto count = [&] { return std::ranges::count(network.Told(), "Show Interstitial"); };
        const auto before = count();
        advert.MayShow(context, occasion == 2 ? 0 : 100, "Quest");
        run.Advance(1);
        shown += count() > before ? '!' : '.';
    }
    EXPECT_EQ(shown, "!..!.");
}

TEST_F(AdvertTest, PointsBringThemIntoThePool) {
    player.gameData->adsInfo->currentAdPoolIndex = 2;
    adverts.UpdateAdPool(player, 9);
    EXPECT_EQ(Pool(), "2");
    adverts.UpdateAdPool(player, 35);
    EXPECT_EQ(Pool(), "wood coins 1") << "there is room for two";
    EXPECT_EQ(player.gameData->adsInfo->standardCurrencySpentOnAdsToday, 20);
    player.gameData->adsInfo->adsInPool.clear();
    adverts.UpdateAdPool(player, 36);
    EXPECT_EQ(Pool(), "gems 2");
    EXPECT_EQ(player.gameData->dailyData->standardCurrencyEarnedToday, 36);

    player.gameData->dailyData->lastResetTime = Now() - 3 * kDay - 1000;
    run.Advance(61);
    EXPECT_EQ(Pool(), "0");
    EXPECT_EQ(player.gameData->dailyData->standardCurrencyEarnedToday, 0);
    EXPECT_GT(adverts.GetTimeUntilAdPoolEndMS(*context.serverTime), 0);

    player.gameData->adsInfo->hasIAPToday = true;
    player.gameData->adsInfo->landNumberToday = 1;  // below every row: the first
    adverts.UpdateAdPool(player, 10);
    EXPECT_EQ(Pool(), "gems 0");
}

TEST_F(AdvertTest, AWatchedOneLeavesThePoolAndTheNextComes) {
    adverts.UpdateAdPool(player, 35);
    ASSERT_EQ(Pool(), "coins gems 2") << "the third is earned, and there is no room";
    adverts.OnRewarded("gems");
    EXPECT_EQ(Pool(), "coins wood 0");
    adverts.OnRewarded("gems");
    EXPECT_EQ(Pool(), "coins wood 0") << "it was of the shop";
}

TEST_F(AdvertTest, MergesAreRolledInAdvance) {
    auto& outcomes = player.gameData->mergeGainAdsCurrencySuccesses;
    outcomes = {1};
    const_cast<RootConfig&>(*context.Config().root).adsPoolConfig = FromJson<AdsPoolConfig>(
        R"({"numberOfGainAdsCurrencyResultsToStore": 3, "percentageChanceOfGainAdsCurrencyOnMerge": 100})");
    int answers = 0;
    for (int i = 0; i < 2; ++i) {  // the second finds the first under way
        adverts.RefreshAdPoolSuccessesCache(Action::Unowned([&answers] { ++answers; }));
    }
    run.Advance(5);
    EXPECT_EQ(answers, 1);
    EXPECT_EQ(outcomes, (std::vector<uint8_t>{1, 1, 1, 1}));
}
