// Asks who is about to leave a lost game with prizes in it: go on, for a price or a video, or leave them behind?
#pragma once

#include "ui/UIPopup.h"

class PrizeRow;
struct LostGame;

class LeaveOrContinuePopup final : public UIPopup {
    UI_COMPONENT(LeaveOrContinuePopup, UIPopup)
public:
    static constexpr const char* kTemplate = "UI/MetaGame/PickOrBankLeaveConfirmationPopup";

    void Init(const LostGame& game, const std::string& exitLabel, Action exit, Action goOn);

private:
    void Choose(Action whenChosen);

    Ref<PrizeRow> rewards;
    Ref<Image> costImage;
    Ref<CustomButton> continueButton, exitButton;
    Ref<Text> remainingRoundText;
};
