#include "app/ServerTime.h"
#include "config/GameConfig.h"
#include "devtools/LookSamples.h"
#include "engine/core/Milliseconds.h"
#include "events/pass/TravelPassDialog.h"
#include "events/pass/TravelPassPurchasePopup.h"
#include "model/MetaGameService.h"
#include "model/PlayerCurrencyService.h"
#include "schema/land_progress.h"

// Its season runs, and the player is some tiers up, with a reward that is claimed already.
static const TravelPassMetaGameTemplate& BegunPass(GlobalContext& context) {
    const auto& pass =
        Known(MetaGameService::GetFirstMetaGameTemplateOfType<TravelPassMetaGameTemplate>(context.Config()));
    PlayerTO& player = *context.player;
    const int64_t now = context.serverTime->NowMs();
    player.coreInfo->timeStartMetaGames = 1;
    player.coreInfo->landProgress->landNumber = pass.requiredLand;
    player.coreInfo->timeStartTravelPass = now - 5 * DayMS;
    context.playerCurrencyService->GetCurrency(*player.coreInfo, pass.associatedCurrency)->amount = 172;
    auto& claimed = MetaGameService::GetMetaGameProgress(player, pass, context.Config(), now).roundsProgress;
    if (claimed.empty()) claimed.push_back(1), claimed.push_back(2);
    return pass;
}

LOOK_SAMPLE(TravelPass, "UI/MetaGame/TravelPassDialog", [](GlobalContext& context, const std::string& path) {
    context.rootUI->OpenFrom<TravelPassDialog>(path, BegunPass(context), Action());
})
LOOK_SAMPLE(TravelPassPurchase, "UI/MetaGame/TravelPassPurchasePopup", [](GlobalContext& context, const std::string&) {
    context.rootUI->Open<TravelPassPurchasePopup>(BegunPass(context), Action());
})
