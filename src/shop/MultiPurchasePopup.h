// How many of a product to buy at once: never more than are left, nor more than the player can pay.
//
//     popup->Init(product, left, {this, [this](int amount) { BuyItem(amount); }});
#pragma once

#include "engine/template/Fields.h"
#include "schema/forward/shop.h"
#include "ui/UIPopup.h"

class CurrencyDisplay;
class IntSpinner;

class MultiPurchasePopup final : public UIPopup {
    UI_COMPONENT(MultiPurchasePopup, UIPopup)
public:
    static constexpr const char* kTemplate = "UI/Shop/MultiPurchasePopup";

    void Init(const InGameProduct& product, int purchaseMax, Callback<int> whenChosen);

private:
    void OnAmountChanged(int) { RefreshCost(); }
    void RefreshCost();
    void Purchase();

    Ref<Image> inGameProductImage;
    Ref<Text> rewardText;
    Ref<CurrencyDisplay> ownCurrencyDisplay, purchaseButtonDisplay;
    Ref<IntSpinner> intSpinner;
    Ref<CustomButton> purchaseButton;

    Shared<InGameProduct> inGameProduct;  // a copy: the configuration may be replaced
    Callback<int> onPurchase;
};
