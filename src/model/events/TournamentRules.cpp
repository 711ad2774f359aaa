// The event that is all leaderboard: no more than its points.
#include "model/events/TournamentRules.h"

#include "model/events/FightRewards.h"
#include "model/events/ReachedLevels.h"

namespace {
class TournamentRules final : public TournamentRulesOf<TournamentMetaGameTemplate> {
public:
    using TournamentRulesOf::TournamentRulesOf;
    CurrencyList GetRewardCurrencies(GameState state, bool isBlocked) const override {
        return FightRewards(event, state, isBlocked);
    }
    Levels GetAllRewards() const override { return event.progressiveRewards; }
    bool KeepsPoints() const override { return true; }
    bool HasProgressiveRewards() const override { return !event.progressiveRewards.empty(); }
    MetaButtonProgressValues GetButtonProgressValue(const PlayerTO& player,
                                                    const MetaGameProgress& progress) const override {
        const MetaGameReward* next = event.progressiveRewards.Find(std::max(progress.lastClaimedLevel, 0) + 1);
        const int32_t balance = Balance(player, event.associatedCurrency);
        if (!next || next->cost.empty()) return {.progress = balance, .maxProgress = static_cast<float>(balance)};
        const int64_t points =
            MetaGameService::PointsTowardsNextLevel(*player.coreInfo, *this, progress.lastClaimedLevel);
        return {.progress = static_cast<int32_t>(points), .maxProgress = static_cast<float>(next->cost[0].amount)};
    }
    EventPrizes TakeWhatIsLeft(MetaGameProgress& progress, const PlayerCoreTO& core,
                               const GameConfig& config) const override {
        int64_t points = AmountOf(core, event.associatedCurrency);
        for (const MetaGameReward& level : event.progressiveRewards) {
            if (level.level <= progress.lastClaimedLevel) points -= AmountOf(level.cost, event.associatedCurrency);
        }
        return TakeReachedLevels(event.progressiveRewards, event.associatedCurrency, points, progress, core, config);
    }
};
}  // namespace
META_GAME(TournamentRules)
