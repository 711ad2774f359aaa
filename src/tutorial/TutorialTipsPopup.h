// What a lesson leaves to read: some numbered tips below a picture. Their texts are the key's first part with 1, 2 ...
#pragma once

#include "ui/UIPopup.h"

class TutorialTipsPopup final : public UIPopup {
    UI_COMPONENT(TutorialTipsPopup, UIPopup)
public:
    void Init(const std::string& title, const std::string& tipKeys);

    PopupSize Size() const override { return {1, 0.891f}; }
    std::string GetTitleText() const override { return Translate("Standard_Tips"); }

private:
    Ref<Text> titleText;
    std::vector<Ref<Text>> tipTexts;
};
