#include "ui/widgets/displays/SmoothedSlider.h"

#include "engine/template/Fields.h"

UI_TEMPLATE(SmoothedSlider)

void SmoothedSlider::OnCreated() {
    Slider::OnCreated();
    smoothedSliderValue.UpdateWithoutSmoothing(Slider::Value());
}

void SmoothedSlider::Set(float input, bool sendCallback) {
    smoothedSliderValue.UpdateValue(std::clamp(input, MinValue(), std::max(MinValue(), MaxValue())));
    Slider::Set(smoothedSliderValue.smoothedValue, sendCallback);
}
void SmoothedSlider::SetWithoutSmoothing(float input, bool sendCallback) {
    smoothedSliderValue.UpdateWithoutSmoothing(std::clamp(input, MinValue(), std::max(MinValue(), MaxValue())));
    Slider::Set(input, sendCallback);
}

void SmoothedSlider::OnFrame(float) {
    if (!smoothedSliderValue.SmoothingInProgress()) return;
    smoothedSliderValue.UpdateSmoothing();
    Slider::Set(smoothedSliderValue.smoothedValue, true);
}
