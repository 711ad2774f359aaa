#include "model/MetaGame.h"
#include "schema/event_games.h"
#include "schema/progress.h"

namespace {

class ScratchCards final : public MetaGameOf<ScratchCardMetaGameTemplate> {
public:
    using MetaGameOf::MetaGameOf;
    Levels GetAllRewards() const override { return event.rewards; }
    MetaButtonProgressValues GetButtonProgressValue(const PlayerTO&, const MetaGameProgress& progress) const override {
        const MetaGameReward* next = event.rewards.Find(progress.lastClaimedLevel + 1);
        if (!next) return {.progress = 1, .maxProgress = 1};
        const AdditionalMetaProgressInfo* points = progress.additionalProgressInfo.Find("Progressive");
        return {.progress = points ? static_cast<int32_t>(points->longValue) : 0,
                .maxProgress = static_cast<float>(next->progressAmountCost)};
    }
};

class Platforms final : public MetaGameOf<PlatformMetaGameTemplate> {
    using MetaGameOf::MetaGameOf;
};

}  // namespace
META_GAME(ScratchCards)
META_GAME(Platforms)
