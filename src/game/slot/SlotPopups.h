// What the slot page tells when a player has unlocked something on it.
#pragma once

#include "ui/FeatureUnlockedDialog.h"
#include "ui/SimplePopup.h"

class BetMultiplierUnlockedPopup final : public SimplePopup {
    UI_COMPONENT(BetMultiplierUnlockedPopup, SimplePopup)
};

class AutoSpinUnlockedPopup final : public SimplePopup {
    UI_COMPONENT(AutoSpinUnlockedPopup, SimplePopup)
};

class SlotMachineUnlockedDialog final : public FeatureUnlockedDialog {
    UI_COMPONENT(SlotMachineUnlockedDialog, FeatureUnlockedDialog)
protected:
    Object* FeatureButton() const override;  // of the navigation
    void OnIconArrived() override;           // the button loses its lock
};
