// Sells the season's pass: everything that the season holds, free and with the pass, and its price.
#pragma once

#include "schema/events.h"
#include "ui/UIPopup.h"

class PrizeRow;

class TravelPassPurchasePopup final : public UIPopup {
    UI_COMPONENT(TravelPassPurchasePopup, UIPopup)
public:
    static constexpr const char* kTemplate = "UI/MetaGame/TravelPassPurchasePopup";

    void Init(const TravelPassMetaGameTemplate& event, Action whenPurchased);

    PopupSize Size() const override { return {0.99f, 0.795f, 0.45f}; }
    std::string GetPopupID() const override { return "TravelPassPurchasePopup"; }
    std::string GetTitleText() const override;
    bool AppearsAfterFrame() const override { return true; }

private:
    protobuf::MessageList<CurrencyAmount> GivenAtOnce() const;  // by the product itself
    void ShowRewards();
    Routine ShowPriceWhenKnown();
    void UpdatePrice();
    void OnPurchasePressed();
    void EnablePurchaseButton();

    Ref<Text> descriptionText;
    Ref<PrizeRow> rewards;
    Ref<CustomButton> purchaseButton;

    Shared<TravelPassMetaGameTemplate> travelPass;
    Action onPurchased;
};
