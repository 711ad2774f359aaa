// The season pass: points climb tiers. Each tier has a free reward, and a second one for who has bought the pass.
#pragma once

#include <optional>

#include "model/MetaGame.h"
#include "schema/progress.h"

class TravelPassRules : public MetaGameOf<TravelPassMetaGameTemplate> {
public:
    using MetaGameOf::MetaGameOf;

    int32_t NumTiers() const { return static_cast<int32_t>(event.regularRewards.size()); }  // they count from 1
    int32_t CostOf(int32_t tier) const;                                                     // on top of those below it
    int32_t GetLastUnlockedTier(const PlayerCoreTO& core) const;
    int32_t GetProgressInCurrentGoalTier(const PlayerCoreTO& core, int32_t currentGoalTier) const;
    int32_t GetNumberOfClaimableRewards(const PlayerCoreTO& core, const MetaGameProgress& progress) const;
    static bool IsActivated(const MetaGameProgress& progress);  // bought, for this season

    // The record names claimed rewards by these. That of a free reward is its tier.
    int32_t PassRewardKey(int32_t tier) const { return NumTiers() + tier; }
    bool CanBeClaimed(int32_t rewardKey, const PlayerCoreTO& core, const MetaGameProgress& progress) const;

    EventPrizes RewardOf(int32_t rewardKey, const GameConfig& config, const PlayerCoreTO& core) const;

    int64_t PointsThatCount(int64_t points) const override;  // those beyond the last tier bring nothing
    Levels GetAllRewards() const override { return event.travelPassRewards; }
    bool IsClaimedByHand() const override { return true; }
    EventPrizes TakeWhatIsLeft(MetaGameProgress& progress, const PlayerCoreTO& core,
                               const GameConfig& config) const override;
    // It comes again and again, from the day on which the player first saw events.
    std::optional<Season> SeasonAt(const PlayerCoreTO& core, int64_t nowMs) const override;
    bool IsOfUse(const PlayerTO& player, const GameConfig& config, int64_t nowMs) const override;
    void BeginRun(MetaGameProgress& season, const MetaGameProgress* last) const override;
    void OnPurchase(std::string_view productId, PlayerTO& player, const GameConfig& config,
                    int64_t nowMs) const override;
    MetaButtonProgressValues GetButtonProgressValue(const PlayerTO& player, const MetaGameProgress&) const override;

private:
    int32_t Points(const PlayerCoreTO& core) const;
};
