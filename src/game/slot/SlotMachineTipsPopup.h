// The help popup of the slot machine.
#pragma once

#include "engine/template/Fields.h"
#include "ui/UIPopup.h"

class Text;

class SlotMachineTipsPopup final : public UIPopup {
    UI_COMPONENT(SlotMachineTipsPopup, UIPopup)
public:
    void Init();

    float width() const override { return PopupWidth; }
    float height() const override { return PopupHeight; }
    std::string GetTitleText() const override { return Translate("Standard_Tips"); }

private:
    std::vector<Ref<Text>> tipsItems;
};
