// The Snow Trail.
#include "app/Pools.h"
#include "devtools/LookSamples.h"
#include "events/base/BaseMetaGamePopup.h"
#include "events/journey/PlatformGameDialog.h"
#include "model/PlayerCurrencyService.h"
#include "schema/config.h"
#include "schema/event_games.h"

static const PlatformMetaGameTemplate& TrailEvent(const GlobalContext& context) {
    return dynamic_cast<const PlatformMetaGameTemplate&>(Known(context.Config().GetMetaGameById("Christmas")));
}

LOOK_SAMPLE(SnowTrail, "UI/MetaGame/ChristmasEventMetaGamePopup",
            [](GlobalContext& context, const std::string&) { ShowEventPopup(context, TrailEvent(context), {}); })
LOOK_SAMPLE(SnowTrailGame, "PlatformGame/PlatformGameDialog_Christmas",
            [](GlobalContext& context, const std::string& path) {
                const PlatformMetaGameTemplate& event = TrailEvent(context);
                context.playerCurrencyService->TopUpCurrency(*context.player->coreInfo, event.associatedCurrency, 4);
                const Object* board = context.prefabPool->LoadPrefab("UI/MetaGame/Christmas/SnowTrail");
                context.rootUI->OpenFrom<PlatformGameDialog>(path, event, *board, Action());
            })
