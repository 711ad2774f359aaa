// Whether all prizes of an event can be reached in one run. What fights bring comes besides.
#include <cmath>
#include <set>
#include <string>

#include "../Checks.h"
#include "config/ScheduleHelper.h"
#include "engine/core/Milliseconds.h"
#include "schema/board.h"
#include "schema/config_types.h"
#include "schema/events.h"
#include "schema/lands.h"
#include "schema/rewards.h"
#include "schema/schedule.h"
#include "schema/slot.h"
#include "schema/tournaments.h"

namespace {

// Somebody who plays for half an hour nine times a day merges 850 times. Only half of that can bring something: the
// board was full, a generator grew, or it was one of the blanks that come with each refill.
constexpr double kOutcomesADay = 440;
constexpr double kSpinsADay = 700;

int64_t PriceOf(const protobuf::Table<int32_t, MetaGameReward>& levels) {
    int64_t sum = 0;
    for (const MetaGameReward& level : levels) sum += level.cost.empty() ? 0 : int64_t{level.cost[0].amount};
    return sum;
}
int64_t PriceOfAllPrizes(const MetaGameTemplate& event) {
    if (const auto* cup = dynamic_cast<const TournamentMetaGameTemplate*>(&event))
        return PriceOf(cup->progressiveRewards);
    if (const auto* sweets = dynamic_cast<const MergeGridMetaGameTemplate*>(&event))
        return PriceOf(sweets->rewardsForCollectingCurrency);
    if (const auto* land = dynamic_cast<const SpecialLandMetaGameTemplate*>(&event)) return PriceOf(land->buildRewards);
    if (const auto* picture = dynamic_cast<const JigsawLottoTournamentMetaGameTemplate*>(&event))
        return int64_t{picture->width} * picture->height;
    if (const auto* bingo = dynamic_cast<const BingoTournamentMetaGameTemplate*>(&event))
        return bingo->currencyAmountRequiredToCallBingo;
    if (const auto* balls = dynamic_cast<const BingoTournamentVersion2MetaGameTemplate*>(&event))
        return balls->currencyAmountRequiredToCallBingo;
    return 0;
}

std::string GroupOf(const ItemWeight& kind) {
    const std::string id = kind.groupIdAndLevel.str();
    return id.substr(0, id.rfind('-'));
}
const CurrencyAmount* PaidBy(const GameConfig& config, const std::string& group, int level) {
    const ItemLevelTemplate* item = config.GetMergeItemLevelById(group + "-" + std::to_string(level));
    return item ? config.GetRewardKeyCurrencyAmount(item->rewardKeyForGainCurrency, 1) : nullptr;
}
// What an item of the first level brings when it is merged up as far as that pays.
double WorthOfItem(const GameConfig& config, const std::string& group) {
    double best = 0;
    for (int level = 1; const CurrencyAmount* pays = PaidBy(config, group, level); ++level)
        best = std::max(best, static_cast<double>(pays->amount) / std::exp2(level - 1));
    return best;
}

bool RunsOnce(const MetaGameTemplate& event) {
    return !event.schedule->startTime.empty();
}
// The weekdays of a run. Between two dates each may come several times.
std::vector<int> DaysOfRun(const MetaGameTemplate& event) {
    const Schedule& schedule = *event.schedule;
    if (!RunsOnce(event)) return {schedule.availableDaysOfWeek.begin(), schedule.availableDaysOfWeek.end()};
    std::vector<int> days;
    try {
        const int64_t end = ScheduleHelper::ParseDate(schedule.endTime);
        for (int64_t at = ScheduleHelper::ParseDate(schedule.startTime); at < end; at += DayMS)
            days.push_back(static_cast<int>(at / DayMS + 3) % 7 + 1);  // 1 January 1970 was a Thursday
    } catch (const DateError&) {
        return days;  // Schedules tells of it
    }
    return days;
}
bool RunsOn(const MetaGameTemplate& event, int day) {
    const std::vector<int> days = DaysOfRun(event);
    return std::find(days.begin(), days.end(), day) != days.end();
}
// Whether the other event competes with this one on that day. One that runs only once takes little from those that come
// each week.
bool RunsBeside(const MetaGameTemplate& event, const MetaGameTemplate& other, int day) {
    return (&event == &other || !RunsOnce(other)) && RunsOn(other, day);
}

// The weights of all that merges can bring on that day. Events that take turns count in part.
double WeightOn(int day, const MetaGameTemplate& counted, const GameConfig& config) {
    double sum = 0;
    for (const ItemWeight& bonus : config.root->mergeBoardConfig->itemWeightsGeneratedOnMerge) sum += bonus.weight;
    for (const MetaGameTemplate& event : config.metaGames) {
        if (!RunsBeside(counted, event, day)) continue;
        for (const ItemWeight& item : event.itemWeights)
            sum += static_cast<double>(item.weight) / std::max(event.schedule->numberOfWeeksBetweenRepeats, 1);
    }
    return sum;
}
double ItemsInRun(const MetaGameTemplate& event, const ItemWeight& kind, const GameConfig& config) {
    double items = 0;
    for (const int day : DaysOfRun(event)) items += kOutcomesADay * kind.weight / WeightOn(day, event, config);
    return items;
}

// The reels have room for one event.
double WonOnReels(const MetaGameTemplate& event, const GameConfig& config) {
    double weights = 0, paid = 0;
    for (const ResultWeighting& result : config.slotWeightings) weights += result.weight;
    for (const ResultWeighting& result : event.resultWeightings) {
        weights += result.weight;
        paid += static_cast<double>(result.weight) * static_cast<double>(result.reward->amount);
    }
    double won = 0;
    for (const int day : DaysOfRun(event)) {
        const bool isShown = std::none_of(config.metaGames.begin(), config.metaGames.end(), [&](const auto& other) {
            return RunsBeside(event, other, day) && other.slotMachineDisplayPriority > event.slotMachineDisplayPriority;
        });
        if (isShown) won += kSpinsADay * paid / weights;
    }
    return won;
}

}  // namespace

// An event of the merge board may hide other symbols: once it is won, the next event's symbol is seen.
CONFIG_CHECK(SymbolsThatShow) {
    for (const MetaGameTemplate& event : config.metaGames) {
        if (event.slotSymbolType == SlotSymbolType::None || DaysOfRun(event).empty()) continue;
        bool shows = false;
        for (int day = 1; day <= 7; ++day) {
            if (!RunsOn(event, day)) continue;
            shows |= std::none_of(config.metaGames.begin(), config.metaGames.end(), [&](const auto& other) {
                return RunsBeside(event, other, day) &&
                       other.slotMachineDisplayPriority > event.slotMachineDisplayPriority &&
                       !dynamic_cast<const MergeGridMetaGameTemplate*>(&other);
            });
        }
        At("metaGames", event.id);
        Need(shows,
             "has a symbol that is never on the reels, as a stronger one is there each day: raise its "
             "slotMachineDisplayPriority, or leave the symbol out");
    }
}

CONFIG_CHECK(PrizesWonByPlaying) {
    for (const MetaGameTemplate& event : config.metaGames) {
        if (event.itemWeights.empty() || !event.additionalRewardsForNewGameState.empty()) continue;
        if (DaysOfRun(event).empty()) continue;  // it never runs, and another check says so
        const double merged =
            ItemsInRun(event, event.itemWeights[0], config) * WorthOfItem(config, event.associatedMergeGroupId.str());
        const auto gained = static_cast<int64_t>(merged + WonOnReels(event, config));
        const int64_t price = PriceOfAllPrizes(event);
        At("metaGames", event.id);
        Need(price <= gained, "has prizes for " + std::to_string(price) + ", but even who plays all day gets " +
                                  std::to_string(gained) + " in a run: ask for less, or raise its itemWeights");
    }
}

// On the market each level of an item is a fruit of its own, and fills the boxes of all columns.
CONFIG_CHECK(MarketFilledByMerging) {
    for (const MetaGameTemplate& event : config.metaGames) {
        const auto* market = dynamic_cast<const FruitLottoTournamentMetaGameTemplate*>(&event);
        if (!market) continue;
        At("metaGames", event.id);
        for (const ItemWeight& kind : event.itemWeights) {
            double needed = 0;
            std::set<std::string> counted;
            for (int level = 1; const CurrencyAmount* fruit = PaidBy(config, GroupOf(kind), level); ++level) {
                if (!counted.insert(fruit->currencyTemplateId.str()).second) continue;  // the last stands for two
                int64_t wanted = 0;
                for (const MetaGameReward& column : market->columnRewards) {
                    for (const CurrencyAmount& box : column.cost) {
                        const bool isOfIt = box.currencyTemplateId == fruit->currencyTemplateId;
                        if (isOfIt) wanted = std::max<int64_t>(wanted, box.amount);
                    }
                }
                needed +=
                    std::ceil(static_cast<double>(wanted) / static_cast<double>(fruit->amount)) * std::exp2(level - 1);
            }
            const double items = ItemsInRun(event, kind, config);
            Need(needed <= items, "needs " + std::to_string(static_cast<int>(needed)) + " " + kind.groupIdAndLevel +
                                      " for all boxes, but a run brings " + std::to_string(static_cast<int>(items)) +
                                      ": ask for less, or raise its itemWeights");
        }
    }
}

// Whoever builds a whole land during the event must have earned all its prizes.
CONFIG_CHECK(PrizesWonByBuilding) {
    const auto inFirstLevel = [](const protobuf::MessageList<MergeItemAmount>& items) {
        double sum = 0;
        for (const MergeItemAmount& item : items) {
            const std::string id = item.groupIdAndLevel.str();
            sum += item.amount * std::exp2(std::stoi(id.substr(id.rfind('-') + 1)) - 1);
        }
        return sum;
    };
    const LandTemplate* land = config.GetLandById(1);
    if (!land) return;
    int upgrades = 0;
    for (const LandFeatureTemplate& building : land->landFeatures) upgrades += static_cast<int>(building.levels.size());
    for (const MetaGameTemplate& event : config.metaGames) {
        const auto* rush = dynamic_cast<const MoveLandIdleMetaGameTemplate*>(&event);
        if (!rush || rush->itemRewardsForUpgradingBuilding.empty()) continue;
        const double items = upgrades * inFirstLevel(rush->itemRewardsForUpgradingBuilding) +
                             inFirstLevel(rush->itemRewardsForFinishingLand);
        const auto gained = static_cast<int64_t>(items * WorthOfItem(config, event.associatedMergeGroupId.str()));
        const int64_t price = PriceOf(rush->rewards);
        At("metaGames", event.id);
        Need(price <= gained, "has prizes for " + std::to_string(price) + ", but a whole land brings " +
                                  std::to_string(gained) + ": ask for less, or give more items for building");
    }
}
