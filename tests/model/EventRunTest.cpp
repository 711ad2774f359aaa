#include "model/Effects.h"
#include "model/EventNotes.h"
#include "model/EventPurchases.h"
#include "model/MetaGameService.h"
#include "model/RoundGame.h"
#include "offline/Logins.h"
#include "schema/event_requests.h"
#include "schema/friends.h"
#include "tests/model/ActionsTest.h"

namespace {

// Candy comes on Mondays, so on 7 and 14 January 2030; the bank every day but Sunday.
const char* const kConfig = R"({
    "root": {"newPlayerConfig": {"initialMetaGameEventSchedule": {}}},
    "metaGames": [
        {"@MergeGridMetaGameTemplate": {"id": "candy", "associatedCurrency": "Candy", "schedule": {"availableDaysOfWeek": [1]}}},
        {"@MergeGridMetaGameTemplate": {"id": "storm", "associatedCurrency": "Candy", "schedule": {"availableDaysOfWeek": [6]}}},
        {"@PiggyBankMetaGameTemplate": {"id": "pig", "goals": [{"pointsRequired": 10}], "mergeIntervalMakeProgress": 3,
            "piggyBankPointsPerMerge": 4, "schedule": {"availableDaysOfWeek": [1]}}},
        {"@ScratchCardMetaGameTemplate": {"id": "cards", "associatedCurrency": "ScratchCard", "numberOfCardsAutoAwardedOnStart": 2,
            "schedule": {"availableDaysOfWeek": [1]}}},
        {"@FruitLottoTournamentMetaGameTemplate": {"id": "market", "associatedCurrency": "Basket",
            "associatedCurrencies": ["Apple", "Leek"], "schedule": {"availableDaysOfWeek": [1]}}},
        {"@PickOrBankMetaGameTemplate": {"id": "eggs", "associatedCurrency": "Ticket",
            "associatedTournamentCurrency": "Round", "schedule": {"availableDaysOfWeek": [1]}}},
        {"@PlatformMetaGameTemplate": {"id": "trail", "associatedCurrency": "Snow", "schedule": {"availableDaysOfWeek": [1]}}},
        {"@FriendMessageMetaGameTemplate": {"id": "wintryhugs", "schedule": {"availableDaysOfWeek": [2]}}},
        {"@FriendMessageMetaGameTemplate": {"id": "hugs", "schedule": {"availableDaysOfWeek": [1]}}},
        {"@LadderMetaGameTemplate": {"id": "ladder", "stages": [{"numberInStage": 9}], "schedule": {"availableDaysOfWeek": [1]}}},
        {"@BingoTournamentMetaGameTemplate": {"id": "bingo", "associatedCurrency": "Ring", "schedule": {"availableDaysOfWeek": [1]}}}]})";
constexpr int64_t kDay = 86'400'000, kMonday = 1'893'974'400'000 + kDay / 2;  // noon

class EventRunTest : public testing::Test {
protected:
    MetaGameProgress& Progress(const char* id, int64_t now) {
        return MetaGameService::GetMetaGameProgress(*player, *config->GetMetaGameById(id), *config, now);
    }
    bool Begins(const char* id, int64_t now) {
        return MetaGameService::BeginRunWhenDue(*player, *config->GetMetaGameById(id), *config, now);
    }
    Shared<GameConfig> config = FromJson<GameConfig>(kConfig);
    Shared<PlayerTO> player = FromJson<PlayerTO>(
        R"({"coreInfo": {"timeStartMetaGames": 1, "landProgress": {"landNumber": 4},
            "currencies": [{"currencyTemplateId": "Candy", "amount": 7}]}, "gameData": {}, "social": {}})");
};

}  // namespace

TEST_F(EventRunTest, BeginsWithNothingOfTheLastOne) {
    EXPECT_TRUE(Begins("candy", kMonday)) << "the first";
    EXPECT_EQ(TextOf(player->coreInfo->currencies), "Candy 7") << "what was there before it";
    EXPECT_FALSE(Begins("candy", kMonday + 1)) << "still the same";
    Progress("candy", kMonday).lastClaimedLevel = 3;
    Progress("candy", kMonday).roundsProgress = {1, 2};

    EXPECT_FALSE(Begins("candy", kMonday + 2 * kDay)) << "it does not run";
    EXPECT_EQ(Progress("candy", kMonday).lastClaimedLevel, 3);
    EXPECT_TRUE(Begins("candy", kMonday + 7 * kDay));
    EXPECT_EQ(Progress("candy", kMonday).lastClaimedLevel, 0);
    EXPECT_TRUE(Progress("candy", kMonday).roundsProgress.empty());
    EXPECT_EQ(TextOf(player->coreInfo->currencies), "Candy 0");
}

// Leaving a land pays more if it was completed during the event, also when the player leaves it after the next one has
// begun.
TEST_F(EventRunTest, KnowsWhichLandWasCompletedDuringTheLastOne) {
    EXPECT_TRUE(Begins("candy", kMonday));
    NoteOf(Progress("candy", kMonday), kCompletedLandNote).longValue = 4;
    EXPECT_TRUE(Begins("candy", kMonday + 7 * kDay));
    EXPECT_EQ(NoteOf(Progress("candy", kMonday + 7 * kDay), kCompletedLandNote).longValue, 4);
}

TEST_F(EventRunTest, BeginsWithNothingThatAnotherEventHasCounted) {
    EXPECT_TRUE(Begins("candy", kMonday));
    for (const bool isKnown : {true, false}) {  // false: the event that counted has left the configuration
        if (!isKnown) config->metaGames.Erase("candy");
        player->coreInfo->metaGameProgress.Erase("storm");
        player->coreInfo->currencies.Find("Candy")->amount = 7;
        EXPECT_TRUE(Begins("storm", kMonday + 5 * kDay)) << "for the first time";
        EXPECT_EQ(TextOf(player->coreInfo->currencies), "Candy 0") << isKnown;
    }
}

TEST_F(EventRunTest, APassIsOfTheSeasonThatRunsThoughThatHasNotBegunForThePlayer) {
    protobuf::MergeFromJson(*config,
                            R"({"metaGames": [{"@TravelPassMetaGameTemplate": {"id": "pass", "productId": "pass",
        "seasonLengthInDays": 28, "daysBetweenSeasons": 2, "activeMonths": [1, 2, 3, 4]}}]})");
    player->coreInfo->timeStartTravelPass = kMonday - kDay;
    EXPECT_TRUE(Begins("pass", kMonday));
    const auto isActive = [&] { return NoteOf(Progress("pass", kMonday), EventNote::Progressive).boolValue; };
    const int64_t next = kMonday + 30 * kDay;
    RecordEventPurchase(*player, *config, "pass", {}, next);  // at a login, before events begin
    EXPECT_FALSE(isActive()) << "the last season pays no more";
    EXPECT_TRUE(Begins("pass", next));
    EXPECT_TRUE(isActive());
    EXPECT_TRUE(Begins("pass", next + 30 * kDay));
    EXPECT_FALSE(isActive());
}

TEST_F(EventRunTest, AGameOfRoundsBeginsWithoutAGame) {
    for (const int64_t week : {0, 7}) {
        EXPECT_TRUE(Begins("eggs", kMonday + week * kDay));
        EXPECT_FALSE(RoundGame::IsPlaying(Progress("eggs", kMonday + week * kDay)));
        RoundGame::Begin(Progress("eggs", kMonday + week * kDay));
    }
}

TEST_F(EventRunTest, EmptiesAllThatItCountsButTickets) {
    for (const char* event : {"market", "eggs", "trail"}) EXPECT_TRUE(Begins(event, kMonday));
    player->coreInfo->currencies.Clear();
    for (const char* id : {"Apple", "Basket", "Coins", "Leek", "Round", "Snow", "Ticket"}) {
        player->coreInfo->currencies.Put(id, protobuf::Make<CurrencyAmount>(id, 5));
    }
    for (const char* event : {"market", "eggs", "trail"}) EXPECT_TRUE(Begins(event, kMonday + 7 * kDay));
    EXPECT_EQ(TextOf(player->coreInfo->currencies), "Apple 0, Basket 0, Coins 5, Leek 0, Round 0, Snow 5, Ticket 5");
}

TEST_F(EventRunTest, KeepsBingosPointsOnlyForABoardThatStillRuns) {
    EXPECT_TRUE(Begins("bingo", kMonday));
    for (const bool isRunning : {true, false}) {
        player->coreInfo->currencies.Put("Ring", protobuf::Make<CurrencyAmount>("Ring", 12));
        const int64_t next = kMonday + (isRunning ? 7 : 14) * kDay;
        player->social->tournamentInfo.Put(
            "bingo", FromJson<TournamentInfo>(R"({"id": "bingo", "leaderboard": "of the last run"})"));
        player->social->tournamentInfo.Find("bingo")->endTime = isRunning ? next + 1 : next - kDay;
        EXPECT_TRUE(Begins("bingo", next));
        EXPECT_EQ(player->coreInfo->currencies.Find("Ring")->amount, isRunning ? 12 : 0);
    }
}

TEST_F(EventRunTest, CountsHugsOfWhichALoginTellsBeforeItBegins) {
    EXPECT_EQ(CountHug({*player, *config, kMonday}), 0);
    EXPECT_EQ(CountHug({*player, *config, kMonday}), 1);
    EXPECT_EQ(CountHug({*player, *config, kMonday + 2 * kDay}), 2) << "one that comes after the end";
    const int64_t next = kMonday + 7 * kDay;
    EXPECT_EQ(CountHug({*player, *config, next}), 0);
    EXPECT_FALSE(Begins("hugs", next)) << "it would forget the hug";
    EXPECT_EQ(Progress("hugs", next).lastClaimedLevel, 1);
}

TEST_F(EventRunTest, BringsScratchCardsAndLeavesThoseOfTheLastOne) {
    player->coreInfo->currencies.Clear();
    EXPECT_TRUE(Begins("cards", kMonday));
    EXPECT_EQ(TextOf(player->coreInfo->currencies), "ScratchCard 2");
    EXPECT_TRUE(Begins("cards", kMonday + 7 * kDay));
    EXPECT_EQ(TextOf(player->coreInfo->currencies), "ScratchCard 4");
}

TEST_F(EventRunTest, FillsPiggyBanksByEveryThirdMerge) {
    const auto points = [&](int64_t merge, int64_t now = kMonday) {
        const auto gained = MetaGameService::PointsOfMerge(*player, *config, now, merge);
        MetaGameService::UpdateMetaGameProgressives(gained, *player, *config, now);
        return gained.empty() ? 0 : gained[0].progressiveRewardGain;
    };
    EXPECT_EQ(points(2), 0);
    EXPECT_EQ(points(3), 4);
    EXPECT_EQ(points(6), 4);
    EXPECT_EQ(points(9), 4);
    EXPECT_EQ(points(12), 0) << "it is full";
    Progress("pig", kMonday).lastClaimedTime = kMonday;  // and bought
    EXPECT_EQ(points(15), 0);
    EXPECT_TRUE(Begins("pig", kMonday + 7 * kDay)) << "the next one is there for whoever has bought the last";
    EXPECT_EQ(points(18, kMonday + 7 * kDay), 4);
}
