// The frame that shows one popup at a time.
#pragma once

#include "engine/sound/Sounds.h"
#include "engine/template/Fields.h"
#include "ui/UIDialog.h"

class Animator;
class CustomButton;
class Text;
class UIPopup;

class PopUpDialog : public GameUIDialog {
    UI_COMPONENT(PopUpDialog, GameUIDialog)
public:
    std::string GetDialogID() const override { return PopupDialogID; }
    void InitDependencies(GlobalContext& context) override;
    void Close() override;

    UIPopup* OpenPopupImmediate(const Object& popupPrefab);
    void SetPopupSize(float width, float height, float verticalCenter);
    void UpdateTitle();
    UIPopup* GetCurrentPopup() const;

    static constexpr const char* PopupDialogID = "PopupDialog";

protected:
    void OnCreated() override;

private:
    Ref<Object> popupParent, popupFrame;
    Ref<Text> titleText;
    Ref<CustomButton> closeButton, btnBehindPopup, popupBackground;
    Ref<Animator> animator;
    Sound popupOpenSound, popupCloseSound;
    float verticalPopupCenter = 0.4f;

    void OnCloseClicked();
    void OnBehindPopupClicked();
    void OnPopupBackgroundClicked();

    Ref<GlobalContext> globalContext;
    Ref<UIPopup> currentPopup;
};
