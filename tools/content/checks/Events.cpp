#include "schema/events.h"
#include <array>
#include <set>

#include "../Checks.h"
#include "codec/Fields.h"
#include "config/MergeItems.h"
#include "config/ScheduleHelper.h"
#include "schema/event_games.h"
#include "schema/items.h"
#include "schema/rewards.h"
#include "schema/schedule.h"
#include "schema/tournaments.h"

namespace {
std::string_view CountedBy(const MetaGameTemplate& event) {  // empty: it counts nothing
    std::string_view currency;
    protobuf::ForEachField(event.GetClass(), [&](const protobuf::FieldInfo& field) {
        if (field.name == std::string_view("associatedCurrency"))
            currency = protobuf::MemberAs<protobuf::Str>(event, field);
    });
    return currency;
}
bool Pays(const GameConfig& config, const ItemLevelTemplate& item, std::string_view currency) {
    return std::ranges::any_of(std::array{&item.rewardKeyForGainCurrency, &item.additionalRewardKeyForGainCurrency},
                               [&](const protobuf::Str* key) {
                                   const CurrencyAmount* paid = config.GetRewardKeyCurrencyAmount(*key, 1);
                                   return paid && paid->currencyTemplateId == currency;
                               });
}
}  // namespace

CONFIG_CHECK(EventCalendars) {
    std::set<int> passMonths;
    for (const MetaGameTemplate& event : config.metaGames) {
        At("metaGames", event.id);
        NeedSprite(event.spritesheet, event.iconName);
        NeedSprite("EventPictures", event.iconName);
        if (!event.progressBarColor.empty()) NeedSprite("Shop", event.progressBarColor);
        const std::string group = event.associatedMergeGroupId.str();
        const ItemLevelTemplate* item = config.GetMergeItemLevelById(group + "-1");
        Need(group.empty() || item, "brings the items " + group + ", which are not in itemLevels");
        Need(!item || CountedBy(event).empty() || Pays(config, *item, CountedBy(event)),
             "brings the items " + group + ", which do not pay its " + std::string(CountedBy(event)));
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
    At("metaGames", "TravelPass");
    for (int month = 1; month <= 12 && !passMonths.empty(); ++month)
        Need(passMonths.contains(month), "and the other passes have no season in month " + std::to_string(month) +
                                             ": add it to the activeMonths of one");
    const auto& first = root.newPlayerConfig->initialMetaGameEventSchedule->durations;
    AtRoot("newPlayerConfig.initialMetaGameEventSchedule");
    const MetaGameTemplate* lesson = first.empty() ? nullptr : config.GetMetaGameById(first[0].metaGameId);
    Need(!lesson || dynamic_cast<const MergeGridMetaGameTemplate*>(lesson),
         "must begin with a MergeGridMetaGameTemplate: the lesson about events is made for one");
}

// Tournaments, and what comes in turn on the same days, never run together, nor do two that count the same.
CONFIG_CHECK(EventsInTurn) {
    const auto competes = [](const MetaGameTemplate& a, const MetaGameTemplate& b) {
        const auto isCup = [](const MetaGameTemplate& event) {
            return &event.GetClass() == &TournamentMetaGameTemplate::Info;
        };
        const Schedule &x = *a.schedule, &y = *b.schedule;
        const bool inTurn = x.numberOfWeeksBetweenRepeats > 1 && x.availableDaysOfWeek == y.availableDaysOfWeek &&
                            x.numberOfWeeksBetweenRepeats == y.numberOfWeeksBetweenRepeats;
        return (isCup(a) && isCup(b)) || inTurn || (!CountedBy(a).empty() && CountedBy(a) == CountedBy(b));
    };
    constexpr int64_t kDayMs = 24 * 3600 * 1000, kYears = 2;  // weeks are counted anew each year
    std::vector<const MetaGameTemplate*> before;
    for (const MetaGameTemplate& event : config.metaGames) {
        if (!event.schedule || !event.schedule->startTime.empty()) continue;  // who gives dates has a calendar at hand
        At("metaGames", event.id);
        for (const MetaGameTemplate* other : before) {
            if (!competes(event, *other)) continue;
            bool together = false;
            for (int64_t day = 0; day < kYears * 366 && !together; ++day)
                together = ScheduleHelper::IsInProgress(event.schedule, day * kDayMs) &&
                           ScheduleHelper::IsInProgress(other->schedule, day * kDayMs);
            Need(!together,
                 "runs together with " + other->id.str() +
                     ": give it other days, or let the two take turns by numberOfWeeksBetweenRepeats and weeksOffset");
        }
        before.push_back(&event);
    }
}

// Levels are claimed one after the other, each for so much of a currency or so many points. Only a pass gives chests.
CONFIG_CHECK(EventLevels) {
    const auto check = [&](const char* field, const protobuf::Table<int32_t, MetaGameReward>& levels, bool byPoints,
                           bool givesChests = false) {
        for (int level = 1; level <= static_cast<int>(levels.size()); ++level) {
            const std::string name = std::string(field) + " " + std::to_string(level);
            const MetaGameReward* reward = levels.Find(level);
            Need(reward, "lacks " + name + ": levels go from 1 without a gap");
            const int64_t price = !reward                ? 1
                                  : byPoints             ? reward->progressAmountCost
                                  : reward->cost.empty() ? 0
                                                         : reward->cost[0].amount;
            Need(price > 0, "gives " + name + " for nothing: set its " + (byPoints ? "progressAmountCost" : "cost"));
            Need(!reward || givesChests || reward->chestIds.empty(), "would never give the chest of " + name);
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
            check("regularRewards", one->regularRewards, true, true);
            check("travelPassRewards", one->travelPassRewards, true, true);
        }
    }
}

CONFIG_CHECK(PiggyBanks) {
    for (const MetaGameTemplate& event : config.metaGames) {
        const auto* bank = dynamic_cast<const PiggyBankMetaGameTemplate*>(&event);
        if (!bank) continue;
        At("metaGames", event.id);
        Need(!bank->goals.empty(), "can never be opened: give it goals");
    }
}
