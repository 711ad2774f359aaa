#include "shop/OccasionalAdvert.h"

#include "analytics/AnalyticsHelper.h"
#include "app/GlobalContext.h"
#include "engine/device/Random.h"
#include "model/PlayerService.h"
#include "schema/config.h"
#include "schema/land_progress.h"
#include "shop/AdService.h"

bool OccasionalAdvert::IsDue(const GlobalContext& context) {
    const PlayerTO& player = *context.player;
    const PlayerCoreTO& core = *player.coreInfo;
    const GameConfig& config = context.Config();
    if (core.landProgress->landNumber <= PlayerService::GetNumberOfLandsBeforeShowingInterstitial(core, config) ||
        PlayerService::IsPayUser(player, config, true)) {
        return false;
    }
    const int watchedEachDay = PlayerService::GetStatAmount(StatType::WatchAd, player) / std::max(core.activeDays, 1);
    return watchedEachDay < config.root->requiredAverageAdsWatchPerActiveDaysToRemoveInterstitials;
}

void OccasionalAdvert::MayShow(const GlobalContext& context, int percent, const char* source) {
    if (!IsDue(context)) return;
    hasJustShown = Random::Below(100) < percent && !hasJustShown;
    if (!hasJustShown) return;
    context.analyticsHelper->LogAdInterstitial(source);
    context.adService->ShowInterstitial();
}
