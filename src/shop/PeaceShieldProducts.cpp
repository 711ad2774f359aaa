#include "shop/PeaceShieldProducts.h"

#include "app/LocalisationRepository.h"
#include "schema/combat.h"
#include "schema/config.h"
#include "schema/currency_types.h"
#include "ui/RootUI.h"

UI_TEMPLATE(PeaceShieldPopupShopElement)
UI_TEMPLATE(PeaceShieldPurchasePopup)

std::string PeaceShieldPopupShopElement::GetDescText() const {
    return globalContext->localisation->GetFormattedTranslation(
        "PeaceShieldPurchasePopup_TextFormat", globalContext->Config().root->peaceShieldConfig->peaceShieldUnitHours);
}

std::string PeaceShieldPurchasePopup::GetTitleText() const {
    return globalContext ? globalContext->localisation->GetCurrencyName(CurrencyType::PeaceShield, 1) : "";
}

void PeaceShieldPurchasePopup::Offer(GlobalContext& context, Action whenTried) {
    const auto& products = context.Config().inGameProducts;
    const auto found = std::find_if(products.begin(), products.end(), [](const InGameProduct& product) {
        return product.currencyType == CurrencyType::PeaceShield;
    });
    if (found == products.end()) return;
    const auto closed = Callback<bool>::Unowned([whenTried](bool hasTried) {
        if (hasTried) whenTried();
    });
    context.rootUI->Open<PeaceShieldPurchasePopup>(*found, closed);
}
