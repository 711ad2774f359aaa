#include "codec/Times.h"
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
    int64_t LongestWait() {
        int64_t longest = 0;
        const auto look = [&](int64_t& time) { longest = std::max(longest, time - Now()); };
        protobuf::ForEachTime(Player(), look);
        return longest;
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
    LogIn();
    const int64_t usual = LongestWait();
    ComeBackAfter(14);
    for (int day = 0; day < 3; ++day) Note(), ComeBackAfter(1);
    const int64_t coins = Balance(CurrencyType::Standard);
    ComeBackAfter(-17);
    EXPECT_LE(LongestWait(), usual + 86'400'000);
    EXPECT_LE(Player().gameData->lastFreeManaPotionUsage, Now());
    EXPECT_EQ(Balance(CurrencyType::Standard), coins);
}
