// A bar that eases towards its value instead of jumping.
#pragma once

#include "engine/motion/SmoothedValues.h"
#include "engine/ui/Slider.h"

class SmoothedSlider : public Slider {
    UI_COMPONENT(SmoothedSlider, Slider)
public:
    float Value() const override { return smoothedSliderValue.rawValue; }  // where it goes
    float SmoothedValue() const { return smoothedSliderValue.smoothedValue; }
    void Set(float input, bool sendCallback) override;
    void SetWithoutSmoothing(float input, bool sendCallback = false);

protected:
    void OnCreated() override;
    void OnFrame(float seconds) override;

private:
    SmoothedFloat smoothedSliderValue{0.1f};
};
