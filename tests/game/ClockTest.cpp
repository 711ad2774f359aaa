#include "config/GameConfigHandler.h"
#include "engine/core/Milliseconds.h"
#include "schema/ads.h"
#include "schema/config.h"
#include "schema/currency_types.h"
#include "schema/model_types.h"
#include "tests/game/OfflineGame.h"

namespace {

struct ClockTest : OfflineGameTest {
    ClockTest() {
        run.SetOwnClock();
        LogIn();
    }
    int64_t Now() { return run.Context().serverTime->NowMs(); }
    void ComeBackAfter(double hours) {
        Server().SaveSoon();
        run.Advance(0.1);
        run.SkipTime(hours * 3600);
        run.Restart();
        LogIn();
    }
};

}  // namespace

TEST_F(ClockTest, AfterTwoWeeksAheadNobodyWaitsForThem) {
    ComeBackAfter(14 * 24);
    const int64_t coins = Balance(CurrencyType::Standard), used = Now();
    Player().gameData->lastFreeManaPotionUsage = Player().gameData->lastClaimedFreeEnergies = used;
    Player().coreInfo->peaceShieldEndTime = used + 8 * HourMS;
    ComeBackAfter(-14 * 24);
    EXPECT_NEAR(Now(), used, MinuteMS);
    EXPECT_EQ(Balance(CurrencyType::Standard), coins);
    EXPECT_EQ(Player().coreInfo->peaceShieldEndTime, used + 8 * HourMS);
    ComeBackAfter(3);
    EXPECT_NEAR(Now(), used + 3 * HourMS, MinuteMS) << "time goes on while the game is closed";
}

TEST_F(ClockTest, OneStartWithAnOldDateTakesNothingAway) {
    ComeBackAfter(12);
    const int64_t before = Now();
    ComeBackAfter(-2000 * 24);
    EXPECT_NEAR(Now(), before, MinuteMS);
    ComeBackAfter(2000 * 24 - 1);
    EXPECT_NEAR(Now(), before, MinuteMS) << "nobody was away for years";
    ComeBackAfter(3);
    EXPECT_NEAR(Now(), before + 2 * HourMS, MinuteMS) << "the device's clock has come as far";
}

TEST_F(ClockTest, TimeGoesOnWhenTheClockIsSetWhileSomebodyPlays) {
    const int64_t before = Now();
    for (const double hours : {-2000.0 * 24, 2000.0 * 24 - 10, 10.0}) {
        run.SkipTime(hours * 3600);
        run.Advance(1);
        EXPECT_NEAR(Now(), before, MinuteMS) << "set back, then first the date, then the hour";
    }
}

// Nor does the game ask the server for it in every frame.
TEST_F(ClockTest, EnergyDoesNotGrowBackWithoutAPeriod) {
    auto config = run.Context().Config().Clone();
    config->root->freeEnergiesConfig->minutesBetweenFreeEnergiesRewarded = 0;
    run.Context().gameConfigHandler->Use(config);
    Player().coreInfo->currencies.Get("Energy")->amount = 0;
    run.Advance(1);
    const int64_t claimed = Player().gameData->lastClaimedFreeEnergies;
    run.Advance(5);
    EXPECT_EQ(Player().gameData->lastClaimedFreeEnergies, claimed);
    EXPECT_EQ(Balance(CurrencyType::Energy), 0);
}
