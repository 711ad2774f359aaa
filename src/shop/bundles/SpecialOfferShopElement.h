// An offer: several things together, for less money. A tile of the shop, or what its own popup shows. Either may leave
// out what it has no room for.
#pragma once

#include "engine/core/Callback.h"
#include "engine/template/Fields.h"
#include "schema/shop.h"

class ChestDisplay;
class CurrencyDisplay;
class EndTimeDisplay;
class GlobalContext;
struct StorePrice;

class SpecialOfferShopElement final : public Component {
    UI_COMPONENT(SpecialOfferShopElement, Component)
public:
    // `whenBought` comes also without this tile; `whenOver` when the time is up, but not for who is paying.
    void Init(GlobalContext& context, const BundleProduct& offered, Action whenBought, Action whenOver);
    static void ShowWhatItHeld(GlobalContext& context, const BundleProduct& bought, Action whenSeen);

private:
    void Leave();
    void ShowPrice();
    void UpdatePrice(const StorePrice& price);  // in the player's money
    void ShowBundleItemComponents();
    void ShowRemainingPurchases();
    void BuySpecialOffer();

    Ref<Image> bundleImage;
    Optional<Text> nameText, remainingPurchasesText, extraText, withoutOfferPriceText;
    Ref<Text> adText, costText;
    Optional<Object> discountBadge, withoutOfferPrice;  // what all of it costs one by one
    Ref<EndTimeDisplay> endTimeDisplay;
    Ref<CustomButton> buyButton;
    std::vector<Ref<CurrencyDisplay>> currencyDisplays;
    std::vector<Ref<ChestDisplay>> chestDisplays;

    Ref<GlobalContext> globalContext;
    Shared<BundleProduct> bundle;  // a copy: the configuration may be replaced
    Action onBuy, onOver;
};
