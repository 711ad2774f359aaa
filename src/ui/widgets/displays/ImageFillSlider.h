// Small displays of a value without an engine slider: a filled image, a stretched one, and one picture for each number.
#pragma once

#include "engine/core/Assured.h"
#include "engine/core/Callback.h"
#include "engine/core/Fresh.h"
#include "engine/motion/Interpolator.h"
#include "engine/motion/SmoothedValues.h"
#include "engine/motion/SpriteList.h"
#include "engine/template/Fields.h"

struct FillAnimationOptions {
    bool incremental = false;  // one unit after the other; for values that grow
    float animationDelayTime = 0;
    Action onAnimationComplete = {};
    bool sendEvents = true;
};

// A ring or a glass that fills: `ImageFillSlider m_MaxValue=10` with `fillImage: image sprite=ring fillFrom=radial`.
class ImageFillSlider : public Component {
    UI_COMPONENT(ImageFillSlider, Component)
public:
    Event<float, float> onValueIncreased;  // from, to; also when it has become less

    int MinValue() const { return m_MinValue; }
    int MaxValue() const { return m_MaxValue; }
    void SetMinValue(int minValue);
    void SetMaxValue(int maxValue);
    int SliderValue() const { return m_RawValue; }  // where it goes
    void SetSliderValue(int value);                 // at once; callbacks of a movement under way never come
    // While it still moves, it only gets another goal.
    void Set(int newValue, FillAnimationOptions options = {});
    void Add(int amountToAdd, FillAnimationOptions options = {}) { Set(m_RawValue + amountToAdd, std::move(options)); }
    void ShowValue(float value);  // leaves the goal as it is

protected:
    void OnCreated() override;
    void OnDisabled() override;

private:
    Routine Animate(int from, FillAnimationOptions options);
    Routine Sweep(float from, bool toGoal);

    Ref<Image> fillImage;
    float minFillValue = 0, maxFillValue = 1;  // of the picture, between the ends
    InterpolationMode interpolationMode = InterpolationMode::Linear;
    float unitsPerSecond = 1;  // a sweep, or one step of the incremental way, takes 1 / unitsPerSecond
    int m_MinValue = 0, m_MaxValue = 1, m_RawValue = 0;

    struct Running {
        RoutineHandle animating;
        Promise whenThere;
    };
    Fresh<Running> run;
};

// Stretches a picture along its width, and lights others when it is full.
class SpriteSlider : public Component {
    UI_COMPONENT(SpriteSlider, Component)
public:
    Event<float> onValueChanged;

    float MinValue() const { return m_MinValue; }
    float MaxValue() const { return m_MaxValue; }
    void SetMinValue(float minValue) { m_MinValue = minValue; }
    void SetMaxValue(float maxValue) { m_MaxValue = maxValue; }
    float Value() const { return m_Value; }
    void SetValue(float newValue, bool invokeCallbacks = true);  // without callbacks it jumps there

protected:
    void OnCreated() override;
    void OnFrame(float seconds) override;

private:
    void Show();

    Ref<Object> sliderFill;
    std::vector<Optional<Object>> fullSliderGraphics;
    float m_MinValue = 0, m_MaxValue = 1, m_Value = 0.5f;
    float smoothingTime = 0;

    SmoothedFloat smoothedSliderValue{0};
};

// A picture for each count from 1 on; none for 0. "+2" tells how many there are beyond the last picture.
class SpriteItemCounter : public Component {
    UI_COMPONENT(SpriteItemCounter, Component)
public:
    Event<int> onValueIncreased, onValueDecreased;  // the new value

    int Value() const { return m_Value; }
    int MaxValue() const { return static_cast<int>(itemSprites.all.size()); }
    bool SetValue(int newValue, bool invokeCallbacks = true);  // false: nothing changed

protected:
    void OnCreated() override;

private:
    void Show();

    Ref<Image> itemCountImage;
    Optional<Text> moreText;
    SpriteList itemSprites;
    int m_Value = 0;
};
