#include "shop/PeaceShieldProducts.h"

#include "app/LocalisationRepository.h"
#include "config/GameConfig.h"
#include "schema/combat.h"
#include "schema/config.h"
#include "schema/shop.h"
#include "ui/RootUI.h"
#include "ui/main/PeaceShieldStatusUI.h"

UI_TEMPLATE(PeaceShieldPopupShopElement)
UI_TEMPLATE(PeaceShieldPurchasePopup)

std::string PeaceShieldPopupShopElement::GetDescText() const {
    return globalContext->localisation->GetFormattedTranslation(
        "PeaceShieldPurchasePopup_TextFormat", globalContext->Config().root->peaceShieldConfig->peaceShieldUnitHours);
}

std::string PeaceShieldPurchasePopup::GetTitleText() const {
    return globalContext ? globalContext->localisation->GetCurrencyName(CurrencyType::PeaceShield, 1) : "";
}

void PeaceShieldStatusUI::OfferPeaceShield() {
    const auto& products = globalContext->Config().inGameProducts;
    const auto found = std::find_if(products.begin(), products.end(), [](const InGameProduct& product) {
        return product.currencyType == CurrencyType::PeaceShield;
    });
    if (found == products.end()) return;
    const auto closed = [this](bool hasTried) {
        if (hasTried) Refresh();
    };
    globalContext->rootUI->Open<PeaceShieldPurchasePopup>(*found, Callback<bool>(this, closed));
}
