// Offers gems to who has too few for what they wanted.
//
//     NoGemsPopup::Show(context, {this, [this](bool hasBought) { ... }});
#pragma once

#include "engine/template/Fields.h"
#include "schema/forward.h"
#include "ui/UIPopup.h"

class ShopProductElement;

class NoGemsPopup final : public UIPopup {
    UI_COMPONENT(NoGemsPopup, UIPopup)
public:
    static void Show(GlobalContext& context, Callback<bool> onClosed = {});

    float width() const override { return PopupWidth; }
    float height() const override { return PopupHeight; }
    std::string popupDialogPrefabPath() const override { return "PopupDialog_WideTitle"; }
    std::string GetTitleText() const override { return Translate("NotEnoughCurrencyPopup_Premium"); }

private:
    void Init(const IAPProduct& product, Callback<bool> onClosed);
    void OnBought(const IAPProduct& product);

    Ref<ShopProductElement> shopProductElement;

    bool hasBought = false;
};
