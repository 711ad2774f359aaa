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

private:
    Ref<EndTimeDisplay> endTimeDisplay;
};
