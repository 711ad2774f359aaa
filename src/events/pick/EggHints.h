// Lamps that show what is inside an egg, for the game of eggs: one is offered when the player has none, and they lie
// on a shelf of the shop while the game runs.
#pragma once

#include "shop/InGameProductElement.h"
#include "shop/InGameProductPurchasePopup.h"

class TextBubble;

class EggHintPurchasePopup final : public InGameProductPurchasePopup {
    UI_COMPONENT(EggHintPurchasePopup, InGameProductPurchasePopup)
public:
    static constexpr const char* kTemplate = "UI/MetaGame/EggHintPurchasePopup";

    std::string popupDialogPrefabPath() const override { return "PopUpDialog_WithoutTitle"; }

protected:
    std::string GetDescription() const override { return Translate("PickOrBankConfirmationPopup_AskToBuy"); }
};

class EggRevealShopElement final : public InGameProductElement {
    UI_COMPONENT(EggRevealShopElement, InGameProductElement)
public:
    void Init(GlobalContext& context, const InGameProduct& product, Handlers whenDone) override;

private:
    Ref<CustomButton> infoButton;
    Ref<TextBubble> textBubble;  // what it is good for
};
