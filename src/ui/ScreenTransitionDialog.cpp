#include "ui/ScreenTransitionDialog.h"

#include "engine/scene/Scene.h"
#include "engine/ui/Widgets.h"

UI_TEMPLATE(ScreenTransitionEvents)
UI_CALLS(ScreenTransitionEvents, OnTransitionPassingMidPoint, OnTransitionCompleted)
UI_TEMPLATE(ScreenTransitionDialog, screenTransitionEvents, transitionImage, transitionImageInverted)

// Whatever fails behind the transition, it goes on.
void ScreenTransitionEvents::OnTransitionPassingMidPoint() {
    RunGuarded("midpoint", this, [this] { onTransitionPassingMidPoint(); });
}
void ScreenTransitionEvents::OnTransitionCompleted() {
    RunGuarded("completion", this, [this] { onTransitionCompleted(); });
}

void ScreenTransitionDialog::Init(Action onTransitionPassingMidPoint, Action onTransitionCompleted) {
    // From then on it can change nothing behind it for others.
    screenTransitionEvents->onTransitionPassingMidPoint.Add({this, [this] { closing = true; }});
    screenTransitionEvents->onTransitionPassingMidPoint.Add(std::move(onTransitionPassingMidPoint));
    // What has opened behind it is uncovered by it.
    screenTransitionEvents->onTransitionPassingMidPoint.Add({this, [this] { object->MoveToFront(); }});
    screenTransitionEvents->onTransitionCompleted.Add({this, [this, completed = std::move(onTransitionCompleted)] {
                                                           RunGuarded("completion", this, [&] { completed(); });
                                                           CloseImmediate();
                                                       }});
}

void ScreenTransitionDialog::SetSprite(const Sprite& sprite, const Sprite& invertedSprite) {
    transitionImage->SetOverrideSprite(sprite);
    transitionImageInverted->SetOverrideSprite(invertedSprite);
}
