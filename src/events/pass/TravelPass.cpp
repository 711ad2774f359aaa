#include "events/pass/TravelPass.h"

#include <algorithm>
#include <limits>

#include "analytics/AnalyticsHelper.h"
#include "app/DateUtils.h"
#include "app/GlobalContext.h"
#include "app/ServerTime.h"
#include "config/GameConfig.h"
#include "engine/core/Contains.h"
#include "events/base/EventRun.h"
#include "events/pass/TravelPassDialog.h"
#include "model/AuditedCurrencies.h"
#include "model/Enact.h"
#include "model/EventNotes.h"
#include "model/MetaGameService.h"
#include "net/AuditChange.h"
#include "schema/event_audits.h"
#include "ui/RootUI.h"

META_GAME(TravelPass)

// ---- Tiers

int32_t TravelPass::Points(const PlayerCoreTO& core) const {
    constexpr int64_t kMost = std::numeric_limits<int32_t>::max();
    return static_cast<int32_t>(std::clamp(AmountOf(core.currencies, event.associatedCurrency), int64_t{0}, kMost));
}
int32_t TravelPass::CostOf(int32_t tier) const {
    const MetaGameReward* reward = event.regularRewards.Find(tier);
    return reward ? reward->progressAmountCost : 0;
}

int64_t TravelPass::PointsThatCount(int64_t points) const {
    int64_t all = 0;
    for (const MetaGameReward& tier : event.regularRewards) all += tier.progressAmountCost;
    return std::min(points, all);
}

int32_t TravelPass::GetLastUnlockedTier(const PlayerCoreTO& core) const {
    int64_t left = Points(core);
    for (int32_t tier = 1; tier <= NumTiers(); ++tier) {
        left -= CostOf(tier);
        if (left < 0) return tier - 1;
    }
    return NumTiers();
}
int32_t TravelPass::GetProgressInCurrentGoalTier(const PlayerCoreTO& core, int32_t currentGoalTier) const {
    if (currentGoalTier > NumTiers()) return CostOf(NumTiers());
    int64_t inGoal = Points(core);
    for (int32_t tier = 1; tier < currentGoalTier; ++tier) inGoal -= CostOf(tier);
    return static_cast<int32_t>(std::max(inGoal, int64_t{0}));
}
MetaButtonProgressValues TravelPass::GetButtonProgressValue(const PlayerTO& player, const MetaGameProgress&) const {
    const int32_t reached = GetLastUnlockedTier(*player.coreInfo);
    return {.progress = GetProgressInCurrentGoalTier(*player.coreInfo, reached + 1),
            .maxProgress = static_cast<float>(CostOf(std::min(reached + 1, NumTiers()))),
            .overrideLastClaimedLevel = reached};
}

// ---- Rewards

bool TravelPass::IsActivated(const MetaGameProgress& progress) {
    return NoteOf(progress, EventNote::Progressive).boolValue;
}

bool TravelPass::CanBeClaimed(int32_t rewardKey, const PlayerCoreTO& core, const MetaGameProgress& progress) const {
    const bool isOfPass = rewardKey > NumTiers();
    const int32_t tier = isOfPass ? rewardKey - NumTiers() : rewardKey;
    return tier >= 1 && tier <= GetLastUnlockedTier(core) && (!isOfPass || IsActivated(progress)) &&
           !Contains(progress.roundsProgress, rewardKey);
}
int32_t TravelPass::GetNumberOfClaimableRewards(const PlayerCoreTO& core, const MetaGameProgress& progress) const {
    int32_t count = 0;
    for (int32_t key = 1; key <= 2 * NumTiers(); ++key) count += CanBeClaimed(key, core, progress);
    return count;
}

EventPrizes TravelPass::RewardOf(int32_t rewardKey, const GameConfig& config, const PlayerCoreTO& core) const {
    const MetaGameReward* reward = rewardKey > NumTiers() ? event.travelPassRewards.Find(rewardKey - NumTiers())
                                                          : event.regularRewards.Find(rewardKey);
    if (!reward) return {};
    const int32_t land = MetaGameService::GetRewardLandNumber(event.id, core);
    return EventPrizes::Of(*reward, config, land);
}

std::optional<EventPrizes> TravelPass::Claim(GlobalContext& context, int32_t rewardKey) const {
    PlayerTO& player = *context.player;
    const MetaGameProgress& progress = ProgressOf(context, event);
    if (!CanBeClaimed(rewardKey, *player.coreInfo, progress)) return {};
    const EventPrizes reward = RewardOf(rewardKey, context.Config(), *player.coreInfo);

    const auto change = std::make_shared<ClaimTravelPassMetaRewardsAuditChange>();
    const AuditedCurrencies currencies(player.coreInfo->currencies);
    context.playerCurrencyService->TopUpCurrency(*player.coreInfo, reward.currencies);
    change->audit.metaId = event.id;
    change->audit.rewardIndexesToClaim.push_back(rewardKey);
    for (const protobuf::Str& chest : reward.chestIds) {
        change->audit.chestsGained.push_back(chest);
        context.analyticsHelper->LogGainChest("TravelPass", chest, 1);
    }
    Enact(context, change, currencies);
    context.analyticsHelper->LogClaimMetaGameReward(event.id, rewardKey, 0, reward.currencies);
    return reward;
}

EventPrizes TravelPass::TakeWhatIsLeft(MetaGameProgress& progress, const PlayerCoreTO& core,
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

std::optional<Season> TravelPass::SeasonAt(const PlayerCoreTO& core, int64_t nowMs) const {
    const int64_t seenMs = core.timeStartTravelPass >= 1 ? core.timeStartTravelPass : core.timeStartMetaGames;
    const int64_t firstMs = seenMs + DateUtils::DaysToMillis(event.daysAfterFirstMetaToStart);
    const int64_t lengthMs = DateUtils::DaysToMillis(event.seasonLengthInDays);
    const int64_t periodMs = lengthMs + DateUtils::DaysToMillis(event.daysBetweenSeasons);
    if (nowMs <= firstMs) return Season();
    const int64_t startMs = periodMs > 0 ? firstMs + (nowMs - firstMs) / periodMs * periodMs : firstMs;
    return Season{startMs, startMs + lengthMs};
}
// Of several passes a player has one a season: the one that was begun, or else that of the month.
bool TravelPass::IsOfUse(const PlayerTO& player, const GameConfig& config, int64_t nowMs) const {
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
void TravelPass::OnPurchase(std::string_view productId, PlayerTO& player, const GameConfig& config,
                            int64_t nowMs) const {
    MetaGameProgress* pass = ProgressOfPass(player, config, productId, nowMs);
    if (!pass || pass->id != event.id) return;
    const bool isOfLastSeason = pass->startTime < MetaGameService::GetStartTime(player, config, event, nowMs);
    if (!isOfLastSeason) NoteOf(*pass, EventNote::Progressive).boolValue = true;
    pass->lastClaimedTime = nowMs;
}
// The pass may have been bought since the season's start, before the season began for the player.
void TravelPass::BeginRun(MetaGameProgress& season, const MetaGameProgress* last) const {
    if (!last) return;
    season.lastClaimedTime = last->lastClaimedTime;
    if (season.lastClaimedTime >= season.startTime) NoteOf(season, EventNote::Progressive).boolValue = true;
}

// ---- Its screen

// By itself it opens only for who has something to claim.
void TravelPass::ShowMetaGameDialog(GlobalContext& context, const MetaGameOpening& opening) const {
    const bool isWanted = !opening.openingOnLaunch ||
                          GetNumberOfClaimableRewards(*context.player->coreInfo, ProgressOf(context, event)) > 0;
    if (!isWanted || !context.rootUI || IsOver(context, event)) return opening.onClosed();
    context.rootUI->OpenFrom<TravelPassDialog>("UI/MetaGame/" + event.dialogPrefabName, event, opening.onClosed);
}
