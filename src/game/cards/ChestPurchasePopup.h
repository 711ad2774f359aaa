// What a chest may hold and what it costs, before it is bought, or before cards are traded for it.
//
//     popup->Init(*chest, price, {.onBuy = ..., .onFailedWithNotEnoughCurrency = ...});
#pragma once

#include "config/CurrencyList.h"
#include "engine/core/Callback.h"
#include "game/cards/CardElement.h"
#include "schema/chests.h"
#include "schema/forward/request_types.h"
#include "ui/UIPopup.h"

class CurrencyDisplay;

class ChestPurchasePopup final : public UIPopup {
    UI_COMPONENT(ChestPurchasePopup, UIPopup)
public:
    static constexpr const char* kTemplate = "UI/Shop/ChestPurchasePopup";

    void Init(const ChestTemplate& chest, ChestLocation location, Action onBuy, Action onFailedWithNotEnoughCurrency);
    void Init(const ChestTemplate& chest, Action onTrade);  // for the stars of spare cards

    std::string GetTitleText() const override;

private:
    void ShowChest(const ChestTemplate& chest);
    void ShowCardAmount();
    void OnPurchaseButtonPressed();

    Ref<CustomButton> buyButton;
    Ref<CurrencyDisplay> costCurrencyDisplay;
    Ref<Image> chestImage;
    Ref<Text> cardAmountText, bonusAmountText;  // bonusAmountText: what an event adds
    std::vector<Ref<UnknownCard>> unknownCards;
    Ref<Object> cardStarImage;

    const ChestTemplate* chestTemplate = nullptr;
    CurrencyList price;
    Action whenBought, whenTooDear;
};
