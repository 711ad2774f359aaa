// The piggy bank: merges fill it, and from its first goal on the player can buy what is inside, once each time it
// comes.
#pragma once

#include "model/MetaGame.h"
#include "schema/progress.h"

class PiggyBankRules : public MetaGameOf<PiggyBankMetaGameTemplate> {
public:
    using MetaGameOf::MetaGameOf;

    // None: the first is still to be reached, or all are.
    const PiggyBankGoal* GetHighestAchievedGoal(int64_t pointsCollected) const;
    const PiggyBankGoal* GetNextGoal(int64_t pointsCollected) const;
    int32_t Capacity() const { return event.goals.empty() ? 0 : event.goals[event.goals.size() - 1].pointsRequired; }
    static bool CanBePurchased(const MetaGameProgress& progress) {
        return progress.startTime >= progress.lastClaimedTime && progress.lastClaimedLevel >= 0;
    }
    static Shared<CurrencyAmount> ContentOf(const PiggyBankGoal& goal, const PlayerTO& player,
                                            const GameConfig& config);

    std::string_view GetAssociatedCurrencyID() const override { return {}; }
    int32_t PointsOfMerge(const PlayerTO& player, int64_t merge) const override;
    void OnPointsGained(MetaGameProgress& run) const override;  // its level is the number of goals that they fill
    void BeginRun(MetaGameProgress& run, const MetaGameProgress* last) const override;
    bool EndsWhenClaimed() const override { return true; }
    void OnPurchase(std::string_view productId, PlayerTO& player, const GameConfig& config,
                    int64_t nowMs) const override;
    Levels GetAllRewards() const override;
    MetaButtonProgressValues GetButtonProgressValue(const PlayerTO& player, const MetaGameProgress&) const override;
};
