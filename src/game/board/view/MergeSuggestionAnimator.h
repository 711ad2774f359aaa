// How an item hints at a merge: it leans towards its twin and swells, then settles.
#pragma once

#include "engine/core/Callback.h"
#include "engine/template/Fields.h"
#include "engine/ui/Curve.h"

class MergeSuggestionAnimator final : public Component {
    UI_COMPONENT(MergeSuggestionAnimator, Component)
public:
    void Play(Vec2 worldDirection, Action onComplete);  // without a direction it only swells
    void Stop();                                        // the action does not run
    bool IsAnimating() const { return animating; }

protected:
    void OnAnimate(float seconds) override;
    void OnDisabled() override { Stop(); }

private:
    Curve normalToSuggestedPositionCurve, scaleCurve;  // over the duration, from 0 to 1
    float directionFactor = 1;                         // canvas units
    float animatedScale = 1;                           // at the top of its curve
    float duration = 1.5f;                             // seconds

    Vec2 lean;
    float time = 0;
    bool animating = false;
    Action whenComplete;
};
