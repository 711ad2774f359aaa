#include "model/events/TravelPassRules.h"

#include <algorithm>
#include <limits>

#include "config/GameConfig.h"
#include "engine/core/Contains.h"
#include "engine/core/DateUtils.h"
#include "model/EventNotes.h"
#include "model/MetaGameService.h"
#include "model/PlayerCurrencyService.h"

META_GAME(TravelPassRules)

// ---- Tiers

int32_t TravelPassRules::Points(const PlayerCoreTO& core) const {
    constexpr int64_t kMost = std::numeric_limits<int32_t>::max();
    return static_cast<int32_t>(std::clamp(AmountOf(core.currencies, event.associatedCurrency), int64_t{0}, kMost));
}
int32_t TravelPassRules::CostOf(int32_t tier) const {
    const MetaGameReward* reward = event.regularRewards.Find(tier);
    return reward ? reward->progressAmountCost : 0;
}

int64_t TravelPassRules::PointsThatCount(int64_t points) const {
    int64_t all = 0;
    for (const MetaGameReward& tier : event.regularRewards) all += tier.progressAmountCost;
    return std::min(points, all);
}

int32_t TravelPassRules::GetLastUnlockedTier(const PlayerCoreTO& core) const {
    int64_t left = Points(core);
    for (int32_t tier = 1; tier <= NumTiers(); ++tier) {
        left -= CostOf(tier);
        if (left < 0) return tier - 1;
    }
    return NumTiers();
}
int32_t TravelPassRules::GetProgressInCurrentGoalTier(const PlayerCoreTO& core, int32_t currentGoalTier) const {
    if (currentGoalTier > NumTiers()) return CostOf(NumTiers());
    int64_t inGoal = Points(core);
    for (int32_t tier = 1; tier < currentGoalTier; ++tier) inGoal -= CostOf(tier);
    return static_cast<int32_t>(std::max(inGoal, int64_t{0}));
}
MetaButtonProgressValues TravelPassRules::GetButtonProgressValue(const PlayerTO& player,
                                                                 const MetaGameProgress&) const {
    const int32_t reached = GetLastUnlockedTier(*player.coreInfo);
    return {.progress = GetProgressInCurrentGoalTier(*player.coreInfo, reached + 1),
            .maxProgress = static_cast<float>(CostOf(std::min(reached + 1, NumTiers()))),
            .overrideLastClaimedLevel = reached};
}

// ---- Rewards

bool TravelPassRules::IsActivated(const MetaGameProgress& progress) {
    return NoteOf(progress, EventNote::Progressive).boolValue;
}

bool TravelPassRules::CanBeClaimed(int32_t rewardKey, const PlayerCoreTO& core,
                                   const MetaGameProgress& progress) const {
    const bool isOfPass = rewardKey > NumTiers();
    const int32_t tier = isOfPass ? rewardKey - NumTiers() : rewardKey;
    return tier >= 1 && tier <= GetLastUnlockedTier(core) && (!isOfPass || IsActivated(progress)) &&
           !Contains(progress.roundsProgress, rewardKey);
}
int32_t TravelPassRules::GetNumberOfClaimableRewards(const PlayerCoreTO& core, const MetaGameProgress& progress) const {
    int32_t count = 0;
    for (int32_t key = 1; key <= 2 * NumTiers(); ++key) count += CanBeClaimed(key, core, progress);
    return count;
}

EventPrizes TravelPassRules::RewardOf(int32_t rewardKey, const GameConfig& config, const PlayerCoreTO& core) const {
    const MetaGameReward* reward = rewardKey > NumTiers() ? event.travelPassRewards.Find(rewardKey - NumTiers())
                                                          : event.regularRewards.Find(rewardKey);
    if (!reward) return {};
    const int32_t land = MetaGameService::GetRewardLandNumber(event.id, core);
    return EventPrizes::Of(*reward, config, land);
}

EventPrizes TravelPassRules::TakeWhatIsLeft(MetaGameProgress& progress, const PlayerCoreTO& core,
                                            const GameConfig& config) const {
    EventPrizes left;
    for (int32_t key = 1; key <= 2 * NumTiers(); ++key) {
        if (!CanBeClaimed(key, core, progress)) continue;
        left.Add(RewardOf(key, config, core));
        progress.roundsProgress.push_back(key);
    }
    return left;
}

// ---- Its seasons

std::optional<Season> TravelPassRules::SeasonAt(const PlayerCoreTO& core, int64_t nowMs) const {
    const int64_t seenMs = core.timeStartTravelPass >= 1 ? core.timeStartTravelPass : core.timeStartMetaGames;
    const int64_t firstMs = seenMs + DateUtils::DaysToMillis(event.daysAfterFirstMetaToStart);
    const int64_t lengthMs = DateUtils::DaysToMillis(event.seasonLengthInDays);
    const int64_t periodMs = lengthMs + DateUtils::DaysToMillis(event.daysBetweenSeasons);
    if (nowMs <= firstMs) return Season();
    const int64_t startMs = periodMs > 0 ? firstMs + (nowMs - firstMs) / periodMs * periodMs : firstMs;
    return Season{startMs, startMs + lengthMs};
}
// Of several passes a player has one a season: the one that was begun, or else that of the month.
bool TravelPassRules::IsOfUse(const PlayerTO& player, const GameConfig& config, int64_t nowMs) const {
    const int32_t month = DateUtils::UnixMsToDateTime(nowMs).Calendar().month;
    if (!Contains(event.activeMonths, month)) return false;
    const int64_t startMs = SeasonAt(*player.coreInfo, nowMs)->startMs;
    return std::ranges::none_of(player.coreInfo->metaGameProgress, [&](const MetaGameProgress& begun) {
        return begun.startTime >= startMs && dynamic_cast<const Template*>(config.GetMetaGameById(begun.id));
    });
}

// Several passes may share a product: the one that runs is meant, or, when its season has just ended, the latest.
static MetaGameProgress* ProgressOfPass(PlayerTO& player, const GameConfig& config, std::string_view productId,
                                        int64_t nowMs) {
    MetaGameProgress* latest = nullptr;
    for (const auto* pass : MetaGameService::GetAllMetaGamesOfType<TravelPassMetaGameTemplate>(config)) {
        if (pass->productId != productId) continue;
        if (MetaGameService::IsInProgress(player, config, *pass, nowMs)) {
            return &MetaGameService::GetMetaGameProgress(player, *pass, config, nowMs);
        }
        MetaGameProgress* known = player.coreInfo->metaGameProgress.Find(pass->id);
        if (known && (!latest || known->startTime > latest->startTime)) latest = known;
    }
    return latest;
}
void TravelPassRules::OnPurchase(std::string_view productId, PlayerTO& player, const GameConfig& config,
                                 int64_t nowMs) const {
    MetaGameProgress* pass = ProgressOfPass(player, config, productId, nowMs);
    if (!pass || pass->id != event.id) return;
    const bool isOfLastSeason = pass->startTime < MetaGameService::GetStartTime(player, config, event, nowMs);
    if (!isOfLastSeason) NoteOf(*pass, EventNote::Progressive).boolValue = true;
    pass->lastClaimedTime = nowMs;
}
// The pass may have been bought since the season's start, before the season began for the player.
void TravelPassRules::BeginRun(MetaGameProgress& season, const MetaGameProgress* last) const {
    if (!last) return;
    season.lastClaimedTime = last->lastClaimedTime;
    if (season.lastClaimedTime >= season.startTime) NoteOf(season, EventNote::Progressive).boolValue = true;
}
