// A short stretch of what ./dev monkey does for longer.
#include "devtools/Monkey.h"

#include "devtools/SocialMonkey.h"
#include "tests/game/OfflineGame.h"

namespace {

class Monkeys : public OfflineGameTest, public testing::WithParamInterface<uint64_t> {};

TEST_P(Monkeys, BreakNothing) {
    EXPECT_EQ(LetMonkeyPlay(run, GetParam(), 90), "");
}
TEST_P(Monkeys, FightWithoutEndButEachFightHasOne) {
    EXPECT_EQ(LetMonkeyFight(run, GetParam(), 200), "");
}
TEST_P(Monkeys, LoseNothingAmongFriends) {
    EXPECT_EQ(LetMonkeySocialise(run, GetParam(), 120), "");
}
TEST_P(Monkeys, CannotMissTheWayThroughTheFirstLand) {
    EXPECT_EQ(LetMonkeyBegin(run, GetParam(), 90), "");
}
INSTANTIATE_TEST_SUITE_P(Some, Monkeys, testing::Range<uint64_t>(1, 4));

}  // namespace
