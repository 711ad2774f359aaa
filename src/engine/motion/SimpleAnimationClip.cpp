#include "engine/motion/SimpleAnimationClip.h"

float WrapTime(WrapMode mode, double seconds, float length) {
    const bool repeats = mode == WrapMode::Loop || mode == WrapMode::PingPong;
    if (length <= 0) return repeats ? 0 : static_cast<float>(seconds);
    if (!repeats) {
        const auto time = static_cast<float>(seconds);
        return mode == WrapMode::ClampForever ? std::min(time, length) : time;
    }
    const double round = mode == WrapMode::Loop ? length : 2.0 * length;
    const auto time = static_cast<float>(seconds - std::floor(seconds / round) * round);
    return time > length ? 2 * length - time : time;
}

bool Vector2AnimationTrack::HasKeys() const {
    return !ignore && (!xCurve.keys.empty() || (!lockAxes && !yCurve.keys.empty()));
}

Vec2 Vector2AnimationTrack::Evaluate(float time, float animationLength) const {
    const float part = time / animationLength, x = xCurve.At(part);
    return {x, lockAxes ? x : yCurve.At(part)};
}

float SimpleAnimationClip::AnimationLength() const {
    return std::max(length - (holdAtStartTime + holdAtEndTime), 0.001f);
}

float SimpleAnimationClip::GetAnimationTimePoint(float totalTime) const {
    const float begin = holdAtStartTime, end = length - holdAtEndTime;
    const float part = end == begin ? 0 : std::clamp((totalTime - begin) / (end - begin), 0.f, 1.f);
    return part * AnimationLength();
}
