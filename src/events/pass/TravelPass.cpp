#include "model/MetaGame.h"
#include "schema/progress.h"

namespace {

class TravelPass final : public MetaGameOf<TravelPassMetaGameTemplate> {
public:
    using MetaGameOf::MetaGameOf;
    Levels GetAllRewards() const override { return event.travelPassRewards; }
    bool UsesSchedule() const override { return false; }  // it has its seasons
    bool IsButtonPlacedOnTheRightSide() const override { return false; }

    // Each tier costs points; those of the tiers before are used up.
    MetaButtonProgressValues GetButtonProgressValue(const PlayerTO& player, const MetaGameProgress&) const override {
        int32_t points = Balance(player, event.associatedCurrency), unlocked = 0;
        const MetaGameReward* tier = event.regularRewards.Find(1);
        for (const MetaGameReward* next = tier; next && points >= next->progressAmountCost;
             next = event.regularRewards.Find(unlocked + 1)) {
            points -= next->progressAmountCost;
            ++unlocked;
        }
        const MetaGameReward* goal = event.regularRewards.Find(unlocked + 1);
        const MetaGameReward* shown = goal ? goal : event.regularRewards.Find(unlocked);
        const int32_t cost = shown ? shown->progressAmountCost : 0;
        return {.progress = goal ? points : cost,
                .maxProgress = static_cast<float>(cost),
                .overrideLastClaimedLevel = unlocked};
    }
};

}  // namespace
META_GAME(TravelPass)
