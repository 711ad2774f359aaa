#include <gtest/gtest.h>

#include "model/PlayerHelper.h"
#include "model/PlayerService.h"
#include "schema/ads.h"
#include "schema/config.h"
#include "schema/currency_types.h"
#include "schema/land_progress.h"
#include "schema/lands.h"
#include "schema/profiles.h"
#include "schema/progress.h"
#include "schema/social.h"
#include "schema/tribe.h"
#include "tests/model/Records.h"

namespace {

TEST(PlayerRules, AProfileShowsLiveBalancesOrOneFrozen) {
    auto player = FromJson<PlayerTO>(R"({"playerId": "me", "coreInfo": {
        "playerName": "Anna", "peaceShieldEndTime": 5, "activePets": [{"petId": "cat"}],
        "currencies": [{"currencyTemplateId": "Stars", "amount": 7}, {"currencyTemplateId": "Spins", "amount": 1}]}})");
    const auto live = player->ToPlayerInfoTO();
    const auto frozen = PlayerService::CreatePlayerInfoWithCloneCurrency(*player, "Stars");
    const auto unknown = PlayerService::CreatePlayerInfoWithCloneCurrency(*player, "Coins");
    PlayerCurrencyService().TopUpCurrency(*player->coreInfo, Amounts("Stars 1, Coins 2"));
    EXPECT_EQ(TextOf(live->currencies), "Stars 8, Spins 1, Coins 2");
    EXPECT_EQ(TextOf(frozen->currencies), "Stars 7");
    EXPECT_EQ(TextOf(unknown->currencies), "");
    EXPECT_EQ(protobuf::ToJson(*unknown), R"({"playerId": "me", "playerName": "Anna"})");  // no tribe, pet or shield

    player->coreInfo->playerTribeInfo = FromJson<PlayerTribeInfo>(R"({"tribeName": "Gulls", "tribeIcon": "gull"})");
    EXPECT_EQ(player->ToPlayerInfoTO()->tribeName, "Gulls");
}

TEST(PlayerRules, WhoPays) {
    const char* const conditions =
        R"({"root": {"adsRemoveConditions": [{"countryCode": "BE", "minSpentUSDCents": 500},
                                            {"countryCode": "GLOBAL", "minSpentUSDCents": 100}]}})";
    const char* const none = "{}";
    const struct {
        const char* config;
        const char* country;
        double spent;
        bool byCountry, atAll;
    } cases[] = {
        {conditions, "BE", 5.00, false, true}, {conditions, "BE", 5.01, true, true},
        {conditions, "BD", 1.00, false, true}, {conditions, "BD", 1.01, true, true},
        {conditions, "BD", 0, false, false},   {none, "BE", 0.01, true, true},
        {none, "BE", 0, false, false},         {conditions, "BE", 5.004, false, true},
    };
    for (const auto& row : cases) {
        SCOPED_TRACE(std::string(row.country) + " " + std::to_string(row.spent));
        auto player = FromJson<PlayerTO>(std::string(R"({"gameData": {"countryCode": ")") + row.country + R"("}})");
        player->stats.Ensure().totalUSDSpent = row.spent;
        auto config = FromJson<GameConfig>(row.config);
        EXPECT_EQ(PlayerService::IsPayUser(*player, *config, true), row.byCountry);
        EXPECT_EQ(PlayerService::IsPayUser(*player, *config, false), row.atAll);
        EXPECT_EQ(PlayerService::ShouldShowAdPool(*player, *config), !row.byCountry);
        config->root.Ensure().adsPoolConfig.Ensure().disableAdsPoolForPaidUser = true;
        EXPECT_FALSE(PlayerService::ShouldShowAdPool(*player, *config));
    }
}

TEST(PlayerRules, ChestsAreTakenAsLongAsThereAreSome) {
    const auto config = FromJson<GameConfig>(R"({"chests": [{"chestId": "gold"}, {"chestId": "wood"}]})");
    auto gameData = FromJson<PlayerGameDataTO>(R"({"rewardChests": [{"chestId": "wood", "numberOfFreeOpenings": 2},
        {"chestId": "retired", "numberOfFreeOpenings": 1}, {"chestId": "gold", "numberOfFreeOpenings": 1}]})");
    using Ids = std::vector<std::string>;
    EXPECT_EQ(PlayerService::CollateUnclaimedChests(*gameData, *config), (Ids{"wood", "wood", "gold"}));
    PlayerService::RemoveChests(*gameData, Ids{"gold", "gold", "wood", "silver"});
    EXPECT_EQ(PlayerService::CollateUnclaimedChests(*gameData, *config), Ids{"wood"});
    EXPECT_EQ(gameData->rewardChests.Find("gold")->numberOfFreeOpenings, 0);
}

TEST(PlayerRules, AdvertsForACurrency) {
    const auto config = FromJson<GameConfig>(R"({
        "adsWatchingProducts": [{"id": "energy", "currencyAdRewardId": "energy", "currencyType": "Energy"},
                                {"id": "spins", "currencyAdRewardId": "spins", "currencyType": "Spins", "disableForPaidUser": true}],
        "currencyAdRewards": [{"id": "energy", "minSecondsBetweenClaims": 4000000, "maxCurrencyAmount": 3}, {"id": "spins"}]})");
    constexpr int64_t kWait = 4'000'000'000, kNow = 5'000'000'000;  // more than 32 bits hold
    const struct {
        int64_t lastClaimed;
        int amount;
        bool available;
    } cases[] = {{kNow - kWait, 3, false}, {kNow - kWait - 1, 3, true}, {kNow, 2, true}, {kNow, 3, false}};
    for (const auto& row : cases) {
        SCOPED_TRACE(std::to_string(row.lastClaimed) + " " + std::to_string(row.amount));
        auto player = FromJson<PlayerTO>(R"({"gameData": {"adRewardsInfo": [{"id": "energy"}]}, "stats": {}})");
        CurrencyAdRewardInfo& claimed = *player->gameData->adRewardsInfo.Find("energy");
        claimed.lastClaimed = row.lastClaimed;
        claimed.amount = row.amount;
        const auto isAvailable = [&](CurrencyType type) {
            return PlayerService::DoesPlayerHaveAdWatchProductsAvailableWithCurrency(*player, *config, kNow, type);
        };
        EXPECT_EQ(isAvailable(CurrencyType::Energy), row.available);
        EXPECT_TRUE(isAvailable(CurrencyType::Spins));
        player->stats->totalUSDSpent = 1;
        EXPECT_FALSE(isAvailable(CurrencyType::Spins));
    }
}

TEST(PlayerRules, TheChosenColoursOfTheBoardAreShownOnceUnlocked) {
    const auto config = FromJson<GameConfig>(R"({"landGridColorsSetTemplates": [
        {"id": 7, "unlockLevel": 9}, {"id": 5, "unlockLevel": 2}, {"id": 6, "unlockLevel": 4}]})");
    const struct {
        int land, chosen, shown;
    } cases[] = {{1, 5, 0}, {3, 0, 5}, {8, 5, 5}, {8, 7, 6}, {9, 6, 6}, {9, 99, 7}};
    for (const auto& [land, chosen, shown] : cases) {
        PlayerCoreTO core;
        core.landProgress.Ensure().landNumber = land;
        core.landGridColorsSetId = chosen;
        const LandGridColorsSetTemplate* colours = PlayerService::GetSelectedColorSet(core, *config);
        EXPECT_EQ(colours ? colours->id : 0, shown) << chosen << " on land " << land;
    }
}

TEST(PlayerRules, InterstitialsComeLaterForTheTestGroup) {
    auto config = FromJson<GameConfig>(R"({
        "abTests": [{"abTestId": "a", "enable": true, "abTestType": "LandsToCompleteBeforeShowingInterstitialAds"}],
        "root": {"abTestConfig": {"controlGroupNo": 1, "testGroupNo": 2}, "landsToCompleteBeforeShowingInterstitialAds": 3,
                 "abTestLandsToCompleteBeforeShowingInterstitialAds": 30}})");
    const auto landsBefore = [&](int group) {
        PlayerCoreTO core;
        core.abTestGroupNo = group;
        return PlayerService::GetNumberOfLandsBeforeShowingInterstitial(core, *config);
    };
    EXPECT_EQ(landsBefore(0), 3);
    EXPECT_EQ(landsBefore(1), 3);
    EXPECT_EQ(landsBefore(2), 30);
    EXPECT_EQ(landsBefore(3), 3);
    config->root->abTestConfig = nullptr;
    EXPECT_EQ(landsBefore(0), 3) << "without groups nobody is tested";
}

TEST(PlayerRules, GatesOpenOnTheirLand) {
    auto config = FromJson<GameConfig>(R"({"root": {
        "newPlayerConfig": {"levelThatAdPoolUnlocks": 1, "levelThatWheelUnlocks": 2, "levelThatPetsUnlocks": 3,
            "levelThatChestsAndCardsUnlock": 4, "levelThatFriendsUnlocks": 5, "levelThatLeaderboardUnlocks": 6,
            "levelThatPeaceShieldUnlocks": 7, "levelThatSlotsUnlocks": 8},
        "socialGiftConfig": {"requiredLandLevel": 9}, "tribeConfig": {"requiredLandLevel": 10},
        "inventoryConfig": {"landRequired": 11}, "dailyLoginConfig": {"levelThatDailyLoginUnlock": 12},
        "levelThatWorldMapUnlocks": 13, "wheelProperties": {"freeTimePeriodHour": 800}}})");
    using namespace PlayerHelper;
    // The first one opens on land 1, the second on land 2, and so on.
    const auto gates = {IsAdPoolUnlocked,      IsWheelUnlocked,       IsPetsUnlocked,
                        AreChestsUnlocked,     IsFriendsUnlocked,     IsLeaderboardUnlocked,
                        IsPeaceShieldUnlocked, IsSlotMachineUnlocked, IsSocialGiftsUnlocked,
                        IsTribesUnlocked,      IsInventoryUnlocked,   HasPlayerUnlockedDailyRewards,
                        IsWorldMapUnlocked};
    auto player = FromJson<PlayerTO>(R"({"coreInfo": {"playerTribeInfo": {"tribeId": "gulls"}}, "gameData": {}})");
    for (int land = 0; land <= 13; ++land) {
        player->coreInfo->landProgress.Ensure().landNumber = land;
        int open = 0;
        for (const auto gate : gates) open += gate(*player->coreInfo, *config) ? 1 : 0;
        EXPECT_EQ(open, land);
        EXPECT_EQ(gates.begin()[std::max(land - 1, 0)](*player->coreInfo, *config), land > 0) << land;
        EXPECT_EQ(IsPlayerInTribe(*player->coreInfo, *config), land >= 10);
        EXPECT_EQ(IsFreeWheelSpinAvailable(*player, *config, 2'880'000'000), land >= 2);  // 800 hours: beyond 32 bits
        EXPECT_FALSE(IsFreeWheelSpinAvailable(*player, *config, 2'879'999'999));
    }
}

}  // namespace
