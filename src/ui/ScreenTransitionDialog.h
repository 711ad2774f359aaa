// Covers the screen with a moving picture and uncovers it again; in between, what lies behind may change:
//
//     rootUI->ShowScreenTransition()->Init(Action::To<&LandPage::ShowNextLand>(this), {});
#pragma once

#include "engine/core/Callback.h"
#include "engine/draw/Sprite.h"
#include "engine/template/Fields.h"
#include "ui/UIDialog.h"

// On the element whose clips move the transition; they call its operations.
class ScreenTransitionEvents : public Component {
    UI_COMPONENT(ScreenTransitionEvents, Component)
public:
    Event<> onTransitionPassingMidPoint;  // the screen is covered
    Event<> onTransitionCompleted;

    void OnTransitionPassingMidPoint();
    void OnTransitionCompleted();
};

class ScreenTransitionDialog : public AnimatedDialog {
    UI_COMPONENT(ScreenTransitionDialog, AnimatedDialog)
public:
    static constexpr const char* kTemplate = "UI/ScreenTransitionDialog";

    void Init(Action onTransitionPassingMidPoint, Action onTransitionCompleted);
    void SetSprite(const Sprite& sprite, const Sprite& invertedSprite);  // in place of its own

private:
    Ref<ScreenTransitionEvents> screenTransitionEvents;
    Ref<Image> transitionImage, transitionImageInverted;
};
