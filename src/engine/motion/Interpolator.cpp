#include "engine/motion/Interpolator.h"

float Interpolator::EasedFraction(float value, InterpolationMode mode) {
    constexpr float kPi = 3.14159265f;
    const float part = std::clamp(value, 0.f, 1.f);
    switch (mode) {
        case InterpolationMode::EaseIn:
            return std::clamp(1 - std::cos(value * kPi / 2), 0.f, 1.f);
        case InterpolationMode::EaseOut:
            return std::clamp(std::sin(value * kPi / 2), 0.f, 1.f);
        case InterpolationMode::EaseInOut:
            return std::clamp(value * value * (3 - 2 * value), 0.f, 1.f);
        case InterpolationMode::Wobble: {
            const float swing = std::sin(part * kPi * (0.2f + 2.5f * part * part * part));
            return (swing * std::pow(1 - part, 2.2f) + part) * (1 + 1.2f * (1 - part));
        }
        default:
            return part;
    }
}
