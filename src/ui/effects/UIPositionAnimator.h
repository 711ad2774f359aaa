// Flies its element to a point or onto another element: rewards to their counters, crates to the board, icons into
// menus. A template draws the way with curves over the flight from 0 to 1; the part `flight` of the theme has a good
// one:
//
//     coin: flight sprite=coin 90x90
//
//     coin->AnimateBetweenTransforms(*chest, *counter, Action::To<&Page::OnCoinArrived>(this));
//     coin->AnimatePosition(counter->WorldRect().Center(), 0.6f);
//
// The callback comes a frame after the element was shown at its goal. Points are world units, unless they are local.
// Flights that overlap are all shown and all call back, so Stop comes before a new one. An element that is switched off
// on its way is at its goal when it comes back, and calls back before the next frame.
#pragma once

#include "engine/core/Assured.h"
#include "engine/core/Callback.h"
#include "engine/core/Fresh.h"
#include "engine/template/Fields.h"
#include "engine/ui/Curve.h"

class UIPositionAnimator : public Component {
    UI_COMPONENT(UIPositionAnimator, Component)
public:
    void SetPosition(Vec2 position) { object->SetWorldPosition(position); }
    void SetPositionLocal(Vec2 position) { object->SetPosition(position); }  // from its anchors
    void MatchSize(const Object& target);

    void AnimatePosition(Vec2 endPosition, float duration, Action whenComplete = {}, bool localPosition = false);
    void AnimatePosition(Vec2 endPosition, Action whenComplete = {}, bool localPosition = false) {
        AnimatePosition(endPosition, defaultMoveTime, std::move(whenComplete), localPosition);
    }
    void AnimateBetweenTransforms(Object& start, Object& end, Action whenComplete = {});  // also while those two move
    void AnimateSize(const Object& target, float duration, Action whenComplete = {});
    void AnimateSizeAndPosition(const Object& target, float duration, Action whenComplete = {});
    void Stop(bool triggerCallbacks);  // it stays where it is; the callback of AnimateSize never comes

    bool IsAnimating() const { return running.moving; }

    float defaultMoveTime = 1;  // seconds
    float holdAtStartTime = 0;  // part of the duration in which nothing moves yet
    Curve xAnimationCurve{{{0, 0}, {1, 1}}}, yAnimationCurve{{{0, 0}, {1, 1}}};
    Curve scaleAnimationCurve{{{0, 1}, {1, 1}}};  // "none": the scale is left alone
    Curve xAdditionalMotion, yAdditionalMotion;   // canvas units on top of the way, as the next one:
    Curve lateralMotionCurve;                     // to the right of the way
    bool lateralRelativeToDistance = false;       // then that is in lengths of the way, times:
    float lateralMotionDistanceScale = 1;

protected:
    void OnDisabled() override;

private:
    struct Flight {
        Vec2 start, end;
        Ref<Object> startObject, endObject;  // followed as long as they are shown
        float duration = 0;
        bool local = false;
        Promise whenComplete;
        Vec2 way = {};
        unsigned number = 0;
    };

    void Begin(Flight flight);
    Routine Fly(Flight flight);
    void Show(const Flight& flight, float part);
    Routine Resize(Vec2 startSize, float duration);
    void ArriveAtOnce();

    struct Running {
        RoutineHandle movement, sizing;
        Flight flight;  // the newest
        unsigned number = 0;
        bool moving = false;
        std::optional<Vec2> endSize;
        Promise whenSized;
    };
    Fresh<Running> running;
};

// Several of them, which a screen addresses by number.
class MultiUIPositionAnimator final : public Component {
    UI_COMPONENT(MultiUIPositionAnimator, Component)
public:
    int ListSize() const { return static_cast<int>(positionAnimators.size()); }
    UIPositionAnimator* GetPositionAnimator(int index) const;  // null beyond the ends

private:
    std::vector<Ref<UIPositionAnimator>> positionAnimators;
};

// One of them with the icon that it moves, and that the screen fills before the flight.
class IconPositionAnimator final : public Component {
    UI_COMPONENT(IconPositionAnimator, Component)
public:
    Ref<UIPositionAnimator> uiPositionAnimator;
    Ref<Image> image;

protected:
    void OnCreated() override;  // finds both on its own element or below
};
