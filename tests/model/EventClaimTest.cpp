#include "events/base/EventClaims.h"

#include "app/EnvBuildConfig.h"
#include "model/EventNotes.h"
#include "schema/event_requests.h"
#include "schema/progress.h"
#include "services/StandIns.h"
#include "tests/model/EventActionsTest.h"

namespace {

const char* const kConfig = R"({
    "rewardMatrix": [{"rewardIdAndLandOrder": "coins-1", "currencyTemplateId": "Standard", "amount": 100},
                     {"rewardIdAndLandOrder": "coins-5", "currencyTemplateId": "Standard", "amount": 1000},
                     {"rewardIdAndLandOrder": "gems", "currencyTemplateId": "Premium", "amount": 5}],
    "metaGames": [
        {"@MergeGridMetaGameTemplate": {"id": "candy", "associatedCurrency": "Candy", "rewardsForCollectingCurrency": [
            {"level": 1, "cost": [{"currencyTemplateId": "Candy", "amount": 10}], "rewardkeys": ["coins", "gems"],
             "additionalRewardsPercentage": 50, "minsToClaimAdditionalRewards": 60},
            {"level": 2, "cost": [{"currencyTemplateId": "Candy", "amount": 20}], "rewardkeys": ["coins"]},
            {"level": 3, "cost": [{"currencyTemplateId": "Candy", "amount": 30}], "rewardkeys": ["coins"],
             "additionalRewardsPercentage": 50, "minsToClaimAdditionalRewards": 60}]}},
        {"@TournamentMetaGameTemplate": {"id": "cup", "associatedCurrency": "Cups", "progressiveRewards": [
            {"level": 1, "cost": [{"amount": 100}], "rewardkeys": ["gems"]}, {"level": 2, "cost": [{"amount": 100}], "rewardkeys": ["gems"]},
            {"level": 3, "cost": [{"amount": 100}], "rewardkeys": ["gems"]}]}},
        {"@MoveLandIdleMetaGameTemplate": {"id": "points", "rewards": [
            {"level": 1, "progressAmountCost": 50, "rewardkeys": ["gems"]}, {"level": 2, "progressAmountCost": 50, "rewardkeys": ["gems"]},
            {"level": 3, "progressAmountCost": 100, "rewardkeys": ["gems"]}]}},
        {"@MergeGridMetaGameTemplate": {"id": "lines", "associatedCurrency": "Balls", "rewardsForCollectingCurrency": [
            {"level": 1, "rewardkeys": ["gems"]}]}},
        {"@PiggyBankMetaGameTemplate": {"id": "pig", "goals": [{"pointsRequired": 5}]}},
        {"@ScratchCardMetaGameTemplate": {"id": "cards", "associatedCurrency": "ScratchCard", "numberOfCardsAutoAwardedOnStart": 2,
            "schedule": {"availableDaysOfWeek": [1, 2, 3, 4, 5, 6, 7]}, "rewards": [
            {"level": 1, "progressAmountCost": 50, "rewardkeys": ["gems"]}, {"level": 2, "progressAmountCost": 50, "rewardkeys": ["gems"]},
            {"level": 3, "progressAmountCost": 100, "rewardkeys": ["gems"]}]}},
        {"@MergeGridMetaGameTemplate": {"id": "sweets", "associatedCurrency": "Sweets", "schedule": {"availableDaysOfWeek": [1, 2, 3, 4, 5, 6, 7]},
            "rewardsForCollectingCurrency": [{"level": 1, "cost": [{"currencyTemplateId": "Sweets", "amount": 10}], "rewardkeys": ["gems"]}]}},
        {"@TravelPassMetaGameTemplate": {"id": "pass", "associatedCurrency": "Candy", "travelPassRewards": [
            {"level": 1, "cost": [{"currencyTemplateId": "Candy", "amount": 10}], "rewardkeys": ["gems"]}]}}]})";

struct EventClaimTest : EventActionsTest {
    EventClaimTest() : EventActionsTest(kConfig) {}
};

std::vector<int32_t> LevelsOf(const ClaimedLevels& claimed) {
    std::vector<int32_t> levels;
    for (const ClaimedLevel& level : claimed) levels.push_back(level.level);
    return levels;
}

}  // namespace

TEST_F(EventClaimTest, AllThatCanBePaidForIsClaimedAtOnce) {
    const struct {
        const char *event, *balances;
        int64_t lastClaimedMinutesAgo;
        std::vector<int32_t> claimed, early;
        const char* after;
    } cases[] = {
        {"candy", "Candy 9", 10, {}, {}, "Candy 9"},
        {"candy", "Candy 35", 61, {1, 2}, {}, "Candy 5, Standard 2000, Premium 5"},
        {"candy", "Candy 10", 10, {1}, {1}, "Candy 0, Standard 1500, Premium 7"},
        {"candy", "Candy 99", 61, {1, 2, 3}, {3}, "Candy 39, Standard 3500, Premium 5"},
        {"cup", "Cups 250", 10, {1, 2}, {}, "Cups 250, Premium 10"},  // points are held, not spent
        {"lines", "Balls 9", 10, {}, {}, "Balls 9"},
        {"pig", "Candy 99", 10, {}, {}, "Candy 99"},
        {"pass", "Candy 99", 10, {}, {}, "Candy 99"},  // players claim a pass themselves
    };
    PlayerCoreTO& core = *context.player->coreInfo;
    for (const auto& row : cases) {
        SCOPED_TRACE(std::string(row.event) + " with " + row.balances);
        core.currencies.Clear();
        context.playerCurrencyService->TopUpCurrency(core, Amounts(row.balances));
        core.metaGameProgress.Clear();
        Shared<MetaGameProgress> progress = protobuf::Make<MetaGameProgress>();
        progress->id = row.event;
        progress->lastClaimedTime = Now() - row.lastClaimedMinutesAgo * 60'000;
        core.metaGameProgress.Put(row.event, progress);

        const ClaimedLevels claimed = ClaimMetaGameLevels(context, *context.Config().GetMetaGameById(row.event));
        std::vector<int32_t> early;
        for (const ClaimedLevel& level : claimed) {
            if (!level.bonuses.empty()) early.push_back(level.level);
        }
        EXPECT_EQ(LevelsOf(claimed), row.claimed);
        EXPECT_EQ(early, row.early);
        EXPECT_EQ(progress->lastClaimedLevel, static_cast<int32_t>(row.claimed.size()));
        EXPECT_EQ(Balances(), row.after);
        const std::vector<std::string> heard = Heard();
        EXPECT_EQ(heard.size(), row.claimed.empty() ? 0u : 1u);
        EXPECT_EQ(!heard.empty() && heard[0].find("\"claimAdditionalRewards\": true") != std::string::npos,
                  !row.early.empty() && row.early[0] == row.claimed[0]);
    }
}

TEST_F(EventClaimTest, PointsPayForLevelsThatCostThem) {
    for (const char* id : {"points", "cards"}) {
        SCOPED_TRACE(id);
        const MetaGameTemplate& event = *context.Config().GetMetaGameById(id);
        const auto gather = [&](int64_t points) {
            protobuf::MessageList<ProgressiveMetaGameReward> gained;
            gained.Add().metaGameId = id;
            gained[0].progressiveRewardGain = static_cast<int32_t>(points);
            MetaGameService::UpdateMetaGameProgressives(gained, *context.player, context.Config(), Now());
        };
        context.player->coreInfo->currencies.Clear();
        gather(30);
        EXPECT_TRUE(ClaimMetaGameLevels(context, event).empty());
        gather(140);  // not enough for the third
        EXPECT_EQ(LevelsOf(ClaimMetaGameLevels(context, event)), (std::vector<int32_t>{1, 2}));
        EXPECT_EQ(Balances(), "Premium 10");
        EXPECT_EQ(MetaGameService::GetProgressiveAmount(*context.player, event, context.Config(), Now()), 70);
    }
}

// Something else may be gained in the moment in which an event opens.
TEST_F(EventClaimTest, WhatHasYetToBeginIsLeftAlone) {
    const MetaGameTemplate& cards = *context.Config().GetMetaGameById("cards");
    ASSERT_TRUE(MetaGameService::IsInProgress(*context.player, context.Config(), cards, Now()));
    ClaimReachedLevels(context);
    EXPECT_TRUE(MetaGameService::BeginRunWhenDue(*context.player, cards, context.Config(), Now()));
    EXPECT_EQ(Balances(), "ScratchCard 2");
}
TEST_F(EventClaimTest, WhatTheLastRunHasLeftPaysNothingInTheNext) {
    const MetaGameTemplate& sweets = *context.Config().GetMetaGameById("sweets");
    context.playerCurrencyService->TopUpCurrency(*context.player->coreInfo, "Sweets", 15);
    auto& runs = context.player->coreInfo->metaGameProgress;
    MetaGameProgress& last = runs.Ensure("sweets", &MetaGameProgress::id);
    last.startTime = 1;
    NoteOf(last, kSettledNote).boolValue = true;
    EXPECT_TRUE(ClaimReachedLevels(context).empty());
    EXPECT_TRUE(MetaGameService::BeginRunWhenDue(*context.player, sweets, context.Config(), Now()));
    context.playerCurrencyService->TopUpCurrency(*context.player->coreInfo, "Sweets", 15);
    EXPECT_EQ(ClaimReachedLevels(context).size(), 1u);
    EXPECT_EQ(Balances(), "Sweets 5, Premium 5");
}

TEST_F(EventClaimTest, EachLevelIsReportedOnce) {
    context.buildConfig->devMode = false;
    context.playerCurrencyService->TopUpCurrency(*context.player->coreInfo, "Candy", 35);
    auto& events = dynamic_cast<StandIn&>(*context.outsideServices->eventAnalytics);
    events.Forget();
    ClaimMetaGameLevels(context, *context.Config().GetMetaGameById("candy"));
    std::vector<std::string> gains;
    for (const std::string& told : events.Told()) {
        if (told.starts_with("Track gain_coins")) gains.push_back(told.substr(0, told.find(" detail=")));
    }
    const std::string gain = "Track gain_coins channel=MetaGame currency=Standard amount=1000";
    EXPECT_EQ(gains, (std::vector<std::string>{gain, gain}));
}

TEST_F(EventClaimTest, TheServerHearsOfAllLevelsOnce) {
    context.playerCurrencyService->TopUpCurrency(*context.player->coreInfo, Amounts("Cups 250"));
    const MetaGameTemplate& cup = *context.Config().GetMetaGameById("cup");
    ClaimMetaGameLevels(context, cup);
    EXPECT_TRUE(ClaimMetaGameLevels(context, cup).empty()) << "fifty points are left for the third";
    EXPECT_EQ(
        Heard(),
        std::vector<std::string>{
            R"(12 ClaimMetaGameRewards {"metaGameId": "cup", "rewardLevelsToClaim": [1, 2], "currenciesBefore": [{"currencyTemplateId": "Cups", "amount": 250}], )"
            R"("currenciesAfter": [{"currencyTemplateId": "Cups", "amount": 250}, {"currencyTemplateId": "Premium", "amount": 10}]})"});
}
