// The platform game: the Snow Trail. How a turn goes: model/events/PlatformGame.h.
#include "model/MetaGame.h"
#include "schema/event_games.h"
#include "schema/progress.h"

namespace {

class PlatformsRules final : public MetaGameOf<PlatformMetaGameTemplate> {
public:
    using MetaGameOf::MetaGameOf;
    bool CanResetCurrency(const PlayerTO&) const override { return false; }  // spins are sold for gems
    bool IsComplete(const PlayerTO& player) const override {
        const MetaGameProgress* progress = player.coreInfo->metaGameProgress.Find(event.id);
        return progress && progress->lastClaimedLevel < 0;
    }
};

}  // namespace
META_GAME(PlatformsRules)
