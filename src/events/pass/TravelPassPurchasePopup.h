// Sells the season's pass: everything that the season holds, free and with the pass, and its price.
#pragma once

#include "config/CurrencyList.h"
#include "schema/events.h"
#include "ui/UIPopup.h"

class EndTimeDisplay;
class PrizeRow;

class TravelPassPurchasePopup final : public UIPopup {
    UI_COMPONENT(TravelPassPurchasePopup, UIPopup)
public:
    static constexpr const char* kTemplate = "UI/MetaGame/TravelPassPurchasePopup";

    void Init(const TravelPassMetaGameTemplate& event, Action whenPurchased);

protected:
    void OnFrame(float seconds) override;

private:
    CurrencyList GivenAtOnce() const;  // by the product itself
    void ShowRewards();
    void UpdatePrice();
    void OnPurchasePressed();

    Ref<EndTimeDisplay> endTimeDisplay;
    Ref<Text> descriptionText;
    Ref<PrizeRow> rewards;
    Ref<CustomButton> purchaseButton;

    Shared<TravelPassMetaGameTemplate> travelPass;
    Action onPurchased;
};
