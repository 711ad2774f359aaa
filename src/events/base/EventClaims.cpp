#include "events/base/EventClaims.h"

#include "analytics/AnalyticsHelper.h"
#include "app/GlobalContext.h"
#include "app/ServerTime.h"
#include "events/base/MetaGameUI.h"
#include "game/board/items/MergeItemService.h"
#include "model/MetaGameService.h"
#include "net/AuditChange.h"
#include "net/AuditedCurrencies.h"
#include "net/Enact.h"
#include "schema/config.h"
#include "schema/event_audits.h"

namespace {

// Levels of most events are paid with their currency, some with points that gather in the event's record. Where an
// event keeps its points, as a tournament does, they only count for one level each.
class Purse {
public:
    Purse(GlobalContext& context, const MetaGameTemplate& event, const MetaGame& kind, int32_t lastClaimedLevel)
        : context(context), event(event), core(*context.player->coreInfo), keepsPoints(kind.KeepsPoints()) {
        if (keepsPoints) points = MetaGameService::PointsTowardsNextLevel(core, kind, lastClaimedLevel);
    }
    static bool TakesPoints(const MetaGameReward& level) { return level.cost.empty() && level.progressAmountCost > 0; }

    // Never what costs nothing, such as the lines of a bingo card: the event claims that itself.
    bool Covers(const MetaGameReward& level) const {
        if (keepsPoints) return points > 0 && !level.cost.empty() && points >= level.cost[0].amount;
        if (TakesPoints(level)) {
            return MetaGameService::GetProgressiveAmount(*context.player, event, context.Config(), Now()) >=
                   spentPoints + level.progressAmountCost;
        }
        return !level.cost.empty() && context.playerCurrencyService->HasEnoughCurrency(
                                          core, PlayerCurrencyService::CombineCurrencyLists(level.cost, {}));
    }
    CurrencyList Pay(const MetaGameReward& level) {  // gives what it has taken of the balances
        if (keepsPoints) {
            points -= level.cost[0].amount;
        } else if (TakesPoints(level)) {
            spentPoints += level.progressAmountCost;
        } else {
            context.playerCurrencyService->ConsumeCurrencies(core, level.cost);
            return level.cost;
        }
        return {};
    }

private:
    int64_t Now() const { return context.serverTime->NowMs(); }

    GlobalContext& context;
    const MetaGameTemplate& event;
    PlayerCoreTO& core;
    const bool keepsPoints;
    int64_t points = 0, spentPoints = 0;
};

// The balance, with what the claimed levels have taken from it.
int64_t CollectedSoFar(const PlayerCoreTO& core, const MetaGame::Levels& levels, int32_t level,
                       std::string_view currencyId) {
    int64_t sum = AmountOf(core, currencyId);
    for (const MetaGameReward& claimed : levels) {
        if (claimed.level <= level) sum += AmountOf(claimed.cost, currencyId);
    }
    return sum;
}

}  // namespace

ClaimedLevels ClaimMetaGameLevels(GlobalContext& context, const MetaGameTemplate& event) {
    PlayerTO& player = *context.player;
    PlayerCoreTO& core = *player.coreInfo;
    const GameConfig& config = context.Config();
    const int64_t nowMs = context.serverTime->NowMs();
    MetaGameProgress& progress = MetaGameService::GetMetaGameProgress(player, event, config, nowMs);
    const auto behaviour = MetaGame::Of(event);
    if (behaviour->IsClaimedByHand()) return {};
    const MetaGame::Levels levels = behaviour->GetAllRewards();
    const MetaGameReward* level = levels.Find(progress.lastClaimedLevel + 1);
    const bool takesPoints = level && behaviour->HasProgressiveRewards() && Purse::TakesPoints(*level);
    const std::string_view currencyId = behaviour->GetAssociatedCurrencyID();
    if (!takesPoints && currencyId.empty()) return {};
    Purse purse(context, event, *behaviour, progress.lastClaimedLevel);
    if (!level || !purse.Covers(*level)) return {};

    context.mergeItemService->SendMoveOrGenerateMergeItemsAudit();  // the server must know where the currency is from
    const AuditedCurrencies currencies(core.currencies);
    const int32_t land = MetaGameService::GetRewardLandNumber(event.id, core);
    const bool isFirstEarly = nowMs < MetaGameService::GetAdditionalRewardEndTime(event, *level, player, config, nowMs);
    const auto change = std::make_shared<ClaimMetaGameRewardsAuditChange>();
    ClaimedLevels claimed;
    for (; level && purse.Covers(*level); level = levels.Find(progress.lastClaimedLevel + 1)) {
        const bool isEarly = level->additionalRewardsPercentage > 0 &&
                             nowMs < MetaGameService::GetAdditionalRewardEndTime(event, *level, player, config, nowMs);
        ClaimedLevel& one = claimed.emplace_back();
        one.level = level->level;
        for (const CurrencyAmount& reward : config.GetRewardKeyCurrencyAmounts(level->rewardkeys, land)) {
            const int64_t more = isEarly ? reward.amount * level->additionalRewardsPercentage / 100 : 0;
            one.rewards.Add(protobuf::Make<CurrencyAmount>(reward.currencyTemplateId, reward.amount + more));
            if (isEarly) one.bonuses.Add(protobuf::Make<CurrencyAmount>(reward.currencyTemplateId, more));
        }
        context.playerCurrencyService->TopUpCurrency(core, one.rewards);
        one.heldBack = HeldBack(*context.playerCurrencyService, one.rewards);
        one.cost = purse.Pay(*level);
        one.hasTakenPoints = takesPoints;
        context.analyticsHelper->LogClaimMetaGameReward(event.id, one.level,
                                                        behaviour->KeepsPoints() ? 0
                                                        : takesPoints
                                                            ? level->progressAmountCost
                                                            : CollectedSoFar(core, levels, one.level, currencyId),
                                                        one.rewards);
        change->audit.rewardLevelsToClaim.push_back(one.level);
        progress.lastClaimedLevel = one.level;
        if (!behaviour->KeepsPoints()) progress.lastClaimedTime = nowMs;  // the time for the next one begins
    }

    change->audit.metaGameId = event.id;
    change->audit.claimAdditionalRewards = isFirstEarly;
    Enact(context, change, currencies);
    return claimed;
}

std::vector<EventClaim> ClaimReachedLevels(GlobalContext& context) {
    std::vector<EventClaim> claims;
    const PlayerTO& player = *context.player;
    const int64_t nowMs = context.serverTime->NowMs();
    for (const MetaGameTemplate* event : MetaGameService::GetAllInProgressMetaGames(player, context.Config(), nowMs)) {
        // A run that has yet to begin is left out: until it does, with its gifts and what the server draws for it, the
        // record is that of an earlier run.
        if (!MetaGameService::HasBegun(player, *event, context.Config(), nowMs)) continue;
        MetaGameService::Guard(*event, [&] {
            MetaGameUI::Of(*event)->UpdateProgress(context);
            ClaimedLevels levels = ClaimMetaGameLevels(context, *event);
            if (!levels.empty()) claims.push_back({event->id.str(), std::move(levels)});
        });
    }
    return claims;
}

bool GainWatch::HasGained(const PlayerCoreTO& core) {
    size_t place = 0;
    bool hasGrown = false;
    const auto look = [&](int64_t amount) {
        if (place == seen.size()) seen.push_back(0);
        hasGrown |= amount > seen[place];
        seen[place++] = amount;
    };
    for (const MetaGameProgress& progress : core.metaGameProgress) {
        int64_t points = 0;
        for (const AdditionalMetaProgressInfo& note : progress.additionalProgressInfo) points += note.longValue;
        look(points);
    }
    for (const CurrencyAmount& balance : core.currencies) look(balance.amount);
    return hasGrown;
}
