#include "game/board/view/MergeSuggestionAnimator.h"

#include <cmath>

#include "engine/scene/Object.h"

UI_TEMPLATE(MergeSuggestionAnimator, normalToSuggestedPositionCurve, scaleCurve, directionFactor, animatedScale,
            duration)

void MergeSuggestionAnimator::Play(Vec2 worldDirection, Action onComplete) {
    Stop();
    const float length = std::hypot(worldDirection.x, worldDirection.y);
    lean = length > 0 ? worldDirection * (directionFactor / length) : Vec2{};
    time = 0;
    animating = true;
    whenComplete = std::move(onComplete);
}

void MergeSuggestionAnimator::Stop() {
    if (!std::exchange(animating, false)) return;
    whenComplete = {};
    object->pose.move = {};
    object->pose.scale = 1;
}

void MergeSuggestionAnimator::OnAnimate(float seconds) {
    if (!animating) return;
    time = std::min(time + seconds / duration, 1.0f);
    object->pose.move = lean * std::clamp(normalToSuggestedPositionCurve.At(time), 0.0f, 1.0f);
    object->pose.scale = 1 + (animatedScale - 1) * std::clamp(scaleCurve.At(time), 0.0f, 1.0f);
    if (time < 1) return;
    const Action complete = std::exchange(whenComplete, {});
    Stop();
    complete();
}
