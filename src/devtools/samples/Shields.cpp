#include "app/GlobalContext.h"
#include "devtools/LookSamples.h"
#include "engine/template/Templates.h"
#include "game/combat/PeaceShieldDialogs.h"
#include "model/CurrencyHelper.h"
#include "schema/config.h"
#include "schema/shop.h"
#include "shop/PeaceShieldProducts.h"
#include "ui/main/ShieldDisplay.h"

LOOK_SAMPLE(PeaceShieldUnlocked, "UI/PeaceShield/PeaceShieldUnlockedDialog",
            [](GlobalContext& context, const std::string& path) {
                context.rootUI->ShowDialogByDefault<PeaceShieldUnlockedDialog>(path)->Init();
            })
LOOK_SAMPLE(PeaceShieldPurchase, "UI/Shop/PeaceShieldPurchasePopup",
            [](GlobalContext& context, const std::string& path) {
                context.rootUI->ShowPopupImmediate<PeaceShieldPurchasePopup>(path)->Init(
                    *context.Config().inGameProducts.Find("peaceshieldproduct"), {});
            })
LOOK_SAMPLE(ConvertedShield, ConvertedShieldDialog::kTemplate, [](GlobalContext& context, const std::string& path) {
    const CurrencyAmount energy(CurrencyHelper::CurrencyTemplateId(CurrencyType::Energy), 10);
    context.rootUI->ShowDialogByDefault<ConvertedShieldDialog>(path)->Init(energy, {900, 1800});
})
