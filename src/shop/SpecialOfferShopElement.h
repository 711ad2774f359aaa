// An offer of the shop: several things together, for less money.
#pragma once

#include "engine/core/Callback.h"
#include "engine/template/Fields.h"
#include "schema/shop.h"
#include "ui/widgets/lists/ScrollItemManager.h"

class CurrencyDisplay;
class CustomButton;
class EndTimeDisplay;
class GlobalContext;
class Image;
class Text;

class SpecialOfferShopElement final : public Component {
    UI_COMPONENT(SpecialOfferShopElement, Component)
public:
    // Both are told of a purchase: `whenOver` when it was the last one or the time is up.
    void Init(GlobalContext& context, const BundleProduct& offered, Callback<const BundleProduct&> whenBought,
              Action whenOver);

private:
    void ShowBundleItemComponents();
    void ShowRemainingPurchases();
    void BuySpecialOffer();
    void EnableBuyButton();
    void OnSuccessfulPurchase();

    Ref<Image> bundleImage;
    Ref<Text> nameText, adText, costText, remainingPurchasesText, extraText;
    Ref<Object> discountBadge;
    Ref<EndTimeDisplay> endTimeDisplay;
    Ref<CustomButton> buyButton;
    std::vector<Ref<CurrencyDisplay>> currencyDisplays;

    ScrollItemManager<CurrencyDisplay> contents;
    Ref<GlobalContext> globalContext;
    Shared<BundleProduct> bundle;  // a copy: the configuration may be replaced
    Callback<const BundleProduct&> onBuy;
    Action onOver;
};
