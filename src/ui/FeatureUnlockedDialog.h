// Tells that something new has opened. When the player is done reading, its icon flies to the button behind which it
// will be found.
//
//     rootUI->OpenFrom<FeatureUnlockedDialog>("UI/FeatureUnlockedDialogs/WheelUnlockedTutorialDialog", title, text);
#pragma once

#include "engine/sound/Sounds.h"
#include "ui/SimpleDialog.h"

class SpecialIconUI;

class FeatureUnlockedDialog : public SimpleDialog {
    UI_COMPONENT(FeatureUnlockedDialog, SimpleDialog)
public:
    void Close() override;

protected:
    void OnInit() override;
    virtual Object* FeatureButton() const;  // the side menu's, unless a class knows better; null: there is none now
    virtual void OnIconArrived() {}

private:
    void End();

    Ref<SpecialIconUI> iconAnimator;
    Sound openAudioClip, iconMoveAudioClip;
};
