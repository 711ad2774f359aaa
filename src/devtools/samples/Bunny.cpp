#include "devtools/LookSamples.h"
#include "events/base/EventRun.h"
#include "events/base/MetaGameUI.h"
#include "events/boxes/EasterBunnyMetaGameDialog.h"
#include "model/MetaGameService.h"
#include "model/PlayerCurrencyService.h"
#include "schema/event_games.h"
#include "schema/progress.h"

static const EasterBunnyMetaGameTemplate& BunnyEvent(const GlobalContext& context) {
    return Known(MetaGameService::GetFirstMetaGameTemplateOfType<EasterBunnyMetaGameTemplate>(context.Config()));
}
// After some rounds, the last of which the fox has won.
static void LoseARound(GlobalContext& context, const EasterBunnyMetaGameTemplate& event, int roundsWon) {
    MetaGameProgress& progress = ProgressOf(context, event);
    NoteOf(progress, EventNote::InitialData).numbers.assign(event.rewards.size(), 1);
    for (int i = 0; i < roundsWon; ++i) progress.roundsProgress.push_back(1);
    progress.lastClaimedLevel = roundsWon + 1;
}

LOOK_SAMPLE(BunnyGarden, "UI/MetaGame/EasterBunnyMetaGameDialog", [](GlobalContext& context, const std::string&) {
    const EasterBunnyMetaGameTemplate& event = BunnyEvent(context);
    context.playerCurrencyService->TopUpCurrency(*context.player->coreInfo, event.associatedCurrency, 2);
    context.rootUI->Open<EasterBunnyMetaGameDialog>(event, Action());
})
LOOK_SAMPLE(BunnyLoss, "UI/MetaGame/EasterBunnyLoseDialog", [](GlobalContext& context, const std::string&) {
    const EasterBunnyMetaGameTemplate& event = BunnyEvent(context);
    LoseARound(context, event, 3);
    context.rootUI->Open<EasterBunnyMetaGameDialog>(event, Action());
})
LOOK_SAMPLE(BunnyBoard, "UI/MetaGame/EasterBunnyTournamentPopup", [](GlobalContext& context, const std::string&) {
    const EasterBunnyMetaGameTemplate& event = BunnyEvent(context);
    context.playerCurrencyService->TopUpCurrency(*context.player->coreInfo, event.associatedTournamentCurrency, 9);
    MetaGameUI::Of(event)->ShowMetaGamePopup(context, {});
})
