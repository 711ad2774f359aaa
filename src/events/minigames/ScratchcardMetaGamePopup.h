// What the scratch cards' event is about, how many cards the player has, and the way to play them.
#pragma once

#include "events/base/BaseMetaGamePopup.h"

class CurrencyDisplay;

class ScratchcardMetaGamePopup final : public BaseMetaGamePopup {
    UI_COMPONENT(ScratchcardMetaGamePopup, BaseMetaGamePopup)
protected:
    void OnInit() override;

private:
    void OnScratchButtonClicked();

    Ref<Text> numScratchcardsText;
    Ref<Object> scratchcardsAvailableObject;
    Ref<CustomButton> scratchCardPlayButton, scratchCardPlayButtonWithPurchase;
    Ref<CurrencyDisplay> purchaseCostCurrencyDisplay;
};
