// Tells the player that a feature is not there yet.
#pragma once

#include "engine/template/Fields.h"
#include "ui/UIPopup.h"

class CustomButton;

class ComingSoonPopup final : public UIPopup {
    UI_COMPONENT(ComingSoonPopup, UIPopup)
public:
    float width() const override { return SmallPopupWidth; }
    float height() const override { return SmallPopupHeight; }
    std::string GetTitleText() const override { return Translate("ComingSoon_Title"); }
    std::string GetPopupID() const override { return "ComingSoonPopup"; }
    bool HasCloseButton() const override { return false; }
    bool CloseOnClickBehindPopup() const override { return false; }

protected:
    void OnCreated() override;

private:
    Ref<CustomButton> confirmButton;
};
