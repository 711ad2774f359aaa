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
