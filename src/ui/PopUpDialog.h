// The frame that shows one popup at a time; popups above it lie in frames of their own, inside this one. RootUI opens
// them. Its template brings what the frame looks like; the parts for that are in content/ui/theme/popups.ui.
#pragma once

#include "engine/sound/Sounds.h"
#include "ui/UIDialog.h"
#include "ui/UIPopup.h"

class PopUpDialog : public GameUIDialog {
    UI_COMPONENT(PopUpDialog, GameUIDialog)
public:
    ~PopUpDialog() override;
    static const std::vector<PopUpDialog*>& AllThere() { return there; }  // in no order

    std::string GetDialogID() const override { return PopupDialogID; }
    // Closes this frame with all popups above it. It takes no more input. The popup's close actions do not run: for
    // that, close the popup.
    void Close() override;

    UIPopup* OpenPopupImmediate(const Object& popupPrefab, bool withoutBackground = false);
    // Null, and an error in the log, when there is none or it is no such popup.
    static const Object* FindPopup(const GlobalContext& context, const std::string& path, std::string_view className);

    // Tutorials keep the player in a popup; its own buttons still work.
    void DisableUserClose();
    void RestoreUserClose();

    void UpdateTitle();

    UIPopup* currentPopup() const { return popup.get(); }
    bool LeavesBalances() const override;  // only large ones reach up to them

    Object& ChildLayer() const { return *childPopupDialogParent; }

    // How dark the screen below is, from 0 to 1. RootUI darkens it once, however many popups are open.
    bool HasBackground() const;
    float Darkness() const;
    void SetDarkness(float darkness);
    void Darken(bool on);

    static constexpr const char* PopupDialogID = "PopupDialog";
    // Seconds. The content is there when the frame stands: nobody sees it empty.
    static constexpr float popupFadeInTime = 0.15f, PopupOpeningDelayTime = 0.1f;

protected:
    void OnCreated() override;
    void OnDestroyed() override;

private:
    Ref<Object> popupParent, popupFrame, childPopupDialogParent;
    Ref<Group> bgDarkener;
    // The areas below and above the frame reach to the screen's edges; each holds what the popup has for it.
    Optional<Object> belowPopupAreaRoot, belowPopupObjectParent, abovePopupAreaRoot, abovePopupObjectParent;
    Optional<Object> titleRibbon, titleObjectParent;
    Optional<Text> titleText;
    Optional<Image> backgroundImage;
    Ref<CustomButton> closeButton, btnBehindPopup, popupBackground;
    Ref<Animator> animator;
    Sound popupOpenSound, popupCloseSound;
    float verticalPopupCenter = 0.4f;

    void OnCloseClicked();
    void OnBehindPopupClicked();
    void OnPopupBackgroundClicked();

    UIPopup* PutIn(const Object& popupPrefab);
    Routine ShowContentAfterFrame(float delaySeconds);
    void RemovePopup();
    void FitTo(const UIPopup& shown);
    float Height() const;  // the part of the screen that it takes now
    void Place();
    void KeepOnScreen(float width);
    void SetBackgroundImage();
    void FadeContent(float alpha, float seconds);

    static inline std::vector<PopUpDialog*> there;
    Ref<UIPopup> popup;
    PopupSize size;
    double timeDialogOpened = 0;
    RoutineHandle opening;
    float closeButtonOverhang = 0;  // beyond the frame's side, where there is room
};
