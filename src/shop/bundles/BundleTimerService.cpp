#include "shop/bundles/BundleTimerService.h"

#include "config/Products.h"
#include "engine/device/Time.h"

UI_TEMPLATE(BundleTimerService)

void BundleTimerService::OnCreated() {
    lastRefreshSeconds = Time::Seconds();
}
void BundleTimerService::OnApplicationPause(bool paused) {
    if (!paused) lastRefreshSeconds = Time::Seconds();
}

int64_t BundleTimerService::GetTimeSinceBundleStartMS(const BundleProduct& bundle) {
    double& start = startSeconds.try_emplace(bundle.iapId.str(), lastRefreshSeconds).first->second;
    const double end = start + bundle.bundleTimeLimitMins * 60.;
    if (end < lastRefreshSeconds) start = lastRefreshSeconds;
    return static_cast<int64_t>((Time::Seconds() - start) * 1000);
}
