// A gift for the player who runs out of energy for the first time. It is claimed when the popup closes.
#pragma once

#include "config/CurrencyList.h"
#include "ui/UIPopup.h"

class CurrencyDisplay;

// Asks for the gift, when PlayerService::IsFirstTimeOutOfEnergyGiftDue. The list is empty when it does not come.
void ClaimFirstTimeEmptyEnergyReward(GlobalContext& context, Callback<const CurrencyList&> credited);

class OutOfEnergyGiftPopup final : public UIPopup {
    UI_COMPONENT(OutOfEnergyGiftPopup, UIPopup)
public:
    static constexpr const char* kTemplate = "UI/OutOfEnergyGiftPopup";

    static void ShowWhenDue(GlobalContext& context);  // after the offer to connect to the social network
    void Init();

private:
    static void Offer(GlobalContext& context);
    static void Claim(GlobalContext& context);

    std::vector<Ref<CurrencyDisplay>> rewards;
    Ref<Text> freeGiftText;
};
