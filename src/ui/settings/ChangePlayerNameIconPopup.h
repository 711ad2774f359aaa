// The player's name and picture, as everybody sees them.
#pragma once

#include "ui/UIPopup.h"

class TextInput;

class ChangePlayerNameIconPopup final : public UIPopup {
    UI_COMPONENT(ChangePlayerNameIconPopup, UIPopup)
public:
    static constexpr const char* kTemplate = "UI/PlayerProfile/ChangePlayerNameIconPopup";

    void Init(bool isTutorial);  // in the tutorial the faces change until one stays, and closing keeps it
    void SavePlayerBasicInfoAndClose();

    void Close() override;

protected:
    void OnFrame(float seconds) override;

private:
    void OnNameChanged();
    void OnNameEntered();
    void ShowPreviousIcon() { IncrementPlayerIcon(-1); }
    void ShowNextIcon() { IncrementPlayerIcon(1); }
    void IncrementPlayerIcon(int step);
    void ShowIcon(const std::string& icon);
    void SavePlayerBasicInfo();
    Routine ShuffleIcons();

    Ref<Image> profileImage;
    Ref<CustomButton> prevIconButton, nextIconButton, saveButton;
    Ref<TextInput> nameInput;

    std::string automaticPlayerName, originalPlayerName, originalPlayerIcon, newPlayerIcon;
    bool isTutorial = false, hasSavedChange = false;
};
