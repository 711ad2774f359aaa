#include "ui/widgets/lists/ListItemAnimator.h"

#include "engine/device/Device.h"
#include "engine/template/Values.h"

UI_TEMPLATE(ListItemAnimator, graphicsRoot, growEaseMode, shrinkEaseMode, appearOnEnable, resizeTime)

void ListItemAnimator::OnCreated() {
    originalSize = PreferredSize();
}

void ListItemAnimator::OnEnabled() {
    if (appearOnEnable) StartRoutine(AppearAfterLayout());
}
Routine ListItemAnimator::AppearAfterLayout() {
    ShowGraphics(false);
    co_await EndOfFrame{};
    isVisible = false;
    Appear();
}

void ListItemAnimator::SetPreferredSize(float length) {
    const Length fixed{Length::Fixed, length};
    object->SetLength(IsHeight() ? object->Width() : fixed, IsHeight() ? fixed : object->Height());
}
void ListItemAnimator::ShowGraphics(bool on) {
    if (graphicsRoot) graphicsRoot.get()->SetActive(on);
}

void ListItemAnimator::Appear(float startLength, Action whenDone) {
    if (isVisible) return;
    isVisible = true;
    StopAllRoutines();
    SetPreferredSize(startLength);
    ShowGraphics(false);
    StartRoutine(Resize(originalSize, std::move(whenDone)));
}
void ListItemAnimator::Disappear(float delaySeconds, bool destroyWhenDone, Action whenDone) {
    if (!isVisible) return;
    isVisible = false;
    StopAllRoutines();
    StartRoutine(Shrink(delaySeconds, destroyWhenDone, std::move(whenDone)));
}
void ListItemAnimator::DisappearImmediate() {
    if (!isVisible) return;
    isVisible = false;
    StopAllRoutines();
    SetPreferredSize(0);
    ShowGraphics(false);
}
void ListItemAnimator::SetSize(float newLength) {
    isVisible = true;
    StopAllRoutines();
    StartRoutine(Resize(newLength, {}));
}

Routine ListItemAnimator::ChangeLength(float endLength, InterpolationMode mode) {
    const float start = PreferredSize();
    targetSize = endLength;
    resizing = true;
    for (float time = 0; time < resizeTime;) {
        time += static_cast<float>(Time::FrameSeconds());
        SetPreferredSize(Interpolator::Interpolate(start, endLength, std::min(time / resizeTime, 1.f), mode));
        co_await NextFrame{};
    }
    resizing = false;
}

// Switched off on its way, it is at its end when it comes back.
void ListItemAnimator::OnDisabled() {
    if (!std::exchange(resizing, false)) return;
    SetPreferredSize(targetSize);
    ShowGraphics(isVisible);
}

Routine ListItemAnimator::Resize(float endLength, Action whenDone) {
    co_await ChangeLength(endLength, PreferredSize() > endLength ? shrinkEaseMode : growEaseMode);
    SetPreferredSize(endLength);
    ShowGraphics(true);
    whenDone();
}

Routine ListItemAnimator::Shrink(float delaySeconds, bool destroyWhenDone, Action whenDone) {
    if (delaySeconds > 0) co_await Wait{delaySeconds};
    ShowGraphics(false);
    co_await ChangeLength(0, shrinkEaseMode);
    if (destroyWhenDone) {
        co_await NextFrame{};
        object->Destroy();
    }
    whenDone();
}
