// A product for game currency on a shelf: what, how much of it, and the price to press.
//
//     element->Init(context, product, {.onBuy = ..., .onFailedWithNotEnoughCurrency = ...});
//     element->UseMultiPurchasePopup(left);  // the player says how many, up to so many
#pragma once

#include "engine/core/Callback.h"
#include "engine/template/Fields.h"
#include "schema/audit_types.h"
#include "schema/shop.h"
#include "shop/TribeMarketElement.h"

class CurrencyDisplay;
class GlobalContext;

class InGameProductElement : public Component, public ITribeMarketElement {
    UI_COMPONENT(InGameProductElement, Component)
public:
    struct Handlers {
        Callback<const CurrencyAmount&, const InGameProduct&, int> onBuy = {};  // what was bought, and how many units
        Action onFailedWithNotEnoughCurrency = {};
        ProductLocation productLocation = ProductLocation::Shop;
    };
    virtual void Init(GlobalContext& context, const InGameProduct& product, Handlers whenDone);
    virtual void BuyItem(int amount);
    void UseMultiPurchasePopup(int maxPurchaseable);
    void ShowLocked(const std::string& text);
    void SetMarketLimitText(const std::string& text) override;
    void SetAsLockedDueToMarketLimit() override;
    static std::string DescriptionOf(const GlobalContext& context, const CurrencyAmount& reward, CurrencyType type);

protected:
    virtual std::string GetDescText() const;
    void OnFrame(float seconds) override;

    Ref<GlobalContext> globalContext;
    Shared<InGameProduct> inGameProduct;  // a copy: the configuration may be replaced
    Handlers handlers;
    Ref<CustomButton> buyButton;
    Optional<Object> banner;

private:
    void OnBuyClicked();
    void ShowAsOutstanding(bool on) const;

    Ref<Image> productImage;
    Ref<CurrencyDisplay> costCurrencyDisplay;
    Ref<Text> descriptionText;
    Optional<Text> ownAmountText, lockedText, tribeLimitText;
    Optional<Object> outstandingFrame, outstandingShine;  // of what is to catch the eye

    int maxPurchaseAmount = 1;  // above 1 the player is asked how many
    int64_t ownAmount = -1;     // that is shown
};
