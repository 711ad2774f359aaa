#include "events/pass/TravelPassMetaGameButtonUpdater.h"

#include "app/GlobalContext.h"
#include "app/ServerTime.h"
#include "events/pass/TravelPass.h"
#include "model/MetaGameService.h"

UI_TEMPLATE(TravelPassMetaGameButtonUpdater)

int64_t TravelPassMetaGameButtonUpdater::NotificationNumber() const {
    const auto* event = dynamic_cast<const TravelPassMetaGameTemplate*>(EventTemplate());
    if (!event) return 0;
    PlayerTO& player = *globalContext->player;
    const MetaGameProgress& progress = MetaGameService::GetMetaGameProgress(player, *event, globalContext->Config(),
                                                                            globalContext->serverTime->NowMs());
    return TravelPass(*event).GetNumberOfClaimableRewards(*player.coreInfo, progress);
}
