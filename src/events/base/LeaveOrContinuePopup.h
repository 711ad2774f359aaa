// Asks who is about to leave a round with prizes in it: go on, for a price or a video, or leave them behind?
#pragma once

#include "ui/UIPopup.h"

class GraphicChanger;

class LeaveOrContinuePopup final : public UIPopup {
    UI_COMPONENT(LeaveOrContinuePopup, UIPopup)
public:
    static constexpr const char* kTemplate = "UI/MetaGame/PickOrBankLeaveConfirmationPopup";

    struct Choice {
        std::string label;
        Action whenChosen;
    };
    void Init(const CurrencyAmount& cost, bool canWatchAd, const std::string& hint, Choice exit, Choice goOn);

private:
    void Choose(const Action& whenChosen);

    Ref<Image> costCurrencyImage;
    Ref<GraphicChanger> watchedAdGraphicChanger;  // active: it costs, as there is no video
    Ref<CustomButton> continueButton, exitButton;
    Ref<Text> remainingRoundText;
};
