// A progress bar for whole numbers that counts towards each new value.
//
//     progress: SliderController                 # the theme has it as `progressBar`
//       slider: Slider
//         fillArea: image sprite=bar_fill
//       valueText: text
//
//     progress->Init(stars, starsNeeded);
//     progress->Set(stars + 3, {.onComplete = Action::To<&LevelPopup::OnCounted>(this)});
#pragma once

#include "engine/core/Callback.h"
#include "engine/core/Fresh.h"
#include "engine/motion/SmoothedValues.h"
#include "engine/template/Fields.h"

class Slider;

enum class TextWrapMode { Unclamped, Clamped, Wrapped };  // 11 of 10 is shown as 11, 10 or 1
enum class SliderWrapMode { Clamped, Wrapped };
bool ParseValue(TextWrapMode& value, std::string_view text);
bool ParseValue(SliderWrapMode& value, std::string_view text);

struct SliderAnimationOptions {
    float animationDelayTime = 0;
    Callback<float> onValueChanged = {};  // with every value on the way
    Action onComplete = {};
};

class SliderController : public Component {
    UI_COMPONENT(SliderController, Component)
public:
    using CurrencyDisplayFunction = std::function<std::string(int)>;
    Event<int, int> onValueIncreased, onValueDecreased;  // old and new

    void Init(int value, int maxValue, int minValue = 0);  // at once
    void InitEmpty() { Init(0, 1); }
    void InitFull() { Init(1, 1); }
    // While it still counts, it only gets another goal: what was to be called for the first one is called there.
    void Set(int newValue, SliderAnimationOptions options = {});
    void Add(int amountToAdd, SliderAnimationOptions options = {}) {
        Set(m_RawValue + amountToAdd, std::move(options));
    }

    int MinValue() const { return minimum; }
    int MaxValue() const { return maximum; }
    void SetMinValue(int minValue);
    void SetMaxValue(int maxValue);
    int RawValue() const { return m_RawValue; }  // where it goes
    void SetRawValue(int value);
    float DisplayedSliderValue() const;
    bool AnimationInProgress() const;

    void SetSliderValueTextVisible(bool visible);
    void DisplayTextWhenFull(std::string message);  // in place of the number
    void SetCurrencyDisplayFormat(CurrencyDisplayFunction function);
    void SetValueText() { SetValueText(m_RawValue); }
    int GetTextDisplayValue() const { return GetTextDisplayValue(m_RawValue); }
    int GetRequiredSliderValue() const { return GetRequiredSliderValue(m_RawValue); }
    virtual std::string GetFormattedValue(int valueToDisplay) const;
    virtual std::string GetFormattedMaxValue() const { return GetFormattedValue(MaxValue()); }

protected:
    void OnCreated() override;
    void OnEnabled() override;
    void OnDisabled() override;
    void OnFrame(float seconds) override;

private:
    void SetRange(int minValue, int maxValue);
    Routine Count(SliderAnimationOptions options);
    int GetTextDisplayValue(int value) const;
    int GetRequiredSliderValue(int value) const;
    void SetValueText(int value);
    void SetSliderDisplayValue(int value);
    void ShowTarget();

    Ref<Slider> slider;
    Optional<Text> valueText;
    Optional<SimpleAnimation> animator;  // plays while the value counts
    float countUpUnitsPerSecond = 150, countDownUnitsPerSecond = 150;
    bool includeMaxInValueFormat = true;
    std::string valueFormat = "{0}/{1}";
    TextWrapMode textWrapMode = TextWrapMode::Unclamped;
    SliderWrapMode sliderWrapMode = SliderWrapMode::Clamped;
    float smoothingTime = 0;
    bool m_TextVisible = true;

    CurrencyDisplayFunction currencyDisplayFunction;
    std::string completeMessage;
    bool showTextWhenFull = false;
    int minimum = 0, maximum = 1;  // of the slider, whose own numbers are less exact
    int m_RawValue = 0, previousValue = 0;
    double animationValue = 0;
    SmoothedFloat smoothing{0};
    bool isCounting = false;
};

// Keeps the start of a bar visible: a fill narrower than its round end looks torn.
class SliderFillOffsetter : public Component {
    UI_COMPONENT(SliderFillOffsetter, Component)
protected:
    void OnLateFrame(float seconds) override;

private:
    float zeroValuePx = 0;
};

// Counts a slider towards a value while its number pulses.
class SliderAnimator : public Component {
    UI_COMPONENT(SliderAnimator, Component)
public:
    void AnimateValue(float newValue, bool wrapValue = false, SliderAnimationOptions options = {});
    void AnimateValueFrom(float initialValue, float newValue, bool wrapValue = false,
                          SliderAnimationOptions options = {});
    void Add(float amountToAdd, bool wrapValue = false, SliderAnimationOptions options = {});
    float SliderValue() const;
    void SetSliderValue(float value);
    bool IsAnimating() const { return run.animating.Running(); }

    static constexpr float TextPulsesPerSecond = 12;

protected:
    void OnDisabled() override;

private:
    Routine Animate(float current, float newValue, bool wrapValue, SliderAnimationOptions options);
    float Shown(float value, bool wrapValue) const;

    Ref<Slider> slider;
    Optional<Text> valueText;
    float unitsPerSecond = 150;

    struct Running {
        RoutineHandle animating;
        std::optional<float> goal;
    };
    Fresh<Running> run;
};
