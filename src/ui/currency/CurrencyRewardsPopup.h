// Base of popups that hand over currencies: shows them side by side, and once it is closed they fly to their balances.
// The opener has credited them, or does so in a close action.
//
//     currencyDisplays: rewardDisplay          # as many as there are rewards; the theme's part
//     collectButton: greenButton @Standard_Collect
#pragma once

#include "model/PlayerCurrencyService.h"
#include "ui/UIPopup.h"

class CurrencyDisplay;

class CurrencyRewardsPopup : public UIPopup {
    UI_COMPONENT(CurrencyRewardsPopup, UIPopup)
public:
    PopupSize Size() const override { return kStandard; }
    std::string popupDialogPrefabPath() const override { return "PopupDialog_WideTitle"; }
    bool HasCloseButton() const override { return false; }  // its button is the only way
    bool CloseOnClickBehindPopup() const override { return false; }

protected:
    void OnCreated() override;
    void ShowRewards(const CurrencyList& rewards);

    std::vector<Ref<CurrencyDisplay>> currencyDisplays;

private:
    Ref<CustomButton> collectButton;
};
