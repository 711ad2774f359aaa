#include "config/ScheduleHelper.h"
#include "schema/progress.h"
#include "schema/shop.h"

namespace tallowbay::gamemodel {

bool BundleInfoTO::ShouldResetPurchases(const BundleProduct& bundle, int64_t nowMs) const {
    return lastPurchaseTime < ScheduleHelper::GetStartTime(bundle.schedule, nowMs);
}

}  // namespace tallowbay::gamemodel
