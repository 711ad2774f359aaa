// Tells the player that there will be more.
#pragma once

#include "engine/template/Fields.h"
#include "ui/UIPopup.h"

class ComingSoonPopup final : public UIPopup {
    UI_COMPONENT(ComingSoonPopup, UIPopup)
public:
    static constexpr const char* kTemplate = "UI/ComingSoonPopup";

private:
};
