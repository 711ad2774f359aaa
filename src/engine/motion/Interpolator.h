// Mixes two values, by one of five fixed ways or along a curve that a template draws.
#pragma once

#include "engine/core/Geometry.h"
#include "engine/ui/Curve.h"

enum class InterpolationMode : int32_t { Linear, EaseIn, EaseOut, EaseInOut, Wobble };

namespace Interpolator {

float EasedFraction(float value, InterpolationMode mode);  // only Wobble goes beyond 0 to 1 on its way

template <class T>
T Interpolate(T start, T end, float value, InterpolationMode mode) {
    return start + (end - start) * EasedFraction(value, mode);
}
template <class T>
T Interpolate(T start, T end, float value, const Curve& curve) {
    return start + (end - start) * curve.At(value);
}
inline Vec2 Interpolate(Vec2 start, Vec2 end, float value, const Curve& xCurve, const Curve& yCurve) {
    return start + (end - start) * Vec2{xCurve.At(value), yCurve.At(value)};
}

}  // namespace Interpolator
