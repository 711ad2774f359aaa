#include "offline/Sailors.h"
#include "schema/friends.h"
#include "schema/profiles.h"
#include "schema/progress.h"
#include "schema/social_requests.h"
#include "tests/model/OfflineAnswers.h"

namespace {

struct OfflineLeaderboardTest : OfflineAnswers {
    OfflineLeaderboardTest()
        : OfflineAnswers(
              R"({"root": {"starRewards": {"amountOfStarsGainedOnMoveLand": 1000}, "newPlayerConfig": {"initialMetaGameEventSchedule":
                       {"durations": [{"metaGameId": "cup", "lengthInHours": 48}, {"lengthInHours": 24}]}}},
                       "lands": [{"id": "1", "order": 1}, {"id": "2", "order": 2}], "tribeIcons": [{"name": "owl"}],
                       "metaGames": [{"@TournamentMetaGameTemplate": {"id": "cup", "associatedCurrency": "Race", "playersPerLeaderboard": 20,
                       "schedule": {"startTime": "10/11/2023 00:00:00", "endTime": "20/11/2023 00:00:00"}}}]})",
              R"({"playerId": "me", "coreInfo": {"timeStartMetaGames": 1, "landProgress": {"landNumber": 1}}, "social": {}})") {
    }

    void SetBalance(const char* currency, int64_t amount) {
        player->coreInfo->currencies.Put(currency, protobuf::Make<CurrencyAmount>(currency, amount));
    }
    Shared<RespGetLeaderboard> Board(const char* request) {
        return Ask<RespGetLeaderboard, ReqGetLeaderboard>(GameRequestType::GetLeaderboard, request);
    }
    static int64_t Amount(const PlayerInfoTO& player, const char* currency) {
        return player.currencies.Find(currency)->amount;
    }
};

}  // namespace

TEST_F(OfflineLeaderboardTest, StarsEarnTheirPlace) {
    constexpr const char* kCountry = R"({"leaderboardType": "Country", "amount": 50})";
    int before = 100000;
    for (const int64_t stars : {0, 500, 1500, 100000}) {
        SetBalance("Stars", stars);
        const auto board = Board(kCountry);
        EXPECT_LT(board->playerPosition, before) << stars;
        before = board->playerPosition;
        ASSERT_EQ(board->leaderboard->players.size(), 50u);
        int ahead = 0;
        for (const PlayerInfoTO& player : board->leaderboard->players) ahead += Amount(player, "Stars") > stars;
        EXPECT_EQ(std::min(board->playerPosition, 51), ahead + 1) << stars;
    }
    EXPECT_EQ(before, 1);
}

TEST_F(OfflineLeaderboardTest, WhoeverIsOnItIsTheSamePersonAtHome) {
    const auto board = Board(R"({"leaderboardType": "Global", "amount": 3})");
    const PlayerInfoTO& best = board->leaderboard->players[0];
    ReqGetProfiles request;
    request.playerIds.push_back(best.playerId);
    const auto profiles = Ask<RespGetProfiles>(GameRequestType::GetProfiles, request);
    EXPECT_EQ(profiles->players[0].coreInfo->playerName, best.playerName);
    EXPECT_EQ(profiles->players[0].coreInfo->currencies.Find("Stars")->amount, Amount(best, "Stars"));
}

TEST_F(OfflineLeaderboardTest, FriendsStayOnItWhenSomebodyNewTakesTheirPlace) {
    const Sailors sailors(*config, kNowMs);
    std::string best;  // of those who were the first to play
    int64_t most = 0;
    for (int number = 0; number < Sailors::Count; ++number) {
        const std::string id = "sailor-" + std::to_string(number);
        const int64_t stars = sailors.Who(id)->stars;
        if (stars <= most) continue;
        most = stars;
        best = id;
    }
    constexpr const char* kWorld = R"({"leaderboardType": "Global", "amount": 3})";
    EXPECT_NE(Board(kWorld)->leaderboard->players[0].playerId, best);
    player->social->friends.push_back(best);
    EXPECT_EQ(Board(kWorld)->leaderboard->players[0].playerId, best);
}

TEST_F(OfflineLeaderboardTest, PointsOpenTheBoardOfATournament) {
    constexpr const char* kCup = R"({"leaderboardType": "Tournament", "amount": 20, "tournamentId": "cup"})";
    EXPECT_EQ(Board(kCup)->playerPosition, 0);
    SetBalance("Race", 100000);
    const auto board = Board(kCup);
    EXPECT_EQ(board->playerPosition, 1);
    EXPECT_EQ(board->leaderboard->players.size(), 20u);
}

TEST_F(OfflineLeaderboardTest, ANewPlayersFirstCupIsRankedAsItEnded) {
    constexpr int64_t kBegin = kNowMs - int64_t{48} * 3'600'000;
    player->coreInfo->timeStartMetaGames = kBegin;
    player->coreInfo->metaGameProgress.Ensure("cup", &MetaGameProgress::id).startTime = kBegin;
    SetBalance("Race", 2);
    const auto board = Board(R"({"leaderboardType": "Tournament", "amount": 20, "tournamentId": "cup"})");
    EXPECT_GT(board->playerPosition, 1) << "nobody else has more than a point";
}
