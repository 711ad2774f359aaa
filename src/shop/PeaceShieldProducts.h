// Peace shields for gems: who has none is offered one where they are raised.
#pragma once

#include "shop/InGameProductElement.h"
#include "shop/InGameProductPurchasePopup.h"

class PeaceShieldPopupShopElement final : public InGameProductElement {
    UI_COMPONENT(PeaceShieldPopupShopElement, InGameProductElement)
protected:
    std::string GetDescText() const override;  // how long it lasts
};

class PeaceShieldPurchasePopup final : public InGameProductPurchasePopup {
    UI_COMPONENT(PeaceShieldPurchasePopup, InGameProductPurchasePopup)
public:
    static constexpr const char* kTemplate = "UI/Shop/PeaceShieldPurchasePopup";

    static void Offer(GlobalContext& context, Action whenTried);
    std::string GetTitleText() const override;
};
