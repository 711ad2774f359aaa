#include "ui/ScreenTransitionDialog.h"

#include "engine/scene/Scene.h"
#include "engine/ui/Widgets.h"

UI_TEMPLATE(ScreenTransitionEvents)
UI_CALLS(ScreenTransitionEvents, OnTransitionPassingMidPoint, OnTransitionCompleted)
UI_TEMPLATE(ScreenTransitionDialog, screenTransitionEvents, transitionImage, transitionImageInverted)

// The transition goes on, whatever fails behind it.
static void RunBehind(const std::function<void()>& work) {
    RunGuarded([] { return "ScreenTransitionException: "; }, work);
}
void ScreenTransitionEvents::OnTransitionPassingMidPoint() {
    RunBehind([this] { onTransitionPassingMidPoint(); });
}
void ScreenTransitionEvents::OnTransitionCompleted() {
    RunBehind([this] { onTransitionCompleted(); });
}

void ScreenTransitionDialog::Init(Action onTransitionPassingMidPoint, Action onTransitionCompleted) {
    // From the midpoint on it counts as closing: it is too late for others to change something behind it.
    screenTransitionEvents->onTransitionPassingMidPoint.Add({this, [this] { closing = true; }});
    screenTransitionEvents->onTransitionPassingMidPoint.Add(std::move(onTransitionPassingMidPoint));
    // Dialogs that have opened behind the transition would lie above it: it uncovers them, too.
    screenTransitionEvents->onTransitionPassingMidPoint.Add({this, [this] { object->MoveToFront(); }});
    screenTransitionEvents->onTransitionCompleted.Add({this, [this, completed = std::move(onTransitionCompleted)] {
                                                           RunBehind([&] { completed(); });
                                                           CloseImmediate();
                                                       }});
}

void ScreenTransitionDialog::SetSprite(const Sprite& sprite, const Sprite& invertedSprite) {
    transitionImage->SetOverrideSprite(sprite);
    transitionImageInverted->SetOverrideSprite(invertedSprite);
}
