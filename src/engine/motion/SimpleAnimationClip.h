// A short animation of one element: where it moves, turns, grows and fades, relative to the element as laid out. Clips
// are written in templates (docs/templates.md), hold no state and are shared by all that play them.
#pragma once

#include <string>

#include "engine/ui/Curve.h"

enum class WrapMode : int32_t { Default = 0, Once = 1, Loop = 2, PingPong = 4, ClampForever = 8 };

// The time within a clip of that length after so many seconds. Default and Once go on beyond the end.
float WrapTime(WrapMode mode, double seconds, float length);

// Properties over the moving part of a clip, on an axis from 0 to 1 whatever the clip's length.
struct FloatAnimationTrack {
    bool HasKeys() const { return !animationCurve.keys.empty(); }
    float Evaluate(float part) const { return animationCurve.At(part); }

    Curve animationCurve;
};

struct Vector2AnimationTrack {
    bool HasKeys() const { return !xCurve.keys.empty() || (!lockAxes && !yCurve.keys.empty()); }
    Vec2 Evaluate(float part) const { return {xCurve.At(part), (lockAxes ? xCurve : yCurve).At(part)}; }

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

    Vec2 GetPosition(float time) const { return positionTrack.Evaluate(PartAt(time)); }
    float GetRotation(float time) const { return rotationTrack.Evaluate(PartAt(time)); }
    Vec2 GetScale(float time) const { return scaleTrack.Evaluate(PartAt(time)); }
    float GetOpacity(float time) const { return opacityTrack.Evaluate(PartAt(time)); }

private:
    float PartAt(float time) const;  // 0 to 1 between the still periods
};
