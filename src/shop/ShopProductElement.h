// A product for real money on a shelf: what, how much of it, and the price to press.
#pragma once

#include "engine/core/Callback.h"
#include "engine/template/Fields.h"
#include "schema/shop.h"

class GlobalContext;

class ShopProductElement final : public Component {
    UI_COMPONENT(ShopProductElement, Component)
public:
    // Told once the player has received it.
    void Init(GlobalContext& context, const IAPProduct& soldProduct, Callback<const IAPProduct&> whenBought);

private:
    void ShowPrice();
    void BuyItem();

    Ref<Image> productImage;
    Ref<Text> amountText, costText;
    Ref<CustomButton> buyButton;
    Optional<Object> banner;
    Optional<Object> outstandingFrame, outstandingShine;  // of what is to catch the eye

    Ref<GlobalContext> globalContext;
    Shared<IAPProduct> product;  // a copy: the configuration may be replaced
    Callback<const IAPProduct&> onBuy;
};
