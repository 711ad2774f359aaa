// Which feature comes next, and on which land. Its texts are in the template, with {0} for the land:
//
//     rootUI->OpenFrom<WhatsNextPopup>(GameConfigConstants::WhatsNextWheelPopupPath, unlockLevel);
#pragma once

#include "engine/template/Values.h"
#include "ui/UIPopup.h"

class WhatsNextPopup final : public UIPopup {
    UI_COMPONENT(WhatsNextPopup, UIPopup)
public:
    void Init(int32_t unlockLevel);

private:
    Ref<Text> descriptionText;
    StyleRef unlockLevelMaterial;  // of the land's number
};
