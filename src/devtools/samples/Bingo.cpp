#include "config/GameConfig.h"
#include "devtools/LookSamples.h"
#include "events/bingo/BingoBallsDialog.h"
#include "events/tournament/StandardTournamentMetaGamePopup.h"
#include "model/MetaGameService.h"
#include "model/PlayerCurrencyService.h"

template <class Event>
static const Event& SampleBingo(GlobalContext& context, int64_t points) {
    const Event& event = Known(MetaGameService::GetFirstMetaGameTemplateOfType<Event>(context.Config()));
    int64_t& owned =
        context.playerCurrencyService->GetCurrency(*context.player->coreInfo, event.associatedCurrency)->amount;
    owned = std::max(owned, points);
    return event;
}
LOOK_SAMPLE(Bingo, "UI/MetaGame/BingoGameBoardDialog", [](GlobalContext& context, const std::string&) {
    context.rootUI->Open<BingoGameBoardDialog>(SampleBingo<BingoTournamentMetaGameTemplate>(context, 7), Action());
})
LOOK_SAMPLE(BingoBalls, "UI/MetaGame/BingoV2GameBoardDialog", [](GlobalContext& context, const std::string&) {
    context.rootUI->Open<BingoV2GameBoardDialog>(SampleBingo<BingoTournamentVersion2MetaGameTemplate>(context, 13),
                                                 Action());
})

// The boards of events that are played on a screen of their own.
static void ShowRanking(GlobalContext& context, const std::string& path) {
    for (const MetaGameTemplate& event : context.Config().metaGames) {
        if (!path.ends_with("/" + event.dialogPrefabName)) continue;
        const std::string points(MetaGame::Of(event)->AsTournament()->GetTournamentCurrencyID());
        context.playerCurrencyService->TopUpCurrency(*context.player->coreInfo, points, 9);
        context.rootUI->OpenFrom<StandardTournamentMetaGamePopup>(path, event, TournamentPopupOptions());
        return;
    }
    throw std::logic_error("no event opens " + path);
}
LOOK_SAMPLE(BingoRanking, "UI/MetaGame/BingoTournamentMetaGamePopup", ShowRanking)
LOOK_SAMPLE(BingoBallsRanking, "UI/MetaGame/Bingo2TournamentMetaGamePopup", ShowRanking)
LOOK_SAMPLE(EggRanking, "UI/MetaGame/PickOrBankTournamentMetaGamePopup", ShowRanking)
LOOK_SAMPLE(DealRanking, "UI/MetaGame/DealOrNoDealMetaGamePopup", ShowRanking)
