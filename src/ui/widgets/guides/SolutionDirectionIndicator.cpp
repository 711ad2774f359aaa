#include "ui/widgets/guides/SolutionDirectionIndicator.h"

#include <cmath>

#include "engine/motion/Calm.h"
#include "engine/motion/Interpolator.h"

UI_TEMPLATE(SolutionDirectionIndicator, image, moveTime, timeBetweenMoves)

void SolutionDirectionIndicator::Animate(Vec2 startWorldPosition, Vec2 endWorldPosition) {
    start = startWorldPosition, end = endWorldPosition;
    time = 0;
    isMoving = true;
    OnFrame(0);
}
void SolutionDirectionIndicator::Follow(Vec2 startWorldPosition, Vec2 endWorldPosition) {
    if (!isMoving) return Animate(startWorldPosition, endWorldPosition);
    start = startWorldPosition, end = endWorldPosition;
}
void SolutionDirectionIndicator::Hide() {
    isMoving = false;
    image->SetActive(false);
}

void SolutionDirectionIndicator::OnFrame(float seconds) {
    if (!isMoving || Calm::IsForgotten()) return;
    time = std::fmod(time + seconds, moveTime + timeBetweenMoves);
    image->SetActive(time <= moveTime);
    const float part = Interpolator::EasedFraction(std::min(time / moveTime, 1.0f), InterpolationMode::EaseOut);
    image->SetWorldPosition(start + (end - start) * part);
}
