// A title, a description, a line below and the one button that closes it. Subclasses fill the texts in Init.
#pragma once

#include "ui/UIPopup.h"

class SimplePopup : public UIPopup {
    UI_COMPONENT(SimplePopup, UIPopup)
public:
    void InitDependencies(GlobalContext& context) override;
    virtual void Init() {}

protected:
    Optional<Text> titleText, descriptionText, bottomText;
    Ref<CustomButton> closeButton;
};
