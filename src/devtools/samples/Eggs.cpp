#include "devtools/LookSamples.h"
#include "engine/template/Templates.h"
#include "events/pick/EggHints.h"
#include "events/pick/PickOrBank.h"
#include "events/pick/PickOrBankCollectDialog.h"
#include "events/pick/PickOrBankMetaGameDialog.h"
#include "events/screens/LeaveOrContinuePopup.h"
#include "model/PlayerCurrencyService.h"
#include "schema/currency_types.h"
#include "schema/shop.h"

LOOK_SAMPLE(EggHint, "UI/MetaGame/EggHintPurchasePopup", [](GlobalContext& context, const std::string&) {
    context.rootUI->Open<EggHintPurchasePopup>(Known(context.Config().inGameProducts.Find("egghint")),
                                               Callback<bool>());
})

static const PickOrBankMetaGameTemplate& SampleEggs(const GlobalContext& context) {
    return Known(MetaGameService::GetFirstMetaGameTemplateOfType<PickOrBankMetaGameTemplate>(context.Config()));
}
LOOK_SAMPLE(PickOrBank, "UI/MetaGame/PickOrBankMetaGameDialog", [](GlobalContext& context, const std::string&) {
    context.playerCurrencyService->GetCurrency(*context.player->coreInfo, CurrencyType::PickOrBankTicket)->amount = 3;
    context.rootUI->Open<PickOrBankMetaGameDialog>(SampleEggs(context), Action());
})
static void ShowBanked(GlobalContext& context, const std::string& path) {
    context.playerCurrencyService->GetCurrency(*context.player->coreInfo, CurrencyType::PickOrBankTicket)->amount = 3;
    CurrencyList banked;
    banked.Add(protobuf::Make<CurrencyAmount>("Premium", int64_t{25}));
    const PickOrBankMetaGameTemplate& eggs = SampleEggs(context);
    context.rootUI->OpenFrom<PickOrBankCollectDialog>(
        path, BankedGame{.event = eggs.Clone(),
                         .rewards = {.currencies = banked},
                         .rounds = 4,
                         .priceOfNewGame = PickOrBankRules(eggs).PriceOfGame(*context.player->coreInfo)});
}
LOOK_SAMPLE(PickOrBankCollect, "UI/MetaGame/PickOrBankCollectDialog", ShowBanked)
LOOK_SAMPLE(EasterBunnyCollect, "UI/MetaGame/EasterBunnyCollectDialog", ShowBanked)

static LostGame LoseEggs(GlobalContext& context) {
    const PickOrBank game(SampleEggs(context));
    if (!game.StartGame(context)) throw std::logic_error("no game to lose");
    for (const int32_t egg : {1, 2, 5, 8}) game.TakeRound(context, *SampleEggs(context).pickWeights.Find(egg), false);
    return game.Lost(context);
}
LOOK_SAMPLE(PickOrBankLose, "UI/MetaGame/PickOrBankLoseDialog", [](GlobalContext& context, const std::string& path) {
    context.rootUI->OpenFrom<LoseDialog>(path, LoseEggs(context));
})
LOOK_SAMPLE(LeaveOrContinue, LeaveOrContinuePopup::kTemplate, [](GlobalContext& context, const std::string&) {
    context.rootUI->Open<LeaveOrContinuePopup>(LoseEggs(context), "Give up", Action(), Action());
})
