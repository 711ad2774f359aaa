// How often the server lets players win in the games of events. A ticket takes half an hour to find.
#include "offline/BoardItems.h"
#include "offline/Logins.h"
#include "schema/event_games.h"
#include "schema/event_requests.h"
#include "schema/progress.h"
#include "tests/model/OfflineAnswers.h"

namespace {

constexpr int kGames = 500;

struct EventOddsTest : OfflineAnswers {
    EventOddsTest()
        : OfflineAnswers(
              R"({"metaGames": [
            {"@PickOrBankMetaGameTemplate": {"id": "eggs", "goldenRoundsFactor": 99, "pickWeights": [
                {"id": 1, "weight": 70}, {"id": 2, "weight": 10}, {"id": 3, "isLosingPick": true, "weight": 20}]}},
            {"@PickShufflePacketMetaGameTemplate": {"id": "packets", "amountOfPacket": 3, "schedule": {"startTime": "01/01/2000 00:00:00", "endTime": "01/01/2100 00:00:00"},
                "alternativeCurrencyToPlay": {"amount": 1}, "pickWeights": [{"id": 1, "weight": 50}, {"id": 9, "isLosingPick": true, "weight": 50}]}}]})",
              R"({"coreInfo": {"timeStartMetaGames": 1, "landProgress": {"landNumber": 5}}, "gameData": {}})") {}
};

}  // namespace

TEST_F(EventOddsTest, EggsFollowTheirWeightsAndTheFirstIsNeverEmpty) {
    std::map<int32_t, int> drawn;
    for (int i = 0; i < kGames; ++i) {
        for (const int32_t roundsWon : {0, 1}) {
            auto progress = protobuf::Make<MetaGameProgress>();
            progress->id = "eggs";
            progress->lastClaimedLevel = roundsWon;
            if (roundsWon > 0) progress->roundsProgress.push_back(1);
            player->coreInfo->metaGameProgress.Put("eggs", progress);
            const auto pick =
                Ask<RespPlayPickMeta, ReqPlayPickMeta>(GameRequestType::PlayPickMeta, R"({"metaGameId": "eggs"})")
                    ->pick;
            ASSERT_FALSE(roundsWon == 0 && pick->isLosingPick);
            drawn[pick->id] += roundsWon;
        }
    }
    EXPECT_NEAR(drawn[1], kGames * .7, kGames * .07);
    EXPECT_NEAR(drawn[3], kGames * .2, kGames * .07);
}

TEST_F(EventOddsTest, TheFirstPacketIsNeverEmpty) {
    int emptyLater = 0;
    for (int i = 0; i < kGames; ++i) {
        player->coreInfo->metaGameProgress.Clear();
        const auto dealt = Ask<RespStartPickShufflePacketMetaGame, ReqStartPickShufflePacketMetaGame>(
            GameRequestType::StartPickShufflePacketMetaGame, R"({"metaGameId": "packets"})");
        const auto& packets = dealt->metaGameProgress->additionalProgressInfo.Find("InitialData")->numbers;
        ASSERT_EQ(packets[0], 1);
        emptyLater += packets[1] == 9;
    }
    EXPECT_NEAR(emptyLater, kGames / 2, kGames * .1);
}

// What is found on the board is worth something only as long as the event has something left to win. What had been
// drawn before the event began is drawn again.
TEST(EventItems, ComeFromTheBeginningUntilTheEventIsComplete) {
    struct Board : OfflineAnswers {
        using OfflineAnswers::player;
        Board()
            : OfflineAnswers(
                  R"({"root": {"mergeBoardConfig": {"numberOfMergeGenerationResultsToStore": 5}},
                    "itemLevels": [{"groupIdAndLevel": "snow-1", "id": 7}],
                    "metaGames": [{"@PlatformMetaGameTemplate": {"id": "ice", "itemWeights": [{"groupIdAndLevel": "snow-1", "weight": 1}],
                        "schedule": {"startTime": "01/01/2000 00:00:00", "endTime": "01/01/2100 00:00:00"}}}]})",
                  R"({"coreInfo": {"timeStartMetaGames": 1, "landProgress": {"landNumber": 5}, "metaGameProgress": [
                    {"id": "ice", "startTime": 1700000000000}]}, "gameData": {}, "social": {}})") {}
        void TestBody() override {}
        int64_t Snow() {
            const auto drawn = DrawMergeBonuses(*player, *config, kNowMs, 5);
            return std::count(drawn.begin(), drawn.end(), 7);
        }
        protobuf::List<int32_t> AfterLogin(const protobuf::List<int32_t>& outcomes) {
            player->gameData->mergeGeneratesItemIds = outcomes;
            OfflineGame game{*config, *player, memory, kNowMs};
            DrawForNewEvents(game);
            return player->gameData->mergeGeneratesItemIds;
        }
    } board;
    EXPECT_EQ(board.Snow(), 5);
    EXPECT_EQ(board.AfterLogin({0, 3, 0}), (protobuf::List<int32_t>{7, 7, 7}));
    EXPECT_EQ(board.AfterLogin({0, 7, 0}), (protobuf::List<int32_t>{0, 7, 0})) << "they are there";
    board.player->coreInfo->metaGameProgress.Find("ice")->lastClaimedLevel = -1;
    EXPECT_EQ(board.Snow(), 0);
    EXPECT_EQ(board.AfterLogin({0, 3, 0}), (protobuf::List<int32_t>{0, 3, 0}));
    board.player->coreInfo->metaGameProgress.Find("ice")->startTime = 1;
    EXPECT_EQ(board.AfterLogin({0, 3, 0}), (protobuf::List<int32_t>{7, 7, 7}))
        << "it was the last run that is complete";
}
