#include "config/Products.h"
#include "config/ScheduleHelper.h"
#include "model/PlayerService.h"
#include "schema/config.h"
#include "schema/land_progress.h"
#include "schema/model_types.h"
#include "schema/player.h"
#include "schema/progress.h"
#include "schema/shop.h"

namespace tallowbay::gamemodel {

bool BundleInfoTO::ShouldResetPurchases(const BundleProduct& bundle, int64_t nowMs) const {
    return lastPurchaseTime < ScheduleHelper::GetStartTime(bundle.schedule, nowMs);
}

}  // namespace tallowbay::gamemodel

BundleInfoTO& BundleInfoOf(PlayerGameDataTO& gameData, const protobuf::Str& iapId) {
    const bool isNew = !gameData.bundles.Contains(iapId);
    BundleInfoTO& info = gameData.bundles.Ensure(iapId, &BundleInfoTO::iapId);
    if (isNew) info.state = BundleState::Available;
    return info;
}

void RecordBundlePurchase(PlayerTO& player, const BundleProduct& bundle, const GameConfig& config, int64_t timeMs) {
    BundleInfoTO& info = BundleInfoOf(*player.gameData, bundle.iapId);
    info.numPurchases = info.ShouldResetPurchases(bundle, timeMs) ? 1 : info.numPurchases + 1;
    info.lastPurchaseTime = timeMs;
    info.state = BundleState::Purchased;
    const BundleProductMatrix* content =
        config.GetBundleProductMatrix(bundle.iapId, player.coreInfo->landProgress->landNumber);
    if (content) PlayerService::AddChests(*player.gameData, content->gachaIds);
}
