#include "engine/motion/SmoothedValues.h"

#include <limits>

#include "engine/device/Time.h"

namespace {

// One frame's step of a critically damped spring.
template <class T>
void Step(T& value, T& velocity, T target, float smoothing) {
    const float seconds = static_cast<float>(Time::FrameSeconds());
    const float omega = 2 / std::max(smoothing, 0.0001f), x = omega * seconds;
    const float kept = 1 / (1 + x + 0.48f * x * x + 0.235f * x * x * x);
    const T change = value - target, push = (velocity + change * omega) * seconds;
    velocity = (velocity - push * omega) * kept;
    value = target + (change + push) * kept;
}

bool IsNear(float a, float b) {
    const float largest = std::max(std::abs(a), std::abs(b));
    return std::abs(a - b) < std::max(1e-6f * largest, 8 * std::numeric_limits<float>::denorm_min());
}

}  // namespace

void SmoothedFloat::UpdateWithoutSmoothing(float newValue) {
    rawValue = smoothedValue = newValue;
    velocity = 0;
}
void SmoothedFloat::UpdateSmoothing() {
    Follow(rawValue);
}
void SmoothedFloat::Follow(float target) {
    const bool below = target > smoothedValue;
    Step(smoothedValue, velocity, target, smoothing);
    if (below != (smoothedValue > target)) return;
    smoothedValue = target;  // or it would swing past the target
    velocity = 0;
}
bool SmoothedFloat::SmoothingInProgress() const {
    return !IsNear(smoothedValue, rawValue);
}

void SmoothedAngle::UpdateSmoothing() {
    float turn = std::fmod(rawValue - smoothedValue, 360.f);
    if (turn < 0) turn += 360;
    Follow(smoothedValue + (turn > 180 ? turn - 360 : turn));
}

void SmoothedVector2::UpdateWithoutSmoothing(Vec2 newValue) {
    rawValue = smoothedValue = newValue;
    velocity = {};
}
void SmoothedVector2::UpdateValue(Vec2 newValue) {
    rawValue = newValue;
    UpdateSmoothing();
}
void SmoothedVector2::UpdateSmoothing() {
    const Vec2 way = rawValue - smoothedValue;
    Step(smoothedValue, velocity, rawValue, smoothing);
    const Vec2 past = smoothedValue - rawValue;
    if (way.x * past.x + way.y * past.y <= 0) return;
    smoothedValue = rawValue;
    velocity = {};
}
bool SmoothedVector2::SmoothingInProgress() const {
    return !IsNear(smoothedValue.x, rawValue.x) || !IsNear(smoothedValue.y, rawValue.y);
}
