// Explains the revenge warrant, and spends one on the attacker of a news entry.
#pragma once

#include "schema/friends.h"
#include "ui/UIPopup.h"

class CurrencyDisplay;

class WarrantPopup final : public UIPopup {
    UI_COMPONENT(WarrantPopup, UIPopup)
public:
    static constexpr const char* kTemplate = "UI/AttackingPlayers/WarrantPopup";

    void Init(const EventInfo& newsEntry, Action whenLeft);

private:
    void OnUseClicked();
    void GoToShop();  // to buy a warrant

    Ref<Text> howLongText;
    Ref<CurrencyDisplay> currencyDisplay;
    Ref<CustomButton> useButton;

    Shared<EventInfo> eventInfo;  // a copy: a resync may replace the player's news while this is open
    Action closeNews;
};
