#include "ui/effects/UIPositionAnimator.h"

#include "engine/device/Time.h"
#include "engine/motion/Interpolator.h"
#include "engine/ui/Widgets.h"

UI_TEMPLATE(UIPositionAnimator, defaultMoveTime, holdAtStartTime, xAnimationCurve, yAnimationCurve, scaleAnimationCurve,
            xAdditionalMotion, yAdditionalMotion, lateralMotionCurve, lateralRelativeToDistance,
            lateralMotionDistanceScale)
UI_TEMPLATE(MultiUIPositionAnimator, positionAnimators)
UI_TEMPLATE(IconPositionAnimator)

namespace {
// Not the pivot: a counter in a corner of the screen has that in its own corner.
Vec2 MiddleOf(const Object& object) {
    return object.WorldRect().Center();
}

void Follow(const Ref<Object>& object, Vec2& place) {  // a hidden one counts as being where it was last
    if (object && object->IsActiveInTree()) place = MiddleOf(*object);
}
}  // namespace

void UIPositionAnimator::MatchSize(const Object& target) {
    object->SetSize(target.Size());
}

void UIPositionAnimator::AnimatePosition(Vec2 endPosition, float duration, Action whenComplete, bool localPosition) {
    Begin({.start = localPosition ? object->GetPlacement().position : object->WorldPosition(),
           .end = endPosition,
           .duration = duration,
           .local = localPosition,
           .whenComplete = Promise(std::move(whenComplete))});
}

void UIPositionAnimator::AnimateBetweenTransforms(Object& start, Object& end, Action whenComplete) {
    Begin({.start = MiddleOf(start),
           .end = MiddleOf(end),
           .startObject = &start,
           .endObject = &end,
           .duration = defaultMoveTime,
           .whenComplete = Promise(std::move(whenComplete))});
}

void UIPositionAnimator::AnimateSizeAndPosition(const Object& target, float duration, Action whenComplete) {
    AnimateSize(target, duration);
    AnimatePosition(MiddleOf(target), duration, std::move(whenComplete));
}

void UIPositionAnimator::Stop(bool triggerCallbacks) {
    running.whenSized.CallOff();
    running.endSize.reset();
    running.sizing.Stop();
    running.movement.Stop();
    if (!std::exchange(running.moving, false)) return;
    const Promise whenComplete = std::exchange(running.flight, {}).whenComplete;
    if (triggerCallbacks) {
        whenComplete.Keep();
    } else {
        whenComplete.CallOff();
    }
}

void UIPositionAnimator::Begin(Flight flight) {
    flight.way = flight.end - flight.start;
    flight.number = ++running.number;
    running.flight = flight;
    running.moving = true;
    if (!AcceptsRoutines()) return ArriveAtOnce();
    running.movement = StartRoutine(Fly(std::move(flight)));
}

// Switched off: nobody sees a flight, but somebody may wait for its end.
void UIPositionAnimator::ArriveAtOnce() {
    if (std::exchange(running.moving, false)) {
        Flight flight = std::exchange(running.flight, {});
        Follow(flight.startObject, flight.start);
        Follow(flight.endObject, flight.end);
        Show(flight, 1);
    }
    if (running.endSize) object->SetSize(*std::exchange(running.endSize, std::nullopt));
    running.whenSized = {};
}
void UIPositionAnimator::OnDisabled() {
    StopAllRoutines();
    if (!IsDestroyed()) ArriveAtOnce();
}

Routine UIPositionAnimator::Fly(Flight flight) {
    const double began = Time::Seconds(), ends = began + flight.duration;
    const double moves = began + std::min(holdAtStartTime, flight.duration);
    float part = 0;
    while (part < 1) {
        const double now = Time::Seconds();
        part = now >= ends ? 1 : now <= moves ? 0 : static_cast<float>((now - moves) / (ends - moves));
        Follow(flight.startObject, flight.start);
        Follow(flight.endObject, flight.end);
        Show(flight, part);
        co_await NextFrame{};
    }
    // It is over before the callback comes, which may stop it or start the next one.
    if (flight.number == running.number) running.moving = false;
    flight.whenComplete.Keep();
}

void UIPositionAnimator::Show(const Flight& flight, float part) {
    const float canvasScale = object->Root().ToWorld().ScaleFactor(),
                scale = object->ToWorld().ScaleFactor() / canvasScale;
    const float unit = scale * (flight.local ? 1 : canvasScale);
    const float distance = std::hypot(flight.way.x, flight.way.y);
    const Vec2 right = distance > 0 ? Vec2{flight.way.y, -flight.way.x} / distance : Vec2{};
    const float aside = lateralMotionCurve.At(part) *
                        (lateralRelativeToDistance ? scale * distance * lateralMotionDistanceScale : unit);
    const Vec2 point = Interpolator::Interpolate(flight.start, flight.end, part, xAnimationCurve, yAnimationCurve) +
                       right * aside + Vec2{xAdditionalMotion.At(part), yAdditionalMotion.At(part)} * unit;
    if (flight.local) {
        SetPositionLocal(point);
    } else {
        SetPosition(point);
    }
    if (!scaleAnimationCurve.keys.empty()) object->SetScale(scaleAnimationCurve.At(part));
}

// ---- Size

void UIPositionAnimator::AnimateSize(const Object& target, float duration, Action whenComplete) {
    running.sizing.Stop();
    running.whenSized = Promise(std::move(whenComplete));
    running.endSize = target.Size() * target.GetPlacement().scale;
    if (!AcceptsRoutines()) return ArriveAtOnce();
    running.sizing = StartRoutine(Resize(object->Size(), duration));
}

Routine UIPositionAnimator::Resize(Vec2 startSize, float duration) {
    const Vec2 endSize = *running.endSize;
    float part = 0;
    while (part < 1) {
        part = std::min(1.f, part + Time::FramePart(duration));
        object->SetSize(startSize + (endSize - startSize) * part);
        co_await NextFrame{};
    }
    running.endSize.reset();
    std::exchange(running.whenSized, {}).Keep();
}

// ---- Several, and with an icon

UIPositionAnimator* MultiUIPositionAnimator::GetPositionAnimator(int index) const {
    return index >= 0 && index < ListSize() ? positionAnimators[index].get() : nullptr;
}

void IconPositionAnimator::OnCreated() {
    uiPositionAnimator = object->GetInChildren<UIPositionAnimator>(true);
    image = object->GetInChildren<Image>(true);
}
