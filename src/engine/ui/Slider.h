// A bar with a value between two ends. Slider shows it; with DragSlider the player sets it too.
//
//     volume->SetValueSilently(stored);
//     volume->onChanged.Add<&SettingsPopup::OnVolumeChanged>(this);
#pragma once

#include "engine/core/Callback.h"
#include "engine/ui/Control.h"
#include "engine/ui/Pointer.h"

class Slider : public Control {
    UI_COMPONENT(Slider, Control)
public:
    Event<float> onChanged;

    virtual float Value() const { return value; }
    virtual void Set(float newValue, bool notify);  // the nearest one that is allowed
    void SetValue(float newValue) { Set(newValue, true); }
    void SetValueSilently(float newValue) { Set(newValue, false); }
    float MinValue() const { return minValue; }
    float MaxValue() const { return maxValue; }
    void SetRange(float newMin, float newMax);  // the value stays within it
    float NormalizedValue() const;              // 0 to 1
    Object& FillArea() const { return *fillArea; }

protected:
    void OnCreated() override;
    void ShowValue();

private:
    Ref<Object> fillArea;     // as wide as the value
    Optional<Object> handle;  // stands where the fill ends
    float value = 0, minValue = 0, maxValue = 1;
    bool wholeNumbers = false;
};

class DragSlider : public Slider, public PointerHandler, public DragHandler {
    UI_COMPONENT(DragSlider, Slider)
public:
    void OnPointerClick(PointerEvent& event) override;
    void OnPotentialDrag(PointerEvent& event) override;
    void OnDragStart(PointerEvent& event) override;
    void OnDrag(PointerEvent& event) override;
    bool IsCarried() const override { return false; }

private:
    void Follow(const PointerEvent& event);
};
