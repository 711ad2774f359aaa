// How the ladder works, and how long it still stands.
#pragma once

#include "schema/events.h"
#include "ui/UIPopup.h"

class EndTimeDisplay;

class LadderInfoPopup final : public UIPopup {
    UI_COMPONENT(LadderInfoPopup, UIPopup)
public:
    static constexpr const char* kTemplate = "UI/MetaGame/LadderInfoPopup";

    void Init(const LadderMetaGameTemplate& event);

    PopupSize Size() const override { return kSmall; }
    std::string GetTitleText() const override { return title; }
    bool AppearsAfterFrame() const override { return true; }

private:
    Ref<EndTimeDisplay> endTimeDisplay;
    Ref<CustomButton> confirmButton;

    std::string title;
};
