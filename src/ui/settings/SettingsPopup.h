// Sound, music, notifications, language, and the way to help. The switches change the player's record itself, so each
// acts at once; the server hears of them when the popup has gone.
#pragma once

#include <vector>

#include "schema/player.h"
#include "schema/translation.h"
#include "ui/UIPopup.h"

class Dropdown;
class GridColorSwatch;
class Toggle;

class SettingsPopupItem final : public Component {  // a switch with its name
    UI_COMPONENT(SettingsPopupItem, Component)
public:
    void Init(const std::string& labelText, bool toggleOn, Callback<bool> onSettingChanged);

private:
    Ref<Text> label;
    Ref<Toggle> toggle;
};

class SettingsPopup final : public UIPopup {
    UI_COMPONENT(SettingsPopup, UIPopup)
public:
    static constexpr const char* kTemplate = "UI/Settings/SettingsPopup";

    void Init();
    void OnBackgroundClicked() override { colorSelectionBubble->SetActive(false); }

private:
    void InitSwitch(SettingsPopupItem& item, const char* labelKey, bool PlayerSettingsTO::*setting);
    void InitLanguages();
    void InitColors();
    void ShowColorSelection();  // or hides it
    void ChangeMergeGridColor(int colorSetId);
    void ShowSelectedColor();
    static void InitLink(CustomButton& button, const std::string& address);  // without an address it is not shown
    std::string SupportMail() const;
    void OnLanguageChosen(int index);
    void OnVersionClicked();  // who taps it often enough may erase the accounts that this device knows
    std::string BuildCode() const { return "(" + std::to_string(androidBundleVersionCode) + ")"; }

    Ref<SettingsPopupItem> musicSetting, soundEffectSetting, attackNotificationSetting, generalNotificationSetting;
    Ref<Dropdown> languageDropdown;
    Ref<CustomButton> supportButton, termsConditionsButton, privacyButton, facebookButton, versionButton;
    Ref<CustomButton> gridColorButton, gridSwatchButton;
    Ref<Image> gridColorSwatch;
    Ref<Object> colorSelectionBubble, colorSwatchParent;
    Template<GridColorSwatch> colorSwatchTemplate;
    int androidBundleVersionCode = 180, popupResetDialogAmount = 10;

    Shared<PlayerSettingsTO> settingsTO;
    std::vector<Ref<GridColorSwatch>> colorSwatches;
    std::vector<Language> languageLabelList;  // as in the dropdown
    int clickAmount = 0;                      // on the version
};
