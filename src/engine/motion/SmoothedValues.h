// Values that follow a target as if on a soft spring, so that its jumps become a smooth movement:
//
//     SmoothedFloat fill{0.2f};       // takes about that many seconds
//     fill.UpdateValue(target);
//     fill.UpdateSmoothing();         // once a frame, as long as it is wanted
//     bar->SetFill(fill.smoothedValue);
#pragma once

#include "engine/core/Geometry.h"

class SmoothedFloat {
public:
    explicit SmoothedFloat(float smoothing, float rawValue = 0) : rawValue(rawValue), smoothing(smoothing) {}
    virtual ~SmoothedFloat() = default;

    virtual void UpdateWithoutSmoothing(float newValue);  // jumps there
    virtual void UpdateValue(float newValue) { rawValue = newValue; }
    virtual void UpdateSmoothing();
    bool SmoothingInProgress() const;

    float rawValue = 0;  // the target
    float velocity = 0;  // units a second
    float smoothing = 0.2f;
    float smoothedValue = 0;

protected:
    void Follow(float target);
};

class SmoothedAngle : public SmoothedFloat {  // degrees; turns the short way
public:
    using SmoothedFloat::SmoothedFloat;
    void UpdateSmoothing() override;
};

class SmoothedVector2 {
public:
    explicit SmoothedVector2(float smoothing, Vec2 rawValue = {}) : rawValue(rawValue), smoothing(smoothing) {}

    void UpdateWithoutSmoothing(Vec2 newValue);
    void UpdateValue(Vec2 newValue);  // with a step towards it
    void UpdateSmoothing();
    bool SmoothingInProgress() const;

    Vec2 rawValue, velocity;
    float smoothing = 0.2f;
    Vec2 smoothedValue;
};
using SmoothedVector3 = SmoothedVector2;  // the scene is flat
