#include "events/lotto/LottoClaims.h"

#include "model/events/FruitLottoRules.h"
#include "model/events/JigsawLottoRules.h"
#include "schema/progress.h"
#include "tests/model/EventActionsTest.h"

namespace {

const char* const kConfig = R"({
    "rewardMatrix": [{"rewardIdAndLandOrder": "coins", "currencyTemplateId": "Standard", "amount": 100}],
    "metaGames": [
        {"@FruitLottoTournamentMetaGameTemplate": {"id": "market", "schedule": {"startTime": "01/01/2000 00:00:00", "endTime": "01/01/2100 00:00:00"},
            "associatedCurrency": "Baskets", "currencyAmountRequiredToCallBingo": 3, "columnRewards": [
            {"level": 0, "cost": [{"currencyTemplateId": "Apples", "amount": 3}, {"currencyTemplateId": "Pears", "amount": 2}], "rewardkeys": ["coins"]},
            {"level": 1, "cost": [{"currencyTemplateId": "Apples", "amount": 5}, {"currencyTemplateId": "Grapes", "amount": 1}], "chestIds": ["gold"]}]}},
        {"@FruitLottoTournamentMetaGameTemplate": {"id": "closed", "schedule": {"startTime": "01/01/2000 00:00:00", "endTime": "01/01/2001 00:00:00"},
            "columnRewards": [{"level": 0, "cost": [{"currencyTemplateId": "Apples", "amount": 1}], "rewardkeys": ["coins"]}]}},
        {"@JigsawLottoTournamentMetaGameTemplate": {"id": "jigsaw", "associatedCurrency": "Pieces", "stageRewards": [
            {"level": 25}, {"level": 10}, {"level": 50}]}},
        {"@JigsawLottoTournamentMetaGameTemplate": {"id": "small", "associatedCurrency": "Pieces", "stageRewards": [{"level": 20}]}}]})";

struct LottoTest : EventActionsTest {
    LottoTest() : EventActionsTest(kConfig) {}
};

}  // namespace

TEST_F(LottoTest, AFullColumnIsPaidOnceAndKeepsItsFruits) {
    const auto& market = Event<FruitLottoTournamentMetaGameTemplate>("market");
    const auto& closed = Event<FruitLottoTournamentMetaGameTemplate>("closed");
    const MetaGameReward &first = *market.columnRewards.Find(0), &second = *market.columnRewards.Find(1);
    Hold("Apples 4, Pears 1, Grapes 1");
    Progress("market"), Progress("closed");
    EXPECT_EQ(FruitLottoRules(market).GetButtonProgressValue(*context.player, Progress("market")).normalizedProgress(),
              9 / 11.f);
    ExpectNoChange("a pear is missing", [&] { EXPECT_FALSE(LottoClaims::Claim(context, market, first)); });
    ExpectNoChange("an apple is missing", [&] { EXPECT_FALSE(LottoClaims::Claim(context, market, second)); });
    ExpectNoChange("it is over",
                   [&] { EXPECT_FALSE(LottoClaims::Claim(context, closed, *closed.columnRewards.Find(0))); });

    Hold("Apples 5, Pears 2, Grapes 1");
    ASSERT_TRUE(LottoClaims::Claim(context, market, first));
    EXPECT_EQ(Balances(), "Apples 5, Pears 2, Grapes 1, Standard 100");
    const auto heard = Heard();
    ASSERT_EQ(heard.size(), 1u);
    EXPECT_TRUE(heard[0].starts_with(
        R"(67 ClaimLottoMetaRewards {"metaGameId": "market", "rewardIndexesToClaim": [0], "currenciesBefore")"))
        << heard[0];
    ExpectNoChange("it was paid", [&] { EXPECT_FALSE(LottoClaims::Claim(context, market, first)); });
    const auto chest = LottoClaims::Claim(context, market, second);
    ASSERT_TRUE(chest);
    EXPECT_EQ(chest->gachaIds, std::vector<std::string>{"gold"});
    EXPECT_EQ(context.player->gameData->rewardChests.Find("gold")->numberOfFreeOpenings, 1) << "until it is opened";
}

TEST_F(LottoTest, EverythingGoesToMarketOnce) {
    const FruitLottoRules market(Event<FruitLottoTournamentMetaGameTemplate>("market"));
    MetaGameProgress& progress = Progress("market");
    Hold("Baskets 2");
    EXPECT_FALSE(market.CanCallBingo(core, progress));
    Hold("Baskets 3");
    EXPECT_TRUE(market.CanCallBingo(core, progress));
    progress.lastClaimedLevel = 1;
    EXPECT_FALSE(market.CanCallBingo(core, progress));
    progress.roundsProgress = {0};
    EXPECT_FALSE(market.IsComplete(*context.player)) << "a column is still to be filled";
    progress.roundsProgress = {1, 0};
    EXPECT_TRUE(market.IsComplete(*context.player)) << "more fruit would bring nothing";
}

TEST_F(LottoTest, StagesOfAJigsawStayClaimedWhenItsPictureComesLater) {
    Progress("jigsaw").roundsProgress = {10};
    MetaGameService::TakeDrawnProgress(
        core, *FromJson<MetaGameProgress>(
                  R"({"id": "jigsaw", "additionalProgressInfo": [{"id": "InitialData", "numbers": [2, 1]}]})"));
    EXPECT_TRUE(JigsawLottoRules::DrawnPicture(Progress("jigsaw")));
    EXPECT_EQ(Progress("jigsaw").roundsProgress, (protobuf::List<int32_t>{10}));
    MetaGameService::TakeDrawnProgress(core,
                                       *FromJson<MetaGameProgress>(R"({"id": "jigsaw", "roundsProgress": [10, 25]})"));
    EXPECT_EQ(Progress("jigsaw").roundsProgress, (protobuf::List<int32_t>{10})) << "the game has yet to pay the other";
}

TEST_F(LottoTest, TheJigsawsButtonFillsFromStageToStage) {
    const struct {
        const char* event;
        std::vector<int32_t> claimed;
        int32_t pieces;
        MetaButtonProgressValues shown;
    } cases[] = {{"jigsaw", {}, 7, {7, 10, 0, 0}},
                 {"jigsaw", {25, 10}, 30, {30, 50, 25, 25}},
                 {"jigsaw", {10, 25, 50}, 60, {60, 50, 25, 25}},
                 {"small", {20}, 20, {20, 20, 0, 0}}};
    for (const auto& row : cases) {
        core.currencies.Clear();
        context.playerCurrencyService->TopUpCurrency(core, "Pieces", row.pieces);
        auto& claimed = Progress(row.event).roundsProgress;
        claimed.clear();
        for (const int32_t stage : row.claimed) claimed.push_back(stage);
        EXPECT_EQ(MetaGame::Of(*context.Config().GetMetaGameById(row.event))
                      ->GetButtonProgressValue(*context.player, Progress(row.event)),
                  row.shown)
            << row.event << " " << row.pieces;
    }
}
