// Offers one product for game currency. Who cannot pay for it is taken to the gems in the shop or, where a screen
// covers the shop, is offered some gems.
//
//     popup->Init(product, {this, [this](bool hasTried) { ... }});
//
// Derive to give it a title and a description of its own; its template has the product on a tile that fits it.
#pragma once

#include "engine/template/Fields.h"
#include "schema/forward/currency.h"
#include "schema/forward/shop.h"
#include "ui/UIPopup.h"

class InGameProductElement;

class InGameProductPurchasePopup : public UIPopup {
    UI_COMPONENT(InGameProductPurchasePopup, UIPopup)
public:
    // The callback comes when the popup closes; true: the player has bought it, or has gone for gems.
    void Init(const InGameProduct& product, Callback<bool> onClose);

    std::string popupDialogPrefabPath() const override { return "PopupDialog_WideTitle"; }

protected:
    virtual std::string GetDescription() const { return {}; }

private:
    void OnBought(const CurrencyAmount& bought, const InGameProduct& product, int amount);
    void GoToGems();

    Ref<InGameProductElement> inGameProductElement;
    Optional<Text> descriptionText;

    bool triedToPurchase = false;
};
