#include "devtools/LookSamples.h"
#include "events/boxes/DealOrNoDeal.h"
#include "events/boxes/DealOrNoDealMetaGameDialog.h"
#include "schema/shop.h"

LOOK_SAMPLE(DealOrNoDeal, "UI/MetaGame/DealOrNoDealMetaGameDialog", [](GlobalContext& context, const std::string&) {
    const auto& event =
        Known(MetaGameService::GetFirstMetaGameTemplateOfType<DealOrNoDealMetaGameTemplate>(context.Config()));
    const DealOrNoDeal game(event);
    if (!game.StartGame(context)) return;
    game.TakeBox(context, 4, 0);
    for (const int32_t box : {2, 7, 9}) game.TakeBox(context, box, box);
    context.rootUI->Open<DealOrNoDealMetaGameDialog>(event, Action());
})
LOOK_SAMPLE(BoxLamp, "UI/MetaGame/BoxLampPurchasePopup", [](GlobalContext& context, const std::string&) {
    context.rootUI->Open<BoxLampPurchasePopup>(Known(context.Config().inGameProducts.Find("boxlamp")),
                                               Callback<bool>());
})
