// An event that the next land brings: what it is, and from which land on.
#pragma once

#include "schema/events.h"
#include "ui/UIPopup.h"

class NextEventPopup final : public UIPopup {
    UI_COMPONENT(NextEventPopup, UIPopup)
public:
    static constexpr const char* kTemplate = "UI/WhatsNext/NextEventPopup";

    void Init(const MetaGameTemplate& event);

private:
    Ref<Image> metaGameIconImage;
    Ref<Text> titleText, descriptionText, landUnlockText;
};
