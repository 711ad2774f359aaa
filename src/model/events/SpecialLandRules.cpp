#include <algorithm>

#include "config/GameConfig.h"
#include "engine/core/Contains.h"
#include "model/EventNotes.h"
#include "model/MetaGame.h"
#include "model/PlayerCurrencyService.h"
#include "schema/land_progress.h"
#include "schema/progress.h"

namespace {

// An event whose goal is to build up a land of its own.
class SpecialLandRules final : public MetaGameOf<SpecialLandMetaGameTemplate> {
public:
    using MetaGameOf::MetaGameOf;
    bool IsComplete(const PlayerTO& player) const override {
        const MetaGameProgress* progress = player.coreInfo->metaGameProgress.Find(event.id);
        return progress && std::ranges::all_of(event.buildRewards, [&](const MetaGameReward& building) {
                   return Contains(progress->roundsProgress, building.level);
               });
    }
    // The buildings that the player could still pay for, the cheapest first.
    EventPrizes TakeWhatIsLeft(MetaGameProgress& progress, const PlayerCoreTO& core,
                               const GameConfig& config) const override {
        // The balance stays, so without the note all would be paid twice.
        if (std::exchange(NoteOf(progress, kSettledNote).boolValue, true)) return {};
        std::vector<std::pair<int64_t, const MetaGameReward*>> missing;
        for (const MetaGameReward& building : event.buildRewards) {
            if (Contains(progress.roundsProgress, building.level)) continue;
            missing.emplace_back(AmountOf(building.cost, event.associatedCurrency), &building);
        }
        std::ranges::stable_sort(missing, {}, &std::pair<int64_t, const MetaGameReward*>::first);
        const int32_t land = core.landProgress->landNumber;
        int64_t left = AmountOf(core, event.associatedCurrency);
        EventPrizes prizes;
        for (const auto& [price, building] : missing) {
            left -= price;
            if (left < 0) return prizes;
            prizes.Add(EventPrizes::Of(*building, config, land));
        }
        if (!missing.empty()) prizes.Add({config.GetRewardKeyCurrencyAmounts(event.landCompleteRewardKeys, land)});
        return prizes;
    }
};

}  // namespace
META_GAME(SpecialLandRules)
