// A peace shield that goes up, and the news that there are such things.
#pragma once

#include "ui/FeatureUnlockedDialog.h"

// Nothing to do but watch: it closes by itself.
class PeaceShieldActivationDialog final : public GameUIDialog {
    UI_COMPONENT(PeaceShieldActivationDialog, GameUIDialog)
};

// Offers the first one at once. The shield flies to its place on the main screen.
class PeaceShieldUnlockedDialog final : public FeatureUnlockedDialog {
    UI_COMPONENT(PeaceShieldUnlockedDialog, FeatureUnlockedDialog)
public:
    static constexpr const char* kTemplate = "UI/PeaceShield/PeaceShieldUnlockedDialog";

    std::string GetDialogID() const override { return "PeaceShieldUnlockedDialog"; }
    void Close() override;
    void OnClosed() override;

    void Init();

protected:
    Object* FeatureButton() const override;

private:
    void OnBuyClicked();

    Ref<CustomButton> buyButton;

    bool openShopAfterClose = false;
};
