#include "events/pass/TravelPassMetaGameButtonUpdater.h"

#include "app/GlobalContext.h"
#include "events/base/EventRun.h"
#include "model/events/TravelPassRules.h"
#include "schema/progress.h"

UI_TEMPLATE(TravelPassMetaGameButtonUpdater)

int64_t TravelPassMetaGameButtonUpdater::NotificationNumber() const {
    const auto* event = dynamic_cast<const TravelPassMetaGameTemplate*>(EventTemplate());
    if (!event) return 0;
    PlayerTO& player = *globalContext->player;
    const MetaGameProgress& progress = ProgressOf(*globalContext, *event);
    return TravelPassRules(*event).GetNumberOfClaimableRewards(*player.coreInfo, progress);
}
