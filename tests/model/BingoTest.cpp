#include "events/bingo/Bingo.h"

#include <numeric>

#include "model/MetaGameService.h"
#include "model/events/BingoRules.h"
#include "schema/friends.h"
#include "schema/progress.h"
#include "schema/tournaments.h"
#include "tests/model/ActionsTest.h"

namespace {

BingoRules::Card LayOut(size_t slots, int pictures, int32_t required, int32_t maxOfEachToken, uint64_t seed) {
    BingoTournamentMetaGameTemplate event;
    for (int i = 0; i < pictures; ++i) event.tokenSprites.push_back("picture");
    event.currencyAmountRequiredToCallBingo = required;
    event.maxOfEachToken = maxOfEachToken;
    return BingoRules(event).LayOut(slots, seed);
}
std::vector<int32_t> MarksOf(const BingoRules::Card& card) {
    std::vector<int32_t> marks;
    for (const BingoRules::Card::Slot& slot : card.slots) marks.push_back(slot.picture < 0 ? 0 : slot.marks);
    return marks;
}

struct BingoLinesTest : ActionsTest {
    BingoLinesTest()
        : ActionsTest(
              R"({"metaGames": [{"@BingoTournamentVersion2MetaGameTemplate": {"id": "Balls",
                "schedule": {"startTime": "01/01/2000 00:00:00", "endTime": "01/01/2100 00:00:00"},
                "rewards": [{"level": 1, "rewardkeys": ["first"]}, {"level": 2, "rewardkeys": ["second"]}]}}],
                "rewardMatrix": [{"rewardIdAndLandOrder": "first", "currencyTemplateId": "Spins", "amount": 5},
                  {"rewardIdAndLandOrder": "second", "currencyTemplateId": "Energy", "amount": 7}]})",
              R"({"coreInfo": {"landProgress": {"landNumber": 3}, "timeStartMetaGames": 1}, "gameData": {}, "social": {}})") {
    }
};

}  // namespace

TEST_F(BingoLinesTest, EachLineBringsItsOwnPrizeOnce) {
    const auto& event =
        dynamic_cast<const BingoTournamentVersion2MetaGameTemplate&>(*context.Config().GetMetaGameById("Balls"));
    const auto claimWith = [&](const std::vector<int32_t>& card) {
        MetaGameProgress& progress =
            MetaGameService::GetMetaGameProgress(*context.player, event, context.Config(), Now());
        progress.roundsProgress.clear();
        for (const int32_t ball : card) progress.roundsProgress.push_back(ball);
        return TextOf(ClaimBingoLines(context, event));
    };
    EXPECT_EQ(claimWith({0, 0, 0, 0, 0, 1, 2, 3, 4, 5}), "Spins 5");
    EXPECT_EQ(claimWith({0, 0, 0, 0, 0, 1, 2, 3, 4, 5}), "");
    EXPECT_EQ(claimWith({0, 0, 0, 0, 0, 0, 2, 3, 4, 5}), "Energy 7");
    EXPECT_EQ(Balances(), "Spins 5, Energy 7");
}

TEST(BingoTest, ACardNeedsAsManyMarksAsBingoCosts) {
    const struct {
        size_t slots;
        int pictures;
        int32_t required, maxOfEachToken;
        int shown, most;
    } cases[] = {{9, 6, 12, 0, 6, 2}, {9, 6, 4, 0, 4, 1}, {9, 12, 30, 0, 9, 4}, {9, 3, 5, 4, 3, 4}, {9, 0, 5, 0, 0, 0}};
    for (const auto& row : cases) {
        for (uint64_t seed = 1; seed < 20; ++seed) {
            const BingoRules::Card card = LayOut(row.slots, row.pictures, row.required, row.maxOfEachToken, seed);
            const std::vector<int32_t> marks = MarksOf(card);
            const int32_t total = std::accumulate(marks.begin(), marks.end(), 0);
            EXPECT_EQ(total, row.pictures > 0 ? row.required : 0);
            EXPECT_EQ(card.markOrder.size(), static_cast<size_t>(total));
            EXPECT_EQ(marks.size() - static_cast<size_t>(std::ranges::count(marks, 0)), static_cast<size_t>(row.shown));
            EXPECT_LE(*std::ranges::max_element(marks), row.most);
        }
    }
    EXPECT_EQ(LayOut(9, 6, 12, 0, 7).markOrder, LayOut(9, 6, 12, 0, 7).markOrder) << "one run has one card";
    EXPECT_NE(LayOut(9, 6, 12, 0, 7).markOrder, LayOut(9, 6, 12, 0, 8).markOrder);
}

TEST(BingoTest, RowsAndColumnsAreLines) {
    const struct {
        std::vector<int32_t> card;
        int32_t lines;
        std::string inLine;
    } cases[] = {
        {{1, 2, 3, 4, 5, 0, 0, -1, 0, 0, 6, 7, 8, 9, 1}, 1, "000001111100000"},
        {{0, 0, 0, 0, 0, 0, 2, 3, 4, 5, 0, 7, 8, 9, 1}, 2, "111111000010000"},
        {{0, 0, 0, 0, 0, 0, 0, 0, 0, 0}, 7, "1111111111"},
        {{0, 0, 0}, 0, "000"},
        {{}, 0, ""},
    };
    for (const auto& row : cases) {
        MetaGameProgress progress;
        for (const int32_t ball : row.card) progress.roundsProgress.push_back(ball);
        std::string inLine;
        for (const bool is : BingoWithBallsRules::GetBooleanListOfBingoBallsInCompleteLines(progress))
            inLine += is ? '1' : '0';
        EXPECT_EQ(inLine, row.inLine);
        EXPECT_EQ(BingoWithBallsRules::GetNumberOfCompletedLinesInBingoGame(progress), row.lines) << row.inLine;
    }
}

TEST(BingoTest, WhoHasAllPointsHasTakenAPrize) {
    BingoTournamentMetaGameTemplate event;
    event.associatedCurrency = "Points";
    event.currencyAmountRequiredToCallBingo = 12;
    for (const int32_t last : {1, 3}) {
        auto prizes = protobuf::Make<TournamentRewards>();
        prizes->minPosition = last;
        event.tournamentRewards.Add(prizes);
    }
    LeaderBoardTO board;
    for (const int64_t points : {14, 12, 11}) {
        auto player = protobuf::Make<PlayerInfoTO>();
        player->currencies.Put("Points", protobuf::Make<CurrencyAmount>("Points", points));
        board.players.Add(player);
    }
    board.players.Add(protobuf::Make<PlayerInfoTO>());
    EXPECT_EQ(BingoRules(event).GetNumOfRemainingPrizes(board), 1);
}
