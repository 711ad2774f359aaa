#include "social/base/LeaderboardService.h"

#include "model/TribeHelper.h"
#include "net/BackEndServiceCommand.h"
#include "schema/profiles.h"
#include "schema/social_requests.h"
#include "tests/model/ActionsTest.h"

namespace {

class LeaderboardServer : public AuditRecorder {
    UI_COMPONENT(LeaderboardServer, AuditRecorder)
public:
    void ExecuteCmd(std::shared_ptr<BackEndServiceCommand> command, bool) override {
        asked.push_back(std::dynamic_pointer_cast<GetLeaderboardCommand>(command));
    }
    // Who is on the board, by their points: "anna 30, bram 20".
    void Answer(std::string_view players, const char* currency, int playerPosition) {
        RespGetLeaderboard answer;
        answer.playerPosition = playerPosition;
        for (const CurrencyAmount& points : Amounts(players)) {
            PlayerInfoTO& player = answer.leaderboard.Ensure().players.Add();
            player.playerId = points.currencyTemplateId;
            player.currencies.Put(currency, protobuf::Make<CurrencyAmount>(currency, points.amount));
        }
        asked.back()->ReceivedResponseBodyPayload(protobuf::MessageWriter::ToBytes(answer));
    }
    std::vector<std::shared_ptr<GetLeaderboardCommand>> asked;
};
UI_TEMPLATE(LeaderboardServer)

struct LeaderboardServiceTest : ActionsTest {
    LeaderboardServiceTest()
        : ActionsTest(
              R"({"root": {"leaderboardConfig": {"maxPlayersInSingleRequest": 50, "positionNotificationThresholds": [100, 50, 10]}},
              "metaGames": [
              {"@TournamentMetaGameTemplate": {"id": "cup", "associatedCurrency": "Race", "playersPerLeaderboard": 20, "schedule": {"startTime": "01/01/2020 00:00:00", "endTime": "01/01/2200 00:00:00"}}},
              {"@TournamentMetaGameTemplate": {"id": "empty", "associatedCurrency": "Race", "schedule": {"startTime": "01/01/2020 00:00:00", "endTime": "01/01/2200 00:00:00"}}},
              {"@TournamentMetaGameTemplate": {"id": "over", "associatedCurrency": "Race", "playersPerLeaderboard": 20, "schedule": {"startTime": "01/01/2020 00:00:00", "endTime": "01/01/2021 00:00:00"}}}]})",
              R"({"playerId": "me", "coreInfo": {"timeStartMetaGames": 1, "landProgress": {"landNumber": 1}}, "gameData": {}, "stats": {},
              "social": {"tournamentInfo": [{"id": "cup", "endTime": 7}]}})"),
          server(context.StartGameService<LeaderboardServer>()) {
        run.SetOwnClock();
    }

    void SetBalance(const char* currency, int64_t amount) {
        context.playerCurrencyService->GetCurrency(*context.player->coreInfo, currency)->amount = amount;
    }
    const MetaGameTemplate& Event(const char* id) { return *context.Config().GetMetaGameById(id); }
    static std::string Order(const Shared<LeaderBoardTO>& board) {
        std::string order;
        for (const PlayerInfoTO& player : board->players) order += player.playerId.str() + " ";
        return order;
    }

    LeaderboardServer& server;
    LeaderboardService& boards = *context.leaderboardService;
};

}  // namespace

TEST_F(LeaderboardServiceTest, AnAnswerThatNeverComesIsNotAskedForTwiceAtOnce) {
    boards.RefreshLeaderboard(LeaderboardType::Global);
    boards.RefreshLeaderboard(LeaderboardType::Global);
    ASSERT_EQ(server.asked.size(), 1u);
    server.asked[0]->Fail();
    boards.RefreshLeaderboard(LeaderboardType::Global);
    EXPECT_EQ(server.asked.size(), 2u) << "a refused one is";
    server.asked.clear();
    boards.RefreshLeaderboard(LeaderboardType::Global);
    ASSERT_EQ(server.asked.size(), 1u) << "nor does one wait for what a new login has dropped";
    server.Answer("", "Stars", 0);
    boards.RefreshLeaderboard(LeaderboardType::Global);
    EXPECT_EQ(server.asked.size(), 1u) << "what has just come is fresh";
}

TEST_F(LeaderboardServiceTest, TheBalanceOfTodayDecidesThePlayersPlace) {
    SetBalance("Stars", 25);
    int heard = 0;
    boards.AddListener(LeaderboardType::Country,
                       LeaderboardUpdateEvent::Unowned([&heard](const auto&, int position, int) { heard = position; }));
    boards.RefreshLeaderboard(LeaderboardType::Country);
    server.Answer("a 30, b 20, me 10, c 5", "Stars", 3);
    EXPECT_EQ(Order(boards.GetLeaderboardTO(LeaderboardType::Country)), "a me b c ");
    EXPECT_EQ(heard, 2);
    EXPECT_EQ(boards.GetPlayerPosition(LeaderboardType::Country), 2);
}

TEST_F(LeaderboardServiceTest, APlaceIsThatOfTheTribeThatHasIt) {
    context.player->coreInfo->playerTribeInfo.Ensure().tribeId = "gulls";
    boards.RefreshLeaderboard(LeaderboardType::TribeStar);
    RespGetLeaderboard answer;
    answer.tribePosition = 3;
    answer.leaderboard.Ensure();
    server.asked.back()->ReceivedResponseBodyPayload(protobuf::MessageWriter::ToBytes(answer));
    EXPECT_EQ(boards.GetTribePosition(LeaderboardType::TribeStar), 3);
    context.player->coreInfo->playerTribeInfo->tribeId = "terns";
    EXPECT_EQ(boards.GetTribePosition(LeaderboardType::TribeStar), 0);
}

TEST_F(LeaderboardServiceTest, PointsPutThePlayerOnATournamentsBoard) {
    boards.RefreshTournamentLeaderboard(Event("cup"), false);
    server.Answer("a 30, b 3", "Race", 0);
    EXPECT_EQ(Order(boards.GetTournamentLeaderboardTO("cup")), "a b ");
    EXPECT_EQ(boards.GetTournamentPlayerPosition("cup"), 0);
    EXPECT_EQ(context.player->social->tournamentInfo.Find("cup")->endTime, 7);

    SetBalance("Race", 4);
    boards.RefreshTournamentLeaderboard(Event("cup"), false);
    EXPECT_EQ(server.asked.size(), 1u) << "it has just come";
    bool isRefreshed = false;
    boards.RefreshTournamentLeaderboard(Event("cup"), true, Unowned([&isRefreshed] { isRefreshed = true; }));
    server.Answer("a 30, b 3", "Race", 0);
    EXPECT_TRUE(isRefreshed);
    EXPECT_EQ(Order(boards.GetTournamentLeaderboardTO("cup")), "a me b ");
    EXPECT_EQ(boards.GetTournamentPlayerPosition("cup"), 2);

    boards.UpdateTournamentPlayerPosition("cup", 1);
    EXPECT_EQ(Order(boards.GetTournamentLeaderboardTO("cup")), "me a b ");
    boards.RefreshTournamentLeaderboard(Event("empty"), true);
    EXPECT_EQ(server.asked.size(), 2u) << "nobody is ever on that one";
}

TEST_F(LeaderboardServiceTest, PlacesFallIntoBands) {
    constexpr std::pair<int, int> kBands[] = {{150, -1}, {100, 100}, {51, 100}, {50, 50}, {30, 50}, {7, 10}, {1, 10}};
    for (const auto& [position, band] : kBands) {
        EXPECT_EQ(boards.GetNotificationThresholdForPosition(position), band) << position;
    }
}

TEST(TribeSeasonTest, OneFollowsTheOtherWithAPause) {
    constexpr int64_t kDay = 86'400'000;
    const auto seasons = FromJson<TribeTournamentConfig>(R"({"seasonLengthInDays": 30, "daysBetweenSeasons": 5})");
    struct {
        int64_t now, known;  // the end of the cycle, as the tribe's record has it
        bool isOn;
        int64_t countdownEnd;
    } const cases[] = {{10 * kDay, 35 * kDay, true, 30 * kDay},
                       {31 * kDay, 35 * kDay, false, 35 * kDay},
                       {36 * kDay, 35 * kDay, true, 65 * kDay},  // an old record
                       {36 * kDay, 0, true, 65 * kDay}};
    for (const auto& [now, known, isOn, countdownEnd] : cases) {
        TribeTO tribe;
        tribe.tribeBasicInfo.Ensure().xpTournamentEndTime = known;
        const TribeHelper::Season season = TribeHelper::SeasonOf(tribe, *seasons, now);
        EXPECT_EQ(season.isOn, isOn) << now / kDay;
        EXPECT_EQ(season.countdownEnd, countdownEnd) << now / kDay;
    }
}
