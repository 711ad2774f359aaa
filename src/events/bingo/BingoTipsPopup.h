// How either bingo works.
#pragma once

#include "ui/UIPopup.h"

class BingoTipsPopup final : public UIPopup {
    UI_COMPONENT(BingoTipsPopup, UIPopup)
public:
    float width() const override { return PopupWidth; }
    float height() const override { return SmallPopupHeight; }
    std::string GetTitleText() const override { return Translate("Standard_Tips"); }
};
