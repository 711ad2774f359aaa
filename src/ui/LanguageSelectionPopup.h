// The languages to choose from. A choice is stored, told to the server, and starts the game again from the login, so
// that every screen has the new texts.
#pragma once

#include <map>

#include "schema/translation.h"
#include "ui/UIPopup.h"

class GraphicChanger;

class LanguagePopupElement final : public Component {  // one language
    UI_COMPONENT(LanguagePopupElement, Component)
public:
    void Init(const std::string& label, bool isCurrent, Action onClicked);

private:
    Ref<CustomButton> button;
    Ref<GraphicChanger> graphicChanger;
    Ref<Text> alternateText;  // the same label in the other look
};

class LanguageSelectionPopup final : public UIPopup {
    UI_COMPONENT(LanguageSelectionPopup, UIPopup)
public:
    static constexpr const char* kTemplate = "UI/Settings/LanguageSelectionPopup";

    static std::map<Language, std::string> Offered(const GlobalContext& context);
    static void ChangeLanguage(GlobalContext& context, Language newLanguage, UIPopup& chosenIn);  // closes that popup

    void Init(const std::map<Language, std::string>& languageLabels);
    void SelectLanguage(Language newLanguage);

private:
    Template<LanguagePopupElement> languageItemPrefab;
    Ref<Object> languageItemParent;
};
