#include "tutorial/TutorialTipsPopup.h"

#include "engine/ui/Widgets.h"

UI_TEMPLATE(TutorialTipsPopup, titleText, tipTexts)

void TutorialTipsPopup::Init(const std::string& title, const std::string& tipKeys) {
    titleText->SetText(title);
    for (size_t i = 0; i < tipTexts.size(); ++i) tipTexts[i]->SetText(Translate(tipKeys + std::to_string(i + 1)));
}
