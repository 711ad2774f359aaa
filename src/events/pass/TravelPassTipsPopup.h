// How the season pass works.
#pragma once

#include "ui/UIPopup.h"

class TravelPassTipsPopup final : public UIPopup {
    UI_COMPONENT(TravelPassTipsPopup, UIPopup)
public:
    float width() const override { return PopupWidth; }
    float height() const override { return SmallPopupHeight; }
    std::string GetTitleText() const override { return Translate("Standard_Tips"); }
};
