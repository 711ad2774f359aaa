#include "game/lands/ShownLand.h"

#include "config/GameConfig.h"
#include "model/PlayerProfileService.h"
#include "schema/config.h"

ShownLand::ShownLand(GlobalContext& context, Shared<LandProgressTO> progress, std::string ownerPlayerId)
    : globalContext(&context),
      land(context.Config().lands.Get(std::as_const(progress)->landNumber)),
      progress(std::move(progress)),
      ownerPlayerId(std::move(ownerPlayerId)) {}

bool ShownLand::IsOwn() const {
    return !ownerPlayerId.empty() && globalContext->player->playerId == ownerPlayerId;
}
const LandProgressTO& ShownLand::Progress() const {
    const Shared<LandProgressTO>& own = globalContext->player->coreInfo->landProgress;
    return IsOwn() && own && own->landNumber == progress->landNumber ? *own : *progress;
}
const LandFeatureProgressTO* ShownLand::ProgressOf(const LandFeatureTemplate& feature) const {
    return PlayerProfileService::GetLandFeatureProgress(Progress(), feature.featureOrder);
}
