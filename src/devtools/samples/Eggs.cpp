#include "config/GameConfig.h"
#include "devtools/LookSamples.h"
#include "engine/template/Templates.h"
#include "events/pick/EggHints.h"
#include "schema/shop.h"

LOOK_SAMPLE(EggHint, "UI/MetaGame/EggHintPurchasePopup", [](GlobalContext& context, const std::string& path) {
    context.rootUI->ShowPopupImmediate<EggHintPurchasePopup>(path)->Init(
        *context.Config().inGameProducts.Find("egghint"), {});
})
LOOK_SAMPLE(EggLamp, "Samples/EggLamp", [](GlobalContext& context, const std::string& path) {
    auto* lamp = Instantiate<EggRevealShopElement>(*Templates::Find(path), &context.rootUI->DialogLayer());
    lamp->Init(context, *context.Config().inGameProducts.Find("egghint"), {});
})
