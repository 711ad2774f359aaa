#include "ui/widgets/lists/ListItemAnimator.h"

#include "engine/device/Time.h"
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
    if (IsHeight()) {
        object->SetHeight(length);
    } else {
        object->SetWidth(length);
    }
}
void ListItemAnimator::ShowGraphics(bool on) {
    if (graphicsRoot) graphicsRoot.get()->SetActive(on);
}

void ListItemAnimator::EndMove() {
    StopAllRoutines();
    move.whenDone.CallOff();
    move = {};
}
void ListItemAnimator::Begin(Move next, Routine routine) {
    move = std::move(next);
    if (!AcceptsRoutines()) return OnDisabled();
    StartRoutine(std::move(routine));
}

void ListItemAnimator::Appear(float startLength, Action whenDone) {
    if (isVisible) return;
    isVisible = true;
    EndMove();
    SetPreferredSize(startLength);
    ShowGraphics(false);
    Begin({.underWay = true, .endLength = originalSize, .whenDone = Promise(std::move(whenDone))},
          Resize(originalSize));
}
void ListItemAnimator::Disappear(float delaySeconds, bool destroyWhenDone, Action whenDone) {
    if (!isVisible) return;
    isVisible = false;
    EndMove();
    Begin({.underWay = true, .destroysRow = destroyWhenDone, .whenDone = Promise(std::move(whenDone))},
          Shrink(delaySeconds));
}
void ListItemAnimator::DisappearImmediate() {
    if (!isVisible) return;
    isVisible = false;
    EndMove();
    SetPreferredSize(0);
    ShowGraphics(false);
}
void ListItemAnimator::SetSize(float newLength) {
    isVisible = true;
    EndMove();
    Begin({.underWay = true, .endLength = newLength}, Resize(newLength));
}

Routine ListItemAnimator::ChangeLength(float endLength, InterpolationMode mode) {
    const float start = PreferredSize();
    for (float time = 0; time < resizeTime;) {
        time += static_cast<float>(Time::FrameSeconds());
        SetPreferredSize(Interpolator::Interpolate(start, endLength, std::min(time / resizeTime, 1.f), mode));
        co_await NextFrame{};
    }
}

// Switched off on its way, it is at its end when it comes back.
void ListItemAnimator::OnDisabled() {
    const Move left = std::exchange(move, {});
    if (!left.underWay) return;
    SetPreferredSize(left.endLength);
    ShowGraphics(isVisible);
    if (left.destroysRow) object->Destroy();
}

Routine ListItemAnimator::Resize(float endLength) {
    co_await ChangeLength(endLength, PreferredSize() > endLength ? shrinkEaseMode : growEaseMode);
    const Promise whenDone = std::exchange(move, {}).whenDone;
    SetPreferredSize(endLength);
    ShowGraphics(true);
    whenDone.Keep();
}

Routine ListItemAnimator::Shrink(float delaySeconds) {
    if (delaySeconds > 0) co_await Wait{delaySeconds};
    ShowGraphics(false);
    co_await ChangeLength(0, shrinkEaseMode);
    if (move.destroysRow) co_await NextFrame{};
    const Move done = std::exchange(move, {});
    if (done.destroysRow) object->Destroy();
    done.whenDone.Keep();
}
