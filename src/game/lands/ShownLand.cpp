#include "game/lands/ShownLand.h"

#include "model/PlayerProfileService.h"
#include "model/PlayerService.h"
#include "schema/config.h"
#include "schema/progress.h"

ShownLand::ShownLand(GlobalContext& context, Shared<LandProgressTO> progress, std::string ownerPlayerId)
    : globalContext(&context),
      land(context.Config().lands.Get(std::as_const(progress)->landNumber)),
      progress(std::move(progress)),
      ownerPlayerId(std::move(ownerPlayerId)) {}

ShownLand ShownLand::OfEvent(GlobalContext& context, Shared<LandTemplate> land) {
    ShownLand shown;
    shown.globalContext = &context;
    shown.land = std::move(land);
    shown.progress = protobuf::Make<LandProgressTO>();
    return shown;
}

bool ShownLand::IsOwn() const {
    return !ownerPlayerId.empty() && globalContext->player->playerId == ownerPlayerId;
}
const LandProgressTO& ShownLand::Progress() const {
    const Shared<LandProgressTO>& own = globalContext->player->coreInfo->landProgress;
    return IsOwn() && own && own->landNumber == progress->landNumber ? *own : *progress;
}
const LandFeatureProgressTO* ShownLand::ProgressOf(const LandFeatureTemplate& feature) const {
    if (!IsOfEvent()) return PlayerProfileService::GetLandFeatureProgress(Progress(), feature.featureOrder);
    static const LandFeatureProgressTO kBought;  // on the first level
    const MetaGameProgress* event = globalContext->player->coreInfo->metaGameProgress.Find(land->specialLandMetaGameId);
    return PlayerService::GetCurrentFeatureLevelNumber(feature, event) < 0 ? nullptr : &kBought;
}

bool ShownLand::IsCompleted() const {
    if (!IsOfEvent()) return PlayerService::IsLandCompleted(land->order, Progress(), globalContext->Config());
    return std::all_of(land->landFeatures.begin(), land->landFeatures.end(),
                       [this](const LandFeatureTemplate& feature) { return ProgressOf(feature) != nullptr; });
}
