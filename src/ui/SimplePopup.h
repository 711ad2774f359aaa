// A title, a description, a line below and the one button that closes it, all said by the template.
#pragma once

#include "ui/UIPopup.h"

class SimplePopup : public UIPopup {
    UI_COMPONENT(SimplePopup, UIPopup)
protected:
    Optional<Text> titleText, descriptionText, bottomText;
};
