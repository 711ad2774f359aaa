#include "engine/motion/SimpleAnimationClip.h"

float WrapTime(WrapMode mode, float seconds, float length) {
    if (length <= 0) return mode == WrapMode::Loop || mode == WrapMode::PingPong ? 0 : seconds;
    switch (mode) {
        case WrapMode::Loop:
            return seconds - std::floor(seconds / length) * length;
        case WrapMode::PingPong: {
            const float round = seconds - std::floor(seconds / (2 * length)) * 2 * length;
            return round > length ? 2 * length - round : round;
        }
        case WrapMode::ClampForever:
            return std::min(seconds, length);
        default:
            return seconds;
    }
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
