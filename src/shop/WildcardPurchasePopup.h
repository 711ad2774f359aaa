// What a wild card is good for and what it costs, before it is bought.
#pragma once

#include "schema/forward/shop.h"
#include "ui/UIPopup.h"

class CurrencyDisplay;

class WildcardPurchasePopup final : public UIPopup {
    UI_COMPONENT(WildcardPurchasePopup, UIPopup)
public:
    static constexpr const char* kTemplate = "UI/Shop/WildcardPurchasePopup";

    void Init(const InGameProduct& product, Action whenBought, Action whenTooDear);

    std::string GetTitleText() const override;

private:
    void OnPurchaseButtonPressed();

    Ref<CustomButton> buyButton;
    Ref<CurrencyDisplay> costCurrencyDisplay;
    Ref<Image> wildcardImage, cardAmountImage;
    Ref<Text> cardAmountText, infoText;

    Shared<InGameProduct> wildcardProduct;  // a copy: the configuration may be replaced
    Action onBuy, onFailedWithNotEnoughCurrency;
};
