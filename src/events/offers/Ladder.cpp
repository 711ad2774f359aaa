#include "events/offers/Ladder.h"

#include "app/GlobalContext.h"
#include "config/GameConfig.h"
#include "events/base/EventRun.h"
#include "events/offers/LadderMetaGameDialog.h"
#include "model/MetaGameService.h"
#include "schema/land_progress.h"
#include "schema/progress.h"
#include "ui/RootUI.h"

META_GAME(Ladder)

size_t Ladder::CurrentStage(const PlayerTO& player) const {
    return static_cast<size_t>(MetaGameService::CalculateCurrentStageIndex(event, player));
}
int32_t Ladder::PurchasesLeft(size_t stage, const PlayerTO& player) const {
    const MetaGameProgress* progress = player.coreInfo->metaGameProgress.Find(event.id);
    int32_t made = progress ? progress->lastClaimedLevel : 0;
    for (size_t below = 0; below < stage; ++below) made -= event.stages[below].numberInStage;
    return std::max(event.stages[stage].numberInStage - std::max(made, 0), 0);
}

bool Ladder::IsFree(size_t stage, const GameConfig& config) const {
    if (stage >= event.stages.size() || event.stages[stage].inAppPurchase) return false;
    const InGameCurrencyBundleProduct* bundle = config.GetInGameCurrencyBundleById(event.stages[stage].bundleId);
    return bundle && bundle->cost.empty();
}
bool Ladder::HasFreeStage(const PlayerTO& player, const GameConfig& config) const {
    return IsFree(CurrentStage(player), config);
}

const BundleProductMatrix* Ladder::ContentOf(size_t stage, const PlayerTO& player, const GameConfig& config) const {
    return config.GetBundleProductMatrix(event.stages[stage].bundleId, player.coreInfo->landProgress->landNumber);
}

// The free steps that the player has reached by those before.
EventPrizes Ladder::TakeWhatIsLeft(MetaGameProgress& progress, const PlayerCoreTO& core,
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

void Ladder::ShowMetaGameDialog(GlobalContext& context, const MetaGameOpening& opening) const {
    if (!context.rootUI || IsOver(context, event)) return opening.onClosed();
    context.rootUI->Open<LadderMetaGameDialog>(event, opening.onClosed);
}
