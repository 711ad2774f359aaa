#include "devtools/LookSamples.h"
#include "events/base/MetaGameUI.h"
#include "events/lotto/FruitLottoGameBoardDialog.h"
#include "events/lotto/JigsawGameDialog.h"
#include "model/MetaGameService.h"
#include "model/PlayerCurrencyService.h"
#include "schema/config.h"

// One column is full.
LOOK_SAMPLE(FruitLotto, "UI/MetaGame/FruitLottoGameBoardDialog", [](GlobalContext& context, const std::string& path) {
    const auto& lotto =
        Known(MetaGameService::GetFirstMetaGameTemplateOfType<FruitLottoTournamentMetaGameTemplate>(context.Config()));
    const std::pair<const char*, int64_t> held[] = {
        {"LottoFruit1", 5},     {"LottoFruit2", 3},     {"LottoFruit3", 2},     {"LottoVegetable1", 4},
        {"LottoVegetable2", 2}, {"LottoVegetable3", 1}, {"LottoVegetable4", 2}, {"LottoEvent", 12}};
    for (const auto& [fruit, amount] : held) {
        int64_t& owned = context.playerCurrencyService->GetCurrency(*context.player->coreInfo, fruit)->amount;
        owned = std::max(owned, amount);
    }
    context.rootUI->OpenFrom<FruitLottoGameBoardDialog>(path, lotto, Action());
})

// Most of it is there, and the last three pieces are on their way.
LOOK_SAMPLE(Jigsaw, "UI/MetaGame/JigsawGameDialog", [](GlobalContext& context, const std::string& path) {
    const auto& jigsaw =
        Known(MetaGameService::GetFirstMetaGameTemplateOfType<JigsawLottoTournamentMetaGameTemplate>(context.Config()));
    context.playerCurrencyService->GetCurrency(*context.player->coreInfo, jigsaw.associatedCurrency)->amount = 18;
    context.rootUI->OpenFrom<JigsawGameDialog>(path, jigsaw, Action())->ShowNewJigsawPieces(3);
})

// The popups that open by themselves when these events begin.
static void ShowLottoNews(GlobalContext& context, const std::string& path) {
    const char* event = path.ends_with("JigsawMetaGamePopup") ? "Jigsaw" : "FruitLotto";
    MetaGameUI::Of(Known(context.Config().GetMetaGameById(event)))
        ->ShowMetaGameDialog(context, {.openingOnLaunch = true});
}
LOOK_SAMPLE(JigsawNews, "UI/MetaGame/JigsawMetaGamePopup", ShowLottoNews)
LOOK_SAMPLE(FruitLottoNews, "UI/MetaGame/FruitLotto/FruitLottoMetaGamePopup", ShowLottoNews)
