#include "app/GlobalContext.h"
#include "devtools/LookSamples.h"
#include "engine/template/Templates.h"
#include "game/combat/PeaceShieldDialogs.h"
#include "model/CurrencyHelper.h"
#include "schema/config.h"
#include "schema/currency_types.h"
#include "shop/PeaceShieldProducts.h"
#include "ui/main/ShieldDisplay.h"

LOOK_SAMPLE(PeaceShieldUnlocked, "UI/PeaceShield/PeaceShieldUnlockedDialog",
            [](GlobalContext& context, const std::string&) { context.rootUI->Open<PeaceShieldUnlockedDialog>(); })
LOOK_SAMPLE(PeaceShieldPurchase, "UI/Shop/PeaceShieldPurchasePopup", [](GlobalContext& context, const std::string&) {
    context.rootUI->Open<PeaceShieldPurchasePopup>(Known(context.Config().inGameProducts.Find("peaceshieldproduct")),
                                                   Callback<bool>());
})
LOOK_SAMPLE(ConvertedShield, ConvertedShieldDialog::kTemplate, [](GlobalContext& context, const std::string&) {
    const CurrencyAmount energy(CurrencyHelper::CurrencyTemplateId(CurrencyType::Energy), 10);
    context.rootUI->Open<ConvertedShieldDialog>(energy, Vec2{900, 1800});
})
