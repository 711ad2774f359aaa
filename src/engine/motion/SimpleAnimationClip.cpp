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

float SimpleAnimationClip::PartAt(float time) const {
    const float begin = holdAtStartTime, end = length - holdAtEndTime;
    return end == begin ? 0 : std::clamp((time - begin) / (end - begin), 0.f, 1.f);
}
