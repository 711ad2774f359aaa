#include "offline/Tournaments.h"

#include "offline/Audits.h"
#include "offline/Unanswered.h"
#include "schema/event_audits.h"
#include "schema/event_requests.h"
#include "schema/events.h"
#include "schema/friends.h"
#include "schema/progress.h"
#include "schema/schedule.h"
#include "schema/social_requests.h"
#include "tests/model/OfflineAnswers.h"

namespace {

struct TournamentResultTest : OfflineAnswers {
    TournamentResultTest()
        : OfflineAnswers(
              R"({"rewardMatrix": [{"rewardIdAndLandOrder": "gems", "currencyTemplateId": "Premium", "amount": 50},
              {"rewardIdAndLandOrder": "spins", "currencyTemplateId": "Spins", "amount": 15}],
              "root": {"playerProfileSpriteNames": ["face"]}, "metaGames": [
              {"@TournamentMetaGameTemplate": {"id": "cup", "associatedCurrency": "Cups", "playersPerLeaderboard": 10, "minPlayersToPayRewards": 5,
               "schedule": {"startTime": "14/11/2023 00:00:00", "endTime": "15/11/2023 00:00:00"},
               "tournamentRewards": [{"minPosition": 3, "rewardKeys": ["spins"]}, {"minPosition": 1, "rewardKeys": ["gems"]}]}},
              {"@BingoTournamentMetaGameTemplate": {"id": "bingo", "associatedCurrency": "Rings", "playersPerLeaderboard": 20,
               "currencyAmountRequiredToCallBingo": 12, "schedule": {"startTime": "14/11/2023 00:00:00", "endTime": "15/11/2023 00:00:00"},
               "tournamentRewards": [{"minPosition": 1, "rewardKeys": ["gems"]}, {"minPosition": 20, "rewardKeys": ["spins"]}]}}]})",
              R"({"playerId": "me", "coreInfo": {"timeStartMetaGames": 1, "landProgress": {"landNumber": 5}}, "gameData": {}, "social": {}})") {
    }
    void HavePoints(int64_t points) {
        player->coreInfo->currencies.Put("Cups", protobuf::Make<CurrencyAmount>("Cups", points));
    }
    std::vector<Shared<SentNotification>> ResultsAfter(double hours) {
        OfflineGame game{*config, *player, memory, kNowMs + static_cast<int64_t>(hours * 3'600'000)};
        return TakeTournamentResults(game);
    }
    size_t CountWaiting() {
        OfflineGame game{*config, *player, memory, kNowMs};
        return TellUnanswered(game).size();
    }
    void Restart() {
        const std::string kept = memory.Store();
        memory = {};
        memory.Restore(kept);
    }
    void AskForBoards() { Ask<RespGetMetaInfos, ReqGetMetaInfos>(GameRequestType::GetMetaInfos, "{}"); }
    void MoveEnd(const char* event) {
        config->metaGames.Find(event)->schedule->endTime = "15/11/2023 02:00:00";
        AskForBoards();
    }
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
    EXPECT_EQ(TextOf(result.rewards), "Premium 50");
    EXPECT_TRUE(ResultsAfter(11).empty()) << "told already";
    Restart();                               // before they were taken
    player->social->tournamentInfo.Clear();  // which is the client's to change
    ASSERT_EQ(CountWaiting(), 1u);
    ProcessTournamentRewardsAudit taken;
    taken.notificationId = results[0]->notificationId;
    OfflineGame game{*config, *player, memory, kNowMs};
    TakeAudit(GameAuditChangeType::ProcessTournamentRewards, taken, game);
    Restart();
    EXPECT_EQ(CountWaiting(), 0u);
    EXPECT_TRUE(ResultsAfter(13).empty());
}

TEST_F(TournamentResultTest, EachThatIsOverIsTold) {
    HavePoints(1000);
    player->coreInfo->currencies.Put("Rings", protobuf::Make<CurrencyAmount>("Rings", 5));
    AskForBoards();
    EXPECT_EQ(ResultsAfter(10).size(), 2u);
}

TEST_F(TournamentResultTest, ARunWhoseEndHasMovedIsToldOnce) {
    HavePoints(1000);
    AskForBoards();
    MoveEnd("cup");
    EXPECT_TRUE(ResultsAfter(3).empty()) << "it still runs";
    EXPECT_EQ(ResultsAfter(10).size(), 1u);
}

TEST_F(TournamentResultTest, ALowPlaceIsToldWithoutAPrize) {
    HavePoints(1);
    AskForBoards();
    const auto results = ResultsAfter(10);
    ASSERT_EQ(results.size(), 1u);
    EXPECT_GT(results[0]->tournamentRewardsNotificationTO->position, 1);
    EXPECT_TRUE(results[0]->tournamentRewardsNotificationTO->rewards.empty());
}

TEST_F(TournamentResultTest, PointsOfTheLastRunDoNotCount) {
    HavePoints(1000);
    player->coreInfo->metaGameProgress.Ensure("cup", &MetaGameProgress::id).startTime = 1;
    AskForBoards();
    EXPECT_TRUE(ResultsAfter(10).empty());
}

// Late in the run others have called before.
TEST_F(TournamentResultTest, BingoIsPaidByThePlaceOfTheCallAndOnlyThen) {
    const auto call = [&] {
        return Ask<RespCallBingo, ReqCallBingo>(GameRequestType::CallBingo, R"({"bingoMetaGameId": "bingo"})");
    };
    const auto place = [&] {
        return Ask<RespGetLeaderboard, ReqGetLeaderboard>(
                   GameRequestType::GetLeaderboard,
                   R"({"leaderboardType": "Tournament", "tournamentId": "bingo", "amount": 20})")
            ->playerPosition;
    };
    const auto holdRings = [&](int64_t rings) {
        player->coreInfo->currencies.Put("Rings", protobuf::Make<CurrencyAmount>("Rings", rings));
    };
    holdRings(11);
    EXPECT_EQ(call()->status, CallBingoStatus::NotEnoughCurrency);
    holdRings(13);
    const auto called = call();
    ASSERT_EQ(called->status, CallBingoStatus::NoError);
    EXPECT_GT(called->position, 1);
    EXPECT_EQ(TextOf(called->rewards), "Spins 15, Rings " + std::to_string(20 - called->position))
        << "less than who fills the card exactly: they stand in the order of their calls";
    EXPECT_EQ(call()->status, CallBingoStatus::AlreadyCalledBingo);
    EXPECT_EQ(place(), called->position) << "whoever fills a card later";
    player->social->tournamentInfo.Clear();
    MoveEnd("bingo");
    EXPECT_TRUE(ResultsAfter(10).empty()) << "paid already";
}
