// Tells that something new has opened. When the player is done reading, its icon flies to the button behind which it
// will be found.
//
//     rootUI->OpenFrom<FeatureUnlockedDialog>("UI/FeatureUnlockedDialogs/WheelUnlockedTutorialDialog", title, text);
#pragma once

#include "engine/sound/Sounds.h"
#include "ui/SimpleDialog.h"

class FeatureDialogOpener;
class SpecialIconUI;

class FeatureUnlockedDialog : public SimpleDialog {
    UI_COMPONENT(FeatureUnlockedDialog, SimpleDialog)
public:
    void Close() override;

protected:
    void OnInit() override;
    virtual FeatureDialogOpener* NewButton() const { return nullptr; }  // a button that appears with the news
    virtual Object* FeatureButton() const;  // the side menu's, unless a class knows better; null: there is none now
    virtual void OnIconArrived() {}

private:
    FeatureDialogOpener* VisibleOpener() const;  // null: the page that has it is not shown
    void End();

    Ref<SpecialIconUI> iconAnimator;
    Sound openAudioClip, iconMoveAudioClip;
};
