#include "tribes/base/WishTreeActions.h"

#include "model/Days.h"
#include "net/Enact.h"
#include "schema/tribe.h"
#include "schema/tribe_audits.h"
#include "tests/model/ActionsTest.h"

namespace {

constexpr int64_t kDay = 86'400'000;

struct WishTreeTest : ActionsTest {
    WishTreeTest()
        : ActionsTest(
              R"({"root": {"tribeConfig": {"tribeWishTreeConfig": {"lengthInDays": 7,
                "regularRewards": [
                  {"level": 1, "progressivePointsRequired": 100, "rewardKeys": ["gift"]},
                  {"level": 2, "progressivePointsRequired": 300, "rewardKeys": ["gift"]},
                  {"level": 3, "progressivePointsRequired": 700, "rewardKeys": ["gift"]}],
                "additionalRewards": [
                  {"level": 1, "progressivePointsRequired": 100, "rewardKeys": ["gift"], "requiredLandLevel": 20},
                  {"level": 2, "progressivePointsRequired": 300, "rewardKeys": ["gift"], "chestIds": ["gold"]},
                  {"level": 3, "progressivePointsRequired": 700, "rewardKeys": ["gift"]}]}}},
                "rewardMatrix": [{"rewardIdAndLandOrder": "gift", "currencyTemplateId": "Premium", "amount": 5}]})",
              R"({"playerId": "me", "coreInfo": {"landProgress": {"landNumber": 12}, "playerTribeInfo": {"tribeId": "gulls"}},
                "gameData": {}, "stats": {}, "social": {}, "tribeInfos": [{"tribeId": "gulls", "tribeBasicInfo": {"xpLevel": 3},
                "tribeMembers": [{"playerId": "me", "wishTreePoints": 2}, {"playerId": "anna", "wishTreePoints": 5}], "tribeWishTreeTO": {"progressivePoints": 300}}]})") {
        tribe.tribeWishTreeTO->startTime = Now() - kDay;
        BeginDayWhenDue(PlayersRecord(context));
    }
    // Regular and additional gift of each level: o open, c claimed, - locked, m missed.
    std::string States() {
        std::string text;
        for (const WishTreeLevel& level : WishTreeActions::LevelsOf(context, tribe)) {
            for (const TreeRewardState state : {level.regularState, level.additionalState}) {
                text += state == TreeRewardState::Open ? 'o' : state == TreeRewardState::Claimed ? 'c' : '-';
            }
            text += level.missed ? "m " : " ";
        }
        return text;
    }
    TribeTO& tribe = *context.player->tribeInfos.Find("gulls");
};

}  // namespace

TEST_F(WishTreeTest, EachGiftIsClaimedOnce) {
    EXPECT_EQ(States(), "o- oo -- ");
    const ClaimedWishes claimed = WishTreeActions::Claim(context, {1, 2, 3}, {1, 2});
    EXPECT_EQ(claimed.currencies.size(), 3u) << "what is locked stays there";
    EXPECT_EQ(claimed.chestIds, std::vector<std::string>{"gold"});
    EXPECT_EQ(Balances(), "Premium 15");
    EXPECT_EQ(Heard().size(), 1u);
    EXPECT_EQ(States(), "c- cc -- ");
    ExpectNoChange("again", [&] { WishTreeActions::Claim(context, {1, 2}, {2}); });
}

TEST_F(WishTreeTest, WhoeverJoinsLaterMissesWhatWasReached) {
    tribe.tribeMembers.Find("me")->joinTime = Now();
    Shared<TribeWishTreeRewardInfo> reached = protobuf::Make<TribeWishTreeRewardInfo>();
    reached->level = 1;
    reached->reachedTime = Now() - 1;
    tribe.tribeWishTreeTO->regularRewardInfos.Put(1, reached);
    EXPECT_EQ(States(), "--m oo -- ");
}

TEST_F(WishTreeTest, ANewTreeBringsEverythingAgain) {
    WishTreeActions::Claim(context, {1, 2}, {2});
    tribe.tribeWishTreeTO->startTime = Now() - 9 * kDay;
    Shared<PlayerTO> onServer = context.player->Clone();
    BeginDayWhenDue(PlayersRecord(context));
    EXPECT_EQ(States(), "-- -- -- ");
    for (const TribeMemberTO& member : tribe.tribeMembers) EXPECT_EQ(member.wishTreePoints, 0) << member.playerId.str();
    EXPECT_NEAR(EndOfWishTree(tribe, context.Config()), Now() + 5 * kDay, 1000) << "two days of it are over";
    tribe.tribeWishTreeTO->progressivePoints = 300;
    EXPECT_EQ(States(), "o- oo -- ");

    const RecordNow later{*onServer, context.Config(), Now() + kDay};  // the server may look a day after the game
    BeginDayWhenDue(later);
    TribeClaimWishTreeRewardAudit claim;
    claim.time = Now();
    claim.regularRewardLevels.push_back(1);
    TakeEffect(claim, later);
    EXPECT_EQ(onServer->coreInfo->playerTribeInfo->wishTreeProgress->regularRewardClaimedLevels.size(), 1u)
        << "or the next login would give it again";
}
