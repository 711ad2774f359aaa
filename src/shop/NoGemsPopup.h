// Offers gems to who has too few for what they wanted.
//
//     NoGemsPopup::Show(context, {this, [this](bool hasBought) { ... }});
//
// Players who buy none are taken to the shop, unless a screen covers it. After `Offer` they come back to what was open,
// such as a form they have filled in.
#pragma once

#include "engine/template/Fields.h"
#include "schema/forward/shop.h"
#include "ui/UIPopup.h"

class ShopProductElement;

class NoGemsPopup final : public UIPopup {
    UI_COMPONENT(NoGemsPopup, UIPopup)
public:
    static constexpr const char* kTemplate = "UI/Shop/NoGemsPopup";

    static void Show(GlobalContext& context, Callback<bool> onClosed = {});
    static void Offer(GlobalContext& context, Callback<bool> onClosed);
    void Init(const IAPProduct& product, Callback<bool> onClosed);

private:
    void OnBought(const IAPProduct& product);

    Ref<ShopProductElement> shopProductElement;

    bool hasBought = false;
};
