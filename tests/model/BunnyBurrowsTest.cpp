// Games in the bunnies' burrows: what they cost, what they bring, and what the fox leaves.
#include "events/boxes/EasterBunnyGame.h"
#include "model/MetaGameService.h"
#include "schema/event_requests.h"
#include "tests/model/ActionsTest.h"

namespace {

// The first round is always won, the second always lost.
const char* const kConfig = R"({
    "currencies": [{"id": "Gems", "currencyType": "Premium"}, {"id": "Ticket"}, {"id": "Point"}, {"id": "Coins"}],
    "rewardMatrix": [{"rewardIdAndLandOrder": "a-1", "currencyTemplateId": "Coins", "amount": 7}],
    "metaGames": [{"@EasterBunnyMetaGameTemplate": {"id": "Bunny",
        "schedule": {"startTime": "01/01/2000 00:00:00", "endTime": "01/01/2100 00:00:00"},
        "associatedCurrency": "Ticket", "requiredCurrencyAmountPerPlay": 2, "associatedTournamentCurrency": "Point",
        "alternativeCurrencyToPlay": {"currencyTemplateId": "Gems", "amount": 10},
        "costToContinueAfterLose": {"currencyTemplateId": "Gems", "amount": 10},
        "numberOfThousandsOfReviveCostPerRevive": 500, "percentageChanceOfLossPerRound": [0, 100],
        "rewards": [{"level": 1, "pickWeights": [{"id": 4, "rewardKeys": ["a"], "chestIds": ["gold"]}]},
                    {"level": 2, "pickWeights": [{"id": 5, "rewardKeys": ["a"]}]}]}}]
})";

struct BunnyBurrowsTest : ActionsTest {
    BunnyBurrowsTest()
        : ActionsTest(kConfig, R"({"playerId": "me", "gameData": {}, "social": {},
              "coreInfo": {"landProgress": {"landNumber": 5}, "timeStartMetaGames": 1,
                           "currencies": [{"currencyTemplateId": "Ticket", "amount": 3}, {"currencyTemplateId": "Gems", "amount": 30}]}})") {
    }
    using Round = EasterBunnyGame::Round;

    bool Start() {
        std::optional<bool> hasBegun;
        EXPECT_TRUE(game.Start({&context, [&](const char* whyNot) { hasBegun = !whyNot; }}));
        run.Advance(2);
        return hasBegun.value();
    }
    Round Play() {
        std::optional<Round> result;
        game.PlayRound({&context, [&](Round round, const char*) { result = round; }});
        run.Advance(2);
        return result.value();
    }
    EasterBunnyGame game{
        context, *MetaGameService::GetFirstMetaGameTemplateOfType<EasterBunnyMetaGameTemplate>(context.Config())};
};

// The player leaves the screen before the answer comes, and opens it again.
TEST_F(BunnyBurrowsTest, AGameThatIsAskedForTwiceCostsOnce) {
    int begun = 0;
    for (int i = 0; i < 2; ++i) EXPECT_TRUE(game.Start({&context, [&](const char* whyNot) { begun += !whyNot; }}));
    run.Advance(3);
    EXPECT_EQ(begun, 2);
    EXPECT_TRUE(game.IsRunning());
    EXPECT_EQ(Balances(), "Ticket 1, Gems 30");
}

TEST_F(BunnyBurrowsTest, TheServerHearsOfTicketsGemsAndPointsInThisOrder) {
    EXPECT_TRUE(game.Start({}));
    const auto request = protobuf::MessageReader::Read<ReqStartEasterBunnyMeta>(server->lastRequest);
    EXPECT_EQ(TextOf(request->currenciesBefore), "Ticket 3, Gems 30, Point 0");
    EXPECT_EQ(TextOf(request->currenciesAfter), "Ticket 1, Gems 30, Point 0");
}

TEST_F(BunnyBurrowsTest, PrizesAreBankedOnceAfterARoundThatWasWon) {
    ASSERT_TRUE(Start());
    EXPECT_EQ(Balances(), "Ticket 1, Gems 30");
    EXPECT_EQ(game.TotalRounds(), 2);
    EXPECT_EQ(Play(), Round::Won);
    game.Bank();
    EXPECT_EQ(Balances(), "Ticket 1, Gems 30, Point 1, Coins 7");
    EXPECT_EQ(context.player->gameData->rewardChests.size(), 1u);
    EXPECT_FALSE(game.IsRunning());
    ExpectNoChange("banked twice", [&] { game.Bank(); });
}

TEST_F(BunnyBurrowsTest, WhatTheFoxHasIsOnlySavedByGoingOn) {
    ASSERT_TRUE(Start());
    Play();
    EXPECT_EQ(Play(), Round::Lost);
    ExpectNoChange("banked after the fox", [&] { game.Bank(); });
    EXPECT_TRUE(game.IsVideoOffered());
    EXPECT_TRUE(game.Continue(true));
    EXPECT_FALSE(game.IsLost());
    ExpectNoChange("paid for nothing", [&] { EXPECT_FALSE(game.Continue(false)); });
    EXPECT_EQ(Play(), Round::Lost);
    EXPECT_FALSE(game.IsVideoOffered());  // one in each event
    EXPECT_TRUE(game.Continue(false));
    Play();
    EXPECT_EQ(game.PriceToContinue()->amount, 15);
    EXPECT_TRUE(game.Continue(false));
    EXPECT_EQ(Balances(), "Ticket 1, Gems 5, Point 1");
    Play();
    ExpectNoChange("went on without gems", [&] { EXPECT_FALSE(game.Continue(false)); });
    game.GiveUp();
    EXPECT_FALSE(game.IsRunning());
}

// After the event's end a lost game is paid as if the player had gone on, unless they had given it up.
TEST_F(BunnyBurrowsTest, ALossIsSparedByTheEndUnlessItWasGivenUp) {
    const auto play = [&] {
        ASSERT_TRUE(Start());
        Play();
        EXPECT_EQ(Play(), Round::Lost);
    };
    const auto pay = [&] {
        const MetaGameTemplate& event = *context.Config().GetMetaGameById("Bunny");
        return TextOf(MetaGameService::PayWhatIsLeft(*context.player, event, context.Config(),
                                                     context.serverTime->NowMs() + 80 * 366 * DayMS)
                          .currencies);
    };
    play();
    EXPECT_EQ(pay(), "Coins 7");
    play();
    game.GiveUp();
    EXPECT_EQ(pay(), "");
}

TEST_F(BunnyBurrowsTest, ALateAnswerCountsOnceAndNotAfterBanking) {
    ASSERT_TRUE(Start());
    server->trouble.responseSeconds = 30;
    std::vector<Round> heard;
    const auto playUntilNobodyWaits = [&] {
        game.PlayRound({&context, [&](Round round, const char*) { heard.push_back(round); }});
        run.Advance(26);
    };
    for (int i = 0; i < 2; ++i) playUntilNobodyWaits();
    EXPECT_EQ(heard, (std::vector{Round::Unknown, Round::Won}));
    EXPECT_EQ(game.RoundsWon(), 1);
    playUntilNobodyWaits();
    game.Bank();
    run.Advance(10);
    EXPECT_FALSE(game.IsRunning());
    EXPECT_EQ(Balances(), "Ticket 1, Gems 30, Point 1, Coins 7");
}

TEST_F(BunnyBurrowsTest, ARefusedGameCostsNothing) {
    server->trouble.refuses = true;
    EXPECT_FALSE(Start());
    EXPECT_EQ(Balances(), "Ticket 3, Gems 30");
    EXPECT_FALSE(game.IsRunning());
}

}  // namespace
