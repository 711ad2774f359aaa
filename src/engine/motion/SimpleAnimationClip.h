// A short animation of one element: where it moves, turns, grows and fades, relative to the element as laid out. Clips
// are written in templates (docs/templates.md), hold no state and are shared by all that play them.
#pragma once

#include <string>

#include "engine/ui/Curve.h"

enum class WrapMode : int32_t { Default = 0, Once = 1, Loop = 2, PingPong = 4, ClampForever = 8 };

// The time within a clip of that length after so many seconds. Default and Once go on beyond the end.
float WrapTime(WrapMode mode, double seconds, float length);

// A property over the moving part of a clip, on an axis from 0 to 1 whatever the clip's length.
template <class T>
class AnimationTrack {
public:
    virtual ~AnimationTrack() = default;
    virtual bool HasKeys() const { return !ignore; }
    virtual T Evaluate(float time, float animationLength) const = 0;

    bool ignore = false;
};

class FloatAnimationTrack final : public AnimationTrack<float> {
public:
    bool HasKeys() const override { return !ignore && !animationCurve.keys.empty(); }
    float Evaluate(float time, float length) const override { return animationCurve.At(time / length); }

    Curve animationCurve;
};

class Vector2AnimationTrack final : public AnimationTrack<Vec2> {
public:
    bool HasKeys() const override;
    Vec2 Evaluate(float time, float animationLength) const override;

    Curve xCurve, yCurve;
    bool lockAxes = false;  // xCurve stands for both
};

struct SimpleAnimationClip {
    std::string name;
    WrapMode wrapMode = WrapMode::Default;
    float length = 1;  // seconds, with the still periods
    float holdAtStartTime = 0, holdAtEndTime = 0;
    Vector2AnimationTrack positionTrack, scaleTrack;
    FloatAnimationTrack rotationTrack, opacityTrack;  // degrees; 0 to 1

    float AnimationLength() const;  // of the moving part
    float GetAnimationTimePoint(float totalTime) const;
    Vec2 GetPosition(float time) const { return At(positionTrack, time); }
    float GetRotation(float time) const { return At(rotationTrack, time); }
    Vec2 GetScale(float time) const { return At(scaleTrack, time); }
    float GetOpacity(float time) const { return At(opacityTrack, time); }

private:
    template <class T>
    T At(const AnimationTrack<T>& track, float time) const {
        return track.Evaluate(GetAnimationTimePoint(time), AnimationLength());
    }
};
