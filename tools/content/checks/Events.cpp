#include "schema/events.h"
#include <set>

#include "../Checks.h"
#include "config/ScheduleHelper.h"
#include "schema/event_games.h"
#include "schema/rewards.h"
#include "schema/tournaments.h"

CONFIG_CHECK(EventCalendars) {
    std::set<int> passMonths;
    for (const MetaGameTemplate& event : config.metaGames) {
        At("metaGames", event.id);
        NeedSprite("EventPictures", event.iconName);
        if (!event.progressBarColor.empty()) NeedSprite("Shop", event.progressBarColor);
        Need(event.associatedMergeGroupId.empty() ||
                 config.itemLevels.Contains(event.associatedMergeGroupId.str() + "-1"),
             "brings the items " + event.associatedMergeGroupId.str() + ", which are not in itemLevels");
        const auto* pass = dynamic_cast<const TravelPassMetaGameTemplate*>(&event);
        if (!pass) {
            Need(ScheduleHelper::IsScheduleActive(event.schedule),
                 "never runs: give it a schedule with availableDaysOfWeek, or with startTime and endTime");
            continue;
        }
        Need(pass->seasonLengthInDays > 0 && pass->daysBetweenSeasons >= 0, "needs a seasonLengthInDays above 0");
        const auto& months = pass->activeMonths;
        Need(!months.empty() && std::all_of(months.begin(), months.end(), [](int m) { return m >= 1 && m <= 12; }),
             "needs activeMonths from 1 to 12");
        for (const int month : months)
            Need(passMonths.insert(month).second, "has the month " + std::to_string(month) + " of another pass");
    }
    const auto& first = root.newPlayerConfig->initialMetaGameEventSchedule->durations;
    AtRoot("newPlayerConfig.initialMetaGameEventSchedule");
    const MetaGameTemplate* lesson = first.empty() ? nullptr : config.GetMetaGameById(first[0].metaGameId);
    Need(!lesson || dynamic_cast<const MergeGridMetaGameTemplate*>(lesson),
         "must begin with a MergeGridMetaGameTemplate: the lesson about events is made for one");
}

// Levels are claimed one after the other, each for so much of a currency or so many points.
CONFIG_CHECK(EventLevels) {
    const auto check = [&](const char* field, const protobuf::Table<int32_t, MetaGameReward>& levels, bool byPoints) {
        for (int level = 1; level <= static_cast<int>(levels.size()); ++level) {
            const std::string name = std::string(field) + " " + std::to_string(level);
            const MetaGameReward* reward = levels.Find(level);
            Need(reward, "lacks " + name + ": levels go from 1 without a gap");
            const int64_t price = !reward                ? 1
                                  : byPoints             ? reward->progressAmountCost
                                  : reward->cost.empty() ? 0
                                                         : reward->cost[0].amount;
            Need(price > 0, "gives " + name + " for nothing: set its " + (byPoints ? "progressAmountCost" : "cost"));
        }
    };
    for (const MetaGameTemplate& event : config.metaGames) {
        At("metaGames", event.id);
        if (const auto* one = dynamic_cast<const MergeGridMetaGameTemplate*>(&event)) {
            check("rewardsForCollectingCurrency", one->rewardsForCollectingCurrency, false);
        } else if (const auto* one = dynamic_cast<const StandardIdleMetaGameTemplate*>(&event)) {
            check("rewards", one->rewards, false);
        } else if (const auto* one = dynamic_cast<const MoveLandIdleMetaGameTemplate*>(&event)) {
            check("rewards", one->rewards, false);
        } else if (const auto* one = dynamic_cast<const ChestRewardsMetaGameTemplate*>(&event)) {
            check("rewards", one->rewards, false);
        } else if (const auto* one = dynamic_cast<const TournamentMetaGameTemplate*>(&event)) {
            check("progressiveRewards", one->progressiveRewards, false);
            Need(!one->associatedCurrency.empty() && one->playersPerLeaderboard > 0,
                 "needs an associatedCurrency and playersPerLeaderboard");
        } else if (const auto* one = dynamic_cast<const ScratchCardMetaGameTemplate*>(&event)) {
            check("rewards", one->rewards, true);
        } else if (const auto* one = dynamic_cast<const TravelPassMetaGameTemplate*>(&event)) {
            check("regularRewards", one->regularRewards, true);
            check("travelPassRewards", one->travelPassRewards, true);
        }
    }
}

CONFIG_CHECK(PiggyBanks) {
    for (const MetaGameTemplate& event : config.metaGames) {
        const auto* bank = dynamic_cast<const PiggyBankMetaGameTemplate*>(&event);
        if (!bank) continue;
        At("metaGames", event.id);
        Need(!bank->goals.empty(), "can never be opened: give it goals");
        int32_t last = 0;
        for (const PiggyBankGoal& goal : bank->goals) {
            Need(goal.pointsRequired > last, "needs goals with ascending pointsRequired");
            last = goal.pointsRequired;
        }
    }
}
