// A gift for the player who runs out of energy for the first time. It is claimed when the popup closes.
#pragma once

#include "ui/UIPopup.h"
#include "ui/widgets/lists/ScrollItemManager.h"

class CurrencyDisplay;

class OutOfEnergyGiftPopup final : public UIPopup {
    UI_COMPONENT(OutOfEnergyGiftPopup, UIPopup)
public:
    static constexpr const char* kTemplate = "UI/OutOfEnergyGiftPopup";

    static void ShowWhenDue(GlobalContext& context);  // for who would not rather connect to the social network
    void Init();

    PopupSize Size() const override { return kOfEvents; }
    std::string GetTitleText() const override { return Translate("OutOfEnergyPopup_Title"); }
    std::string GetPopupID() const override { return "OutOfEnergyGiftPopup"; }

private:
    static void Offer(GlobalContext& context);

    std::vector<Ref<CurrencyDisplay>> rewards;
    Ref<CustomButton> claimRewardButton;
    Ref<Text> freeGiftText;

    ScrollItemManager<CurrencyDisplay> rewardManager;
};
