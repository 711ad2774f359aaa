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

ShownLand ShownLand::OfPlayer(GlobalContext& context) {
    return {context, context.player->coreInfo->landProgress, context.player->playerId.str()};
}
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
BuildingState ShownLand::StateOf(const LandFeatureTemplate& feature) const {
    if (IsOfEvent()) {
        const auto& events = globalContext->Player().coreInfo->metaGameProgress;
        return {PlayerService::GetCurrentFeatureLevelNumber(feature, events.Find(land->specialLandMetaGameId))};
    }
    const auto* progress = PlayerProfileService::GetLandFeatureProgress(Progress(), feature.featureOrder);
    return progress ? BuildingState{progress->levelNumber, progress->destroyed} : BuildingState();
}

bool ShownLand::IsCompleted() const {
    if (!IsOfEvent()) return PlayerService::IsLandCompleted(land->order, Progress(), globalContext->Config());
    return std::ranges::all_of(land->landFeatures, [this](const auto& feature) { return StateOf(feature).level >= 0; });
}
