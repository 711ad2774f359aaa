#include "model/events/LadderRules.h"

#include "config/GameConfig.h"
#include "model/MetaGameService.h"
#include "schema/land_progress.h"
#include "schema/progress.h"

META_GAME(LadderRules)

size_t LadderRules::CurrentStage(const PlayerTO& player) const {
    return static_cast<size_t>(MetaGameService::CalculateCurrentStageIndex(event, player));
}
int32_t LadderRules::PurchasesLeft(size_t stage, const PlayerTO& player) const {
    const MetaGameProgress* progress = player.coreInfo->metaGameProgress.Find(event.id);
    int32_t made = progress ? progress->lastClaimedLevel : 0;
    for (size_t below = 0; below < stage; ++below) made -= event.stages[below].numberInStage;
    return std::max(event.stages[stage].numberInStage - std::max(made, 0), 0);
}

bool LadderRules::IsFree(size_t stage, const GameConfig& config) const {
    if (stage >= event.stages.size() || event.stages[stage].inAppPurchase) return false;
    const InGameCurrencyBundleProduct* bundle = config.GetInGameCurrencyBundleById(event.stages[stage].bundleId);
    return bundle && bundle->cost.empty();
}
bool LadderRules::HasFreeStage(const PlayerTO& player, const GameConfig& config) const {
    return IsFree(CurrentStage(player), config);
}

const BundleProductMatrix* LadderRules::ContentOf(size_t stage, const PlayerTO& player,
                                                  const GameConfig& config) const {
    return config.GetBundleProductMatrix(event.stages[stage].bundleId, player.coreInfo->landProgress->landNumber);
}

// The free steps that the player has reached by those before.
EventPrizes LadderRules::TakeWhatIsLeft(MetaGameProgress& progress, const PlayerCoreTO& core,
                                        const GameConfig& config) const {
    EventPrizes left;
    int32_t end = 0;
    for (size_t stage = 0; stage < event.stages.size() && progress.lastClaimedLevel > 0; ++stage) {
        end += event.stages[stage].numberInStage;
        if (progress.lastClaimedLevel >= end) continue;
        const BundleProductMatrix* content =
            config.GetBundleProductMatrix(event.stages[stage].bundleId, core.landProgress->landNumber);
        if (!content || !IsFree(stage, config)) break;
        for (; progress.lastClaimedLevel < end; ++progress.lastClaimedLevel) {
            left.Add({content->currencies, content->gachaIds});
        }
    }
    return left;
}
