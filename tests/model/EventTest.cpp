#include <gtest/gtest.h>

#include <sstream>

#include "app/LocalisationRepository.h"
#include "codec/Registry.h"
#include "engine/core/DateUtils.h"
#include "events/base/MetaGameUI.h"
#include "model/MetaGameService.h"
#include "model/events/PiggyBankRules.h"
#include "schema/config.h"
#include "schema/event_requests.h"
#include "schema/land_progress.h"
#include "schema/model_types.h"
#include "schema/rewards.h"
#include "schema/tournaments.h"
#include "schema/tribe.h"
#include "tests/model/Records.h"

namespace {

constexpr int64_t kHour = 3'600'000, kDay = 24 * kHour;
int64_t At(int month, int day, int hour = 12) {  // of 2030, which begins on a Tuesday
    return DateUtils::DateTimeToUnixMs(DateTime(CalendarTime{2030, month, day, hour}));
}

// One event of each kind of calendar. New players have the sequence of initialMetaGameEventSchedule first.
const char* const kConfig = R"({
    "root": {"newPlayerConfig": {"initialMetaGameEventSchedule": {"cooldownMins": 60, "durations": [
        {"lengthInHours": 24, "metaGameId": "candy"}, {"metaGameId": "weekly"}, {"lengthInHours": 48, "metaGameId": "dates"},
        {"lengthInHours": 24}]}}},
    "metaGames": [
        {"@MergeGridMetaGameTemplate": {"id": "candy", "associatedCurrency": "Candy", "slotSymbolType": "Event_Candy", "slotMachineDisplayPriority": 1, "schedule": {"availableDaysOfWeek": [1, 2, 3, 4, 5]}}},
        {"@TournamentMetaGameTemplate": {"id": "weekly", "associatedCurrency": "Cups", "slotSymbolType": "Event_TournamentFrog", "slotMachineDisplayPriority": 1, "additionalDaysToStoreLeaderboards": 2,
            "minCurrencyToJoinLeaderboard": 3, "requiredLand": 4, "schedule": {"availableDaysOfWeek": [1]}}},
        {"@StandardIdleMetaGameTemplate": {"id": "dates", "associatedCurrency": "Eggs",
            "schedule": {"startTime": "01/03/2030 00:00:00", "endTime": "05/03/2030 00:00:00"}}},
        {"@StandardIdleMetaGameTemplate": {"id": "weak", "slotSymbolType": "Event_Halloween", "slotMachineDisplayPriority": 2, "metaGameIdsDeactivateCurrentMetaWhenActive": ["none", "dates"],
            "schedule": {"availableDaysOfWeek": [1, 2, 3, 4, 5, 6], "offStartTime": "10/03/2030 00:00:00", "offEndTime": "12/03/2030 00:00:00"}}},
        {"@PiggyBankMetaGameTemplate": {"id": "pig", "slotMachineDisplayPriority": 3, "goals": [{"pointsRequired": 100}, {"pointsRequired": 250}, {"pointsRequired": 500}],
            "schedule": {"availableDaysOfWeek": [2, 3]}}},
        {"@TravelPassMetaGameTemplate": {"id": "spring", "daysAfterFirstMetaToStart": 1, "seasonLengthInDays": 28, "daysBetweenSeasons": 2,
            "activeMonths": [1, 2, 3, 4]}},
        {"@TravelPassMetaGameTemplate": {"id": "autumn", "daysAfterFirstMetaToStart": 1, "seasonLengthInDays": 28, "daysBetweenSeasons": 2,
            "activeMonths": [9]}},
        {"@StandardIdleMetaGameTemplate": {"id": "unscheduled"}},
        {"@_UnknownMetaGameTemplate": {"id": "future", "_inheritanceType": 105}}]})";

class EventTest : public testing::Test {
protected:
    EventTest() { core.timeStartMetaGames = At(1, 2); }  // a Wednesday; the sequence ends on Sunday 6th, 12:00
    const MetaGameTemplate& Event(std::string_view id) const { return *std::as_const(*config).GetMetaGameById(id); }
    std::string Running(int64_t nowMs) const {
        std::string ids;
        for (const std::string& id : MetaGameService::GetInProgressMetaGames(*player, *config, nowMs)) ids += id + " ";
        return ids;
    }
    MetaGameProgress& Progress(std::string_view id, int64_t nowMs) {
        return MetaGameService::GetMetaGameProgress(*player, Event(id), *config, nowMs);
    }

    Shared<GameConfig> config = FromJson<GameConfig>(kConfig);
    Shared<PlayerTO> player =
        FromJson<PlayerTO>(R"({"coreInfo": {"landProgress": {"landNumber": 4}}, "gameData": {}, "social": {}})");
    PlayerCoreTO& core = *player->coreInfo;
};

}  // namespace

TEST_F(EventTest, RunByTheirCalendars) {
    const struct {
        int64_t now;
        const char* running;
    } cases[] = {
        {At(1, 2), "candy "},  // the sequence for new players; the slot without length is passed over
        {At(1, 3), "dates "},
        {At(1, 5, 11), "dates "},
        {At(1, 5), ""},         // a pause of the sequence
        {At(1, 6), "spring "},  // only the pass runs in the hour of rest
        {At(1, 6, 13) - 1, "spring "},
        {At(1, 7), "candy weekly weak spring "},
        {At(1, 8), "candy weak pig spring "},
        {At(1, 31), "candy weak spring "},  // 28 days after the 3rd, to the hour
        {At(1, 31) + 1, "candy weak "},     // between two seasons
        {At(2, 2) + 1, "weak spring "},
        {At(3, 1, 0), "candy spring "},  // dates exclude their own instants, but pauses include theirs
        {At(3, 1, 1), "candy dates spring "},
        {At(3, 5, 0), "candy pig spring "},
        {At(3, 11), "candy weekly spring "},
        {At(3, 13), "candy weak pig spring "},
        {At(9, 10), "candy weak pig autumn "},
        {At(7, 10), "candy weak pig "},  // no pass has this month
    };
    for (const auto& [now, running] : cases) {
        const CalendarTime date = DateUtils::UnixMsToDateTime(now).Calendar();
        SCOPED_TRACE(std::to_string(date.month) + "/" + std::to_string(date.day) + " " + std::to_string(date.hour));
        EXPECT_EQ(Running(now), running);
    }
    core.timeStartMetaGames = 0;
    EXPECT_EQ(Running(At(1, 7)), "") << "the player has not met events yet";
}

TEST_F(EventTest, OneOfThemIsOnTheReels) {
    const auto shown = [&](int64_t nowMs) {
        const MetaGameTemplate* event = MetaGameService::GetMetaGameToAddToSlot(*player, *config, nowMs);
        return event ? event->id.str() : "";
    };
    EXPECT_EQ(shown(At(1, 8)), "weak") << "a piggy bank has no symbol";
    EXPECT_EQ(shown(At(3, 11)), "candy") << "of two that count as much the first by name";
    EXPECT_EQ(shown(At(1, 6)), "") << "only the pass runs";
}

TEST_F(EventTest, StartAndEnd) {
    const struct {
        const char* id;
        int64_t now, start, end;
    } cases[] = {
        {"weekly", At(1, 4), At(1, 3), At(1, 5)},  // whichever event is asked for, the sequence counts
        {"weekly", At(1, 9), At(1, 7, 0), At(1, 8, 0)},
        {"dates", At(5, 5), At(3, 1, 0), At(3, 5, 0)},
        {"spring", At(1, 20), At(1, 3), At(1, 31)},
        {"spring", At(2, 3), At(2, 2), At(3, 2)},
        {"unscheduled", At(2, 3), 0, 0},
    };
    for (const auto& row : cases) {
        SCOPED_TRACE(row.id);
        EXPECT_EQ(MetaGameService::GetStartTime(*player, *config, Event(row.id), row.now), row.start);
        EXPECT_EQ(MetaGameService::GetEndTime(*player, *config, Event(row.id), row.now), row.end);
    }
}

TEST_F(EventTest, LeaderboardsStayForThoseOnThem) {
    const auto isKept = [&](int day) {
        return MetaGameService::IsInProgress(*player, *config, Event("weekly"), At(1, day), {.timeAfterEnd = true});
    };
    EXPECT_FALSE(isKept(9));
    Progress("weekly", At(1, 7));
    PlayerCurrencyService().TopUpCurrency(core, "Cups", 2);
    EXPECT_TRUE(isKept(9));
    EXPECT_FALSE(isKept(8)) << "only the day so many after the last is looked at";
    EXPECT_FALSE(isKept(16)) << "the next run went by without the player";
    Progress("weekly", At(1, 7)).startTime += HourMS;
    EXPECT_FALSE(isKept(9)) << "these are the points of a new player's first cup";
    Progress("weekly", At(1, 7)).startTime -= HourMS;
    EXPECT_EQ(MetaGameService::GetEndTime(*player, *config, Event("weekly"), At(1, 8), true), At(1, 10, 0));

    const auto weekly = MetaGame::Of(Event("weekly"));
    EXPECT_FALSE(MetaGameService::IsPlayerInLeaderboard(core, *weekly->AsTournament()));
    PlayerCurrencyService().TopUpCurrency(core, "Cups", 1);
    EXPECT_TRUE(MetaGameService::IsPlayerInLeaderboard(core, *weekly->AsTournament()));
    core.landProgress->landNumber = 3;
    EXPECT_FALSE(isKept(7));
    EXPECT_TRUE(MetaGameService::IsInProgress(*player, *config, Event("weekly"), At(1, 7), {.landRequirement = false}));
}

TEST_F(EventTest, AnOpenedPiggyBankComesBack) {
    Progress("pig", At(1, 8)).lastClaimedTime = At(1, 8, 13);
    EXPECT_FALSE(MetaGameService::IsInProgress(*player, *config, Event("pig"), At(1, 9)));
    EXPECT_TRUE(MetaGameService::IsInProgress(*player, *config, Event("pig"), At(1, 15)));
}

TEST_F(EventTest, APassThatWasBegunIsTheOneOfItsSeason) {
    Progress("autumn", At(1, 20));
    EXPECT_EQ(Running(At(1, 31)), "candy weak autumn ");
    EXPECT_EQ(Running(At(2, 5)), "candy weak pig spring ");
}

TEST_F(EventTest, CurrenciesNameTheirEvents) {
    const auto isRunning = [&](const char* currencies, int64_t now) {
        return MetaGameService::AnyInProgressMetaGamesWithCurrencyIds(Amounts(currencies), *player, *config, now);
    };
    EXPECT_TRUE(isRunning("Coins 1, Cups 1", At(1, 7)));
    EXPECT_FALSE(isRunning("Coins 1, Cups 1", At(1, 8)));
    EXPECT_TRUE(MetaGameService::IsCurrencyMetaGameCurrency(Amounts("Cups 1"), *config));
    EXPECT_FALSE(MetaGameService::IsCurrencyMetaGameCurrency(Amounts("Coins 1"), *config));
}

TEST_F(EventTest, ProgressIsKeptForEachEvent) {
    EXPECT_EQ(MetaGameService::GetProgressLevel(core, "candy"), 1);
    MetaGameProgress& candy = Progress("candy", At(1, 8));
    EXPECT_EQ(candy.startTime, At(1, 7, 0));
    MetaGameService::IncreaseClaimedLevel(*player, Event("candy"), *config, At(1, 8));
    EXPECT_EQ(MetaGameService::GetProgressLevel(core, "candy"), 2);
    core.landProgress->landNumber = 9;
    EXPECT_EQ(MetaGameService::GetRewardLandNumber("candy", core), 4) << "it pays by the land on which it began";
    EXPECT_EQ(MetaGameService::GetRewardLandNumber("weekly", core), 9);

    candy.roundsProgress = {1, 5};
    protobuf::MessageList<MetaGameProgress> fromServer;
    fromServer.Add(FromJson<MetaGameProgress>(R"({"id": "unheard", "lastClaimedLevel": 7})"));
    fromServer.Add(FromJson<MetaGameProgress>(R"({"id": "candy", "lastClaimedLevel": 6, "roundsProgress": [2]})"));
    MetaGameService::UpdateMetaGameProgress(core, fromServer);
    EXPECT_EQ(candy.roundsProgress, std::vector<int32_t>{2});
    EXPECT_EQ(candy.lastClaimedLevel, 6);
    EXPECT_EQ(core.metaGameProgress.size(), 1u);
    EXPECT_EQ(MetaGameService::GetRewardLandNumber("candy", core), 4);
}

TEST_F(EventTest, PointsFillThePiggyBank) {
    const auto gain = [&](int points) {
        protobuf::MessageList<ProgressiveMetaGameReward> gained;
        gained.Add(FromJson<ProgressiveMetaGameReward>(R"({"metaGameId": "unheard", "progressiveRewardGain": 5})"));
        ProgressiveMetaGameReward& added = gained.Add();
        added.metaGameId = "pig";
        added.progressiveRewardGain = points;
        MetaGameService::UpdateMetaGameProgressives(gained, *player, *config, At(1, 8));
        return std::pair(Progress("pig", 0).lastClaimedLevel,
                         MetaGameService::GetProgressiveAmount(*player, Event("pig"), *config, 0));
    };
    EXPECT_EQ(gain(99), std::pair(0, int64_t{99}));
    EXPECT_EQ(gain(1), std::pair(1, int64_t{100}));
    EXPECT_EQ(gain(500), std::pair(3, int64_t{600}));
    EXPECT_EQ(gain(50), std::pair(3, int64_t{650}));
    EXPECT_EQ(gain(-600), std::pair(3, int64_t{50})) << "a level is never lost";
    MetaGameService::UpdateMetaGameProgressivesAfterClaim("pig", 20, *player, *config, At(1, 8));
    MetaGameService::UpdateMetaGameProgressivesAfterClaim("candy", 20, *player, *config, At(1, 8));
    EXPECT_EQ(MetaGameService::GetProgressiveAmount(*player, Event("pig"), *config, 0), 30);
    EXPECT_EQ(MetaGameService::GetProgressiveAmount(*player, Event("candy"), *config, 0), 0);
}

TEST_F(EventTest, AGoalOfThePiggyBankIsReachedByExactlySoManyPoints) {
    const PiggyBankRules bank(static_cast<const PiggyBankMetaGameTemplate&>(Event("pig")));
    const std::pair<int64_t, int32_t> kReached[] = {{99, 0},    {100, 100}, {249, 100},
                                                    {250, 250}, {500, 500}, {501, 500}};
    for (const auto& [points, reached] : kReached) {
        const PiggyBankGoal* goal = bank.GetHighestAchievedGoal(points);
        EXPECT_EQ(goal ? int32_t{goal->pointsRequired} : 0, reached) << points;
    }
}

TEST_F(EventTest, TheTribeIsAskedSoOftenADay) {
    MetaTribeHelpProgress& help = MetaGameService::GetMetaGameTribeHelpProgress(core, "candy", At(1, 8, 23));
    help.amountMetaRequestToday = 2;
    MetaGameService::UpdateProgressIfRequired(core, "candy", At(1, 9, 0) - 1000);
    EXPECT_EQ(help.amountMetaRequestToday, 2);
    MetaGameService::UpdateProgressIfRequired(core, "candy", At(1, 9, 0));
    EXPECT_EQ(help.amountMetaRequestToday, 0);
    EXPECT_EQ(help.lastResetTimeMetaRequest, At(1, 10, 0) - 1000);
}

// ---- What the kinds answer

TEST_F(EventTest, ButtonsShowTheWayToTheNextReward) {
    const char* const levels = R"([{"level": 1, "cost": [{"amount": 50}]}, {"level": 2, "cost": [{"amount": 80}]}])";
    const char* const tiers = R"([{"level": 1, "progressAmountCost": 10}, {"level": 2, "progressAmountCost": 20}])";
    const char* const hugs = R"([{"requiredAmount": 5}, {"requiredAmount": 10}, {"requiredAmount": 20}])";
    const char* const stages = R"([{"level": 9}, {"level": 4}])";
    using Values = MetaButtonProgressValues;
    const struct {
        const char *kind, *rewardField, *rewards;
        int points, claimed;
        Values shown;
    } cases[] = {
        {"MergeGrid", "rewardsForCollectingCurrency", levels, 70, 0, {70, 50}},
        {"MergeGrid", "rewardsForCollectingCurrency", levels, 70, 2, {1, 1}},
        {"ChestRewards", "rewards", levels, 20, 1, {20, 80}},
        {"Tournament", "progressiveRewards", levels, 70, 1, {20, 80}},
        {"Tournament", "progressiveRewards", levels, 70, 2, {70, 70}},
        {"TravelPass", "regularRewards", tiers, 9, 0, {9, 10, 0, 0}},
        {"TravelPass", "regularRewards", tiers, 10, 0, {0, 20, 0, 1}},
        {"TravelPass", "regularRewards", tiers, 35, 0, {20, 20, 0, 2}},
        {"TravelPass", "regularRewards", "[]", 35, 0, {0, 0, 0, 0}},
        {"FriendMessage", "rewardInfo", hugs, 0, 7, {2, 5, 0, 1}},
        {"FriendMessage", "rewardInfo", hugs, 0, 3, {3, 5, 0, 0}},
        {"FriendMessage", "rewardInfo", hugs, 0, 20, {1, 1, 0, 3}},
        {"FriendMessage", "rewardInfo", "[]", 0, 3, {1, 1, 0, 0}},
        {"FriendMessage", "rewardInfo", hugs, 0, 0, {}},
        {"JigsawLottoTournament", "stageRewards", stages, 3, 0, {3, 4, 0, 0}},
        {"JigsawLottoTournament", "stageRewards", stages, 6, 4, {6, 9, 4, 4}},
        {"JigsawLottoTournament", "stageRewards", stages, 9, 9, {9, 9, 4, 4}},
        {"JigsawLottoTournament", "stageRewards", "[]", 9, 9, {}},
    };
    for (const auto& row : cases) {
        SCOPED_TRACE(std::string(row.kind) + " " + std::to_string(row.points) + " " + std::to_string(row.claimed));
        auto one = FromJson<GameConfig>(std::string(R"({"metaGames": [{"@)") + row.kind +
                                        R"(MetaGameTemplate": {"id": "it", )" + R"("associatedCurrency": "Points", ")" +
                                        row.rewardField + "\": " + row.rewards + "}}]}");
        core.currencies.Clear();
        PlayerCurrencyService().TopUpCurrency(core, "Points", row.points);
        MetaGameProgress progress;
        progress.lastClaimedLevel = row.claimed;
        progress.roundsProgress = {row.claimed};
        EXPECT_EQ(MetaGame::Of(*one->metaGames.Find("it"))->GetButtonProgressValue(*player, progress), row.shown);
    }
    EXPECT_FLOAT_EQ((Values{15, 10, 0}.normalizedProgress()), 1);
    EXPECT_FLOAT_EQ((Values{7, 9, 5}.normalizedProgress()), 0.5);
    EXPECT_FLOAT_EQ((Values{5, 5, 5}.normalizedProgress()), 0);
}

TEST_F(EventTest, FightsBringEventCurrencies) {
    const auto event = FromJson<GameConfig>(R"({"metaGames": [{"@StandardIdleMetaGameTemplate": {"id": "it",
        "additionalRewardsForNewGameState": [{"gameState": "Steal", "rewards": [{"currencyTemplateId": "Eggs", "amount": 5}]}]}}]})");
    const auto kind = MetaGame::Of(*std::as_const(*event).GetMetaGameById("it"));
    EXPECT_EQ(TextOf(kind->GetRewardCurrencies(GameState::Steal, false)), "Eggs 5");
    EXPECT_EQ(TextOf(kind->GetRewardCurrencies(GameState::Steal, true)), "");
    EXPECT_EQ(TextOf(kind->GetRewardCurrencies(GameState::Attack, false)), "");
}

TEST_F(EventTest, LeaderboardsDifferByKind) {
    const std::string ownPoints =
        R"("associatedTournamentCurrency": "Points", "additionalDaysToStoreLeaderboards": 2, "minCurrencyToJoinLeaderboard": 3)";
    const struct {
        const char* kind;
        std::string fields;
        const char* points;
        int pointsToJoin, daysKept;
        const char *title, *icon, *token, *rewardPopup;
    } cases[] = {
        {"Tournament",
         R"("additionalDaysToStoreLeaderboards": 2, "minCurrencyToJoinLeaderboard": 3, "tournamentTrohpyIconName": "cup")",
         "Coins", 3, 2, "by id", "cup", "coin", "Prizes"},
        {"BingoTournament", R"("tokenIcon": "ball")", "Coins", 0, 0, "by id", "", "ball", "Prizes"},
        {"PickOrBank", ownPoints, "Points", 3, 2, "by id", "", "coin", "Prizes"},
        {"PickShufflePacket", ownPoints, "Points", 3, 2, "by id", "", "", "TournamentRewardsDialog"},
        {"EasterBunny", ownPoints, "Points", 3, 0, "by name", "egg", "coin", "Prizes"},
        {"DealOrNoDeal", ownPoints, "Points", 0, 0, "by name", "egg", "coin", "Prizes"},
    };
    LocalisationRepository texts(Language::English);
    texts.AddMockTranslation("TournamentMetaGame_Title_it", "by id");
    texts.AddMockTranslation("Name_MetaTitle", "by name");
    for (const auto& row : cases) {
        SCOPED_TRACE(row.kind);
        const auto one = FromJson<GameConfig>(
            R"({"currencies": [{"id": "Coins", "iconName": "coin"}], "metaGames": [{"@)" + std::string(row.kind) +
            R"(MetaGameTemplate": {"id": "it", "nameTextId": "Name", "iconName": "egg", "associatedCurrency": "Coins",
            "rewardPopupPrefabName": "Prizes", "tournamentRewards": [{"minPosition": 20}, {"minPosition": 3}], )" +
            row.fields + "}}]}");
        const MetaGameTemplate& event = *std::as_const(*one).GetMetaGameById("it");
        const auto behaviour = MetaGame::Of(event);
        const ITournamentMetaGame& board = *behaviour->AsTournament();
        const auto shown = MetaGameUI::Of(event);

        EXPECT_EQ(board.GetTournamentCurrencyID(), row.points);
        EXPECT_EQ(board.GetMinCurrencyToJoinLeaderboard(), row.pointsToJoin);
        EXPECT_EQ(board.GetAdditionalDaysToStoreLeaderboards(), row.daysKept);
        EXPECT_EQ(board.GetMinPositionForRewards(), 20);
        EXPECT_EQ(shown->GetTournamentTitle(texts), row.title);
        EXPECT_EQ(shown->GetTournamentIconName(), row.icon);
        EXPECT_EQ(shown->GetDispenseTokenSpriteName(*one), row.token);
        EXPECT_EQ(shown->GetRewardPopupPath(), std::string("UI/MetaGame/") + row.rewardPopup);
    }
}

TEST_F(EventTest, EveryKindIsKnown) {
    int kinds = 0;
    for (const protobuf::ClassInfo* kind : protobuf::AllClasses()) {
        if (kind->base != &MetaGameTemplate::Info || kind->typeNumber == 0) continue;
        const std::unique_ptr<protobuf::Message> made(kind->create());
        const auto& event = static_cast<const MetaGameTemplate&>(*made);
        EXPECT_NE(typeid(*MetaGame::Of(event)), typeid(MetaGame)) << kind->name;
        EXPECT_NE(typeid(*MetaGameUI::Of(event)), typeid(MetaGameUI)) << kind->name;
        const protobuf::ClassInfo* read =
            protobuf::PolymorphismRegistry::Find(MetaGameTemplate::Info, kind->typeNumber);
        EXPECT_EQ(read, kind) << kind->name << " has the type number of " << read->name;
        ++kinds;
    }
    EXPECT_GT(kinds, 0);
}
