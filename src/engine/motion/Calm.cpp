#include "engine/motion/Calm.h"

#include <algorithm>
#include <utility>

namespace {
constexpr double kUntouched = 8, kSlowingDown = 2, kForgotten = 180;  // seconds
double quiet = 0;
bool isTouched = false;
}  // namespace

float Calm::Pace() {
    return static_cast<float>(std::clamp(1 - (quiet - kUntouched) / kSlowingDown, 0.0, 1.0));
}
bool Calm::IsForgotten() {
    return quiet > kForgotten;
}
void Calm::Disturb() {
    quiet = 0;
}
void Calm::Touch() {
    Disturb();
    isTouched = true;
}
bool Calm::TakeTouch() {
    return std::exchange(isTouched, false);
}
void Calm::Advance(double seconds) {
    quiet += seconds;
}
