// A gift from the makers, or for a code, and all chests that the player has yet to open. The gift is in the record by
// then: start/LoginGifts.h.
#pragma once

#include "model/PlayerCurrencyService.h"
#include "ui/UIPopup.h"

class ChestDisplay;
class CurrencyDisplay;

class CompensationRewardsPopup final : public UIPopup {
    UI_COMPONENT(CompensationRewardsPopup, UIPopup)
public:
    static constexpr const char* kTemplate = "UI/CompensationRewardsPopup";

    // Empty: the usual texts.
    void Init(const CurrencyList& rewards, const std::string& titleTextInput, const std::string& descTextInput);

private:
    void ShowChests();

    Ref<Text> descText;
    std::vector<Ref<CurrencyDisplay>> currencyDisplays;
    std::vector<Ref<ChestDisplay>> chestDisplays;
};
