#include "offline/Tournaments.h"

#include "offline/Audits.h"
#include "schema/event_audits.h"
#include "schema/event_requests.h"
#include "schema/friends.h"
#include "tests/model/OfflineRules.h"

namespace {

struct TournamentResultTest : OfflineRules {
    TournamentResultTest()
        : OfflineRules(
              R"({"rewardMatrix": [{"rewardIdAndLandOrder": "gems", "currencyTemplateId": "Premium", "amount": 50}],
              "root": {"playerProfileSpriteNames": ["face"]}, "metaGames": [
              {"@TournamentMetaGameTemplate": {"id": "cup", "associatedCurrency": "Cups", "playersPerLeaderboard": 10, "minPlayersToPayRewards": 5,
               "schedule": {"startTime": "14/11/2023 00:00:00", "endTime": "15/11/2023 00:00:00"},
               "tournamentRewards": [{"minPosition": 1, "rewardKeys": ["gems"]}]}}]})",
              R"({"playerId": "me", "coreInfo": {"timeStartMetaGames": 1, "landProgress": {"landNumber": 5}}, "gameData": {}, "social": {}})") {
    }
    void HavePoints(int64_t points) {
        player->coreInfo->currencies.Put("Cups", protobuf::Make<CurrencyAmount>("Cups", points));
    }
    std::vector<Shared<SentNotification>> ResultsAfter(double hours) {
        OfflineGame game{*config, *player, memory, kNowMs + static_cast<int64_t>(hours * 3'600'000)};
        return TakeTournamentResults(game);
    }
    void AskForBoards() { Ask<RespGetMetaInfos, ReqGetMetaInfos>(GameRequestType::GetMetaInfos, "{}"); }
};

}  // namespace

TEST_F(TournamentResultTest, PrizesAreToldUntilTheyAreTaken) {
    AskForBoards();
    EXPECT_TRUE(ResultsAfter(10).empty()) << "not on the board";
    HavePoints(1000);
    AskForBoards();
    EXPECT_TRUE(ResultsAfter(1).empty()) << "it still runs";
    HavePoints(0);  // the next run has begun
    const auto results = ResultsAfter(10);
    ASSERT_EQ(results.size(), 1u);
    const TournamentRewardsNotificationTO& result = *results[0]->tournamentRewardsNotificationTO;
    EXPECT_EQ(result.metaGameId, "cup");
    EXPECT_EQ(result.position, 1);
    ASSERT_EQ(result.rewards.size(), 1u);
    EXPECT_EQ(result.rewards[0].amount, 50);
    EXPECT_TRUE(ResultsAfter(11).empty()) << "told already";

    memory = {};  // the game was left before they were taken
    ASSERT_EQ(ResultsAfter(12).size(), 1u);
    ProcessTournamentRewardsAudit taken;
    taken.notificationId = results[0]->notificationId;
    OfflineGame game{*config, *player, memory, kNowMs};
    TakeAudit(GameAuditChangeType::ProcessTournamentRewards, &taken, game);
    memory = {};
    EXPECT_TRUE(ResultsAfter(13).empty());
}

TEST_F(TournamentResultTest, ALowPlaceIsToldWithoutAPrize) {
    HavePoints(1);
    AskForBoards();
    const auto results = ResultsAfter(10);
    ASSERT_EQ(results.size(), 1u);
    EXPECT_GT(results[0]->tournamentRewardsNotificationTO->position, 1);
    EXPECT_TRUE(results[0]->tournamentRewardsNotificationTO->rewards.empty());
}
