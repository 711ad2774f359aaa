#include "codec/Times.h"
#include "engine/core/Milliseconds.h"
#include "schema/currency_types.h"
#include "schema/friends.h"
#include "tests/game/OfflineGame.h"

namespace {

struct ClockTest : OfflineGameTest {
    int64_t Now() { return run.Context().serverTime->NowMs(); }
    void ComeBackAfter(int days) {
        run.Advance(0.1);  // what has just happened is saved
        run.SkipTime(days * 86'400.0);
        run.Restart();
        LogIn();
    }
    int TimesToCome() {  // without the mailbox: each week brings a mail
        int count = 0;
        const auto look = [&](int64_t& time) { count += time > Now(); };
        protobuf::ForEachTime(*Player().coreInfo, look);
        protobuf::ForEachTime(*Player().gameData, look);
        return count;
    }
    // What a player waits for after it.
    void Note() {
        Player().gameData->lastFreeManaPotionUsage = Player().gameData->lastClaimedFreeEnergies = Now();
        Player().social->recentAttackedTimes.push_back(Now());
        Server().SaveSoon();
    }
};

}  // namespace

TEST_F(ClockTest, AfterTwoWeeksAheadNobodyWaitsForThem) {
    run.SetOwnClock();
    LogIn();
    const int64_t start = Now();
    ComeBackAfter(14);
    for (int day = 0; day < 3; ++day) Note(), ComeBackAfter(1);
    const int64_t coins = Balance(CurrencyType::Standard);
    const int toCome = TimesToCome();
    EXPECT_GT(Now(), start + 17 * DayMS);
    ComeBackAfter(-17);
    EXPECT_LE(TimesToCome(), toCome);
    EXPECT_LE(Player().gameData->lastFreeManaPotionUsage, Now());
    EXPECT_LE(Player().gameData->lastClaimedFreeEnergies, Now());
    EXPECT_EQ(Balance(CurrencyType::Standard), coins);
}

// With the game open or closed, the clock goes ahead for a while and is set right.
TEST_F(ClockTest, WhatIsBoughtForHoursLastsAsLong) {
    constexpr int64_t kHours = 8 * HourMS;
    run.SetOwnClock();
    LogIn();
    const auto comeBackAfter = [&](double hours) {
        Server().SaveSoon();
        run.Advance(0.1);
        run.SkipTime(hours * 3600);
        run.Restart();
        LogIn();
    };
    const int64_t end = Player().coreInfo->peaceShieldEndTime = Now() + kHours;
    comeBackAfter(10);
    comeBackAfter(-10);
    EXPECT_EQ(Player().coreInfo->peaceShieldEndTime, end) << "bought before";
    comeBackAfter(10);
    Player().coreInfo->peaceShieldEndTime = Now() + kHours;
    comeBackAfter(-10);
    EXPECT_NEAR(Player().coreInfo->peaceShieldEndTime, Now() + kHours, MinuteMS) << "bought meanwhile";
}

// The next energy would come hours later than it should.
TEST_F(ClockTest, AClockThatIsSetRightWhileSomebodyPlaysIsNoticed) {
    run.SetOwnClock();
    LogIn();
    Note();
    run.SkipTime(-13 * 3600.0);
    run.Advance(1);
    ASSERT_EQ(run.Tap("ConfirmationPopup/btnConfirm"), "");
    EXPECT_TRUE(run.WaitFor("LoginDialog"));
    EXPECT_TRUE(run.WaitUntilGone("LoginDialog"));
    EXPECT_LE(Player().gameData->lastClaimedFreeEnergies, Now());
}
