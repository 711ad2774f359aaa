// A gift from the makers, or for a code, and all chests that the player has yet to open. Credited when the player
// collects it. RootUI queues it.
#pragma once

#include "ui/currency/CurrencyRewardsPopup.h"

class ChestDisplay;

class CompensationRewardsPopup final : public CurrencyRewardsPopup {
    UI_COMPONENT(CompensationRewardsPopup, CurrencyRewardsPopup)
public:
    static constexpr const char* kTemplate = "UI/CompensationRewardsPopup";

    void Init(const CurrencyList& rewards, const std::string& titleTextInput, const std::string& descTextInput);

    void Close() override { UIPopup::Close(); }  // who queued it shows how the rewards arrive
    std::string GetTitleText() const override;
    std::string GetPopupID() const override { return "CompensationRewardsPopup"; }

private:
    void ShowChests();

    Ref<Text> descText;
    std::vector<Ref<ChestDisplay>> chestDisplays;

    std::string title;  // empty: the usual one
};
