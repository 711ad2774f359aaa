// What a lesson leaves to read: some numbered tips below a picture. Their texts are the key's first part with 1, 2 ...
#pragma once

#include "ui/UIPopup.h"

class TutorialTipsPopup final : public UIPopup {
    UI_COMPONENT(TutorialTipsPopup, UIPopup)
public:
    void Init(const std::string& title, const std::string& tipKeys);

private:
    Ref<Text> titleText;
    std::vector<Ref<Text>> tipTexts;
};
