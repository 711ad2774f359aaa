#include "ui/widgets/displays/SliderController.h"

#include "app/TextArgument.h"
#include "engine/core/Assured.h"
#include "engine/device/Time.h"
#include "engine/motion/SimpleAnimation.h"
#include "engine/template/Values.h"
#include "engine/ui/Slider.h"
#include "model/CurrencyHelper.h"

template <>
inline constexpr const char* kWantsOf<TextWrapMode> = "Unclamped, Clamped or Wrapped";
template <>
inline constexpr const char* kWantsOf<SliderWrapMode> = "Clamped or Wrapped";
bool ParseValue(TextWrapMode& value, std::string_view text) {
    return ParseWord(value, text, {"Unclamped", "Clamped", "Wrapped"});
}
bool ParseValue(SliderWrapMode& value, std::string_view text) {
    return ParseWord(value, text, {"Clamped", "Wrapped"});
}

UI_TEMPLATE(SliderController, slider, valueText, animator, countUpUnitsPerSecond, countDownUnitsPerSecond,
            includeMaxInValueFormat, valueFormat, textWrapMode, sliderWrapMode, smoothingTime, m_TextVisible)
UI_TEMPLATE(SliderFillOffsetter, zeroValuePx)
UI_TEMPLATE(SliderAnimator, slider, valueText, unitsPerSecond)

namespace {

// A bar that fills several times: 0, 1 ... 10, 1, 2 ...
int Wrap(int value, int max) {
    const int rest = max == 0 ? value : max == -1 ? 0 : value % max;
    return rest != 0 ? rest : value < 1 ? 0 : max;
}

float FrameSeconds() {
    return static_cast<float>(Time::FrameSeconds());
}

}  // namespace

void SliderController::OnCreated() {
    smoothing.smoothing = smoothingTime;
    minimum = static_cast<int>(slider->MinValue());
    maximum = static_cast<int>(slider->MaxValue());
    if (Text* label = valueText.get()) label->object->SetActive(false);  // until Init
    slider->SetValue(0);
}
void SliderController::OnDisabled() {
    isCounting = false;  // its routine has ended, and who waits for the end hears of it
}
void SliderController::OnEnabled() {
    ShowTarget();
    if (SimpleAnimation* pulse = animator.get()) pulse->Stop();
}

void SliderController::Init(int value, int maxValue, int minValue) {
    SetRange(minValue, maxValue);
    SetRawValue(value);
    previousValue = value;
    SetSliderValueTextVisible(m_TextVisible);
    ShowTarget();
}

void SliderController::ShowTarget() {
    smoothing.UpdateWithoutSmoothing(static_cast<float>(GetRequiredSliderValue()));
    slider->SetValue(smoothing.smoothedValue);
    SetValueText();
}

// ---- Range and target

void SliderController::SetRange(int minValue, int maxValue) {
    minimum = minValue;
    maximum = maxValue;
    slider->SetRange(static_cast<float>(minValue), static_cast<float>(maxValue));
}
void SliderController::SetMinValue(int minValue) {
    SetRange(minValue, maximum);
    SetRawValue(m_RawValue);
}
void SliderController::SetMaxValue(int maxValue) {
    SetRange(minimum, maxValue);
    SetRawValue(m_RawValue);
}
void SliderController::SetRawValue(int value) {
    m_RawValue = std::max(value, MinValue());
    if (textWrapMode == TextWrapMode::Clamped) m_RawValue = std::max(MinValue(), std::min(m_RawValue, MaxValue()));
}

float SliderController::DisplayedSliderValue() const {
    return slider->Value();
}
bool SliderController::AnimationInProgress() const {
    return isCounting || smoothing.SmoothingInProgress();
}

// ---- Number

void SliderController::SetSliderValueTextVisible(bool visible) {
    m_TextVisible = visible;
    if (Text* label = valueText.get()) label->object->SetActive(visible);
}
void SliderController::DisplayTextWhenFull(std::string message) {
    completeMessage = std::move(message);
    showTextWhenFull = !completeMessage.empty();
    SetValueText();
}
void SliderController::SetCurrencyDisplayFormat(CurrencyDisplayFunction function) {
    currencyDisplayFunction = std::move(function);
}

std::string SliderController::GetFormattedValue(int value) const {
    return currencyDisplayFunction ? currencyDisplayFunction(value)
                                   : CurrencyHelper::FormatCurrencyAmountLongForm(value);
}

int SliderController::GetTextDisplayValue(int value) const {
    if (textWrapMode == TextWrapMode::Wrapped) return Wrap(value, MaxValue());
    value = std::max(value, MinValue());
    return textWrapMode == TextWrapMode::Clamped ? std::min(value, MaxValue()) : value;
}

void SliderController::SetValueText(int value) {
    Text* label = valueText.get();
    if (!label) return;
    const bool isClamped = textWrapMode == TextWrapMode::Clamped && sliderWrapMode == SliderWrapMode::Clamped;
    if (showTextWhenFull && isClamped && value >= MaxValue()) {
        label->SetText(completeMessage);
        return;
    }
    const std::string number = GetFormattedValue(GetTextDisplayValue(value));
    label->SetText(includeMaxInValueFormat ? FormatText(valueFormat, {number, GetFormattedMaxValue()}) : number);
}

// ---- Bar

int SliderController::GetRequiredSliderValue(int value) const {
    if (sliderWrapMode == SliderWrapMode::Wrapped) return Wrap(value, MaxValue());
    return std::max(MinValue(), std::min(value, MaxValue()));
}

void SliderController::SetSliderDisplayValue(int value) {
    const float wanted = static_cast<float>(GetRequiredSliderValue(value)), shown = std::trunc(slider->Value());
    if (wanted == shown || (wanted > shown) == (m_RawValue >= previousValue)) {
        smoothing.UpdateValue(wanted);
    } else {
        smoothing.UpdateWithoutSmoothing(wanted);  // it begins anew: never slide back
    }
    smoothing.UpdateSmoothing();
    slider->SetValue(smoothing.smoothedValue);
}

void SliderController::OnFrame(float) {
    if (isCounting || !smoothing.SmoothingInProgress()) return;
    smoothing.UpdateSmoothing();
    slider->SetValue(smoothing.smoothedValue);
}

// ---- Counting

void SliderController::Set(int newValue, SliderAnimationOptions options) {
    const int oldValue = m_RawValue;
    if (newValue > oldValue) onValueIncreased(oldValue, newValue);
    if (newValue < oldValue) onValueDecreased(oldValue, newValue);
    previousValue = oldValue;
    SetRawValue(newValue);
    if (isCounting) return;
    animationValue = previousValue;
    if (IsActiveAndEnabled()) {
        isCounting = true;
        options.onComplete = Assured(std::move(options.onComplete));
        StartRoutine(Count(std::move(options)));
    } else {
        ShowTarget();
        options.onComplete();
    }
}

Routine SliderController::Count(SliderAnimationOptions options) {
    co_await Wait{options.animationDelayTime};
    if (SimpleAnimation* pulse = animator.get()) pulse->Play();
    int goal = m_RawValue;
    double direction = goal >= animationValue ? 1 : -1;
    while ((goal - animationValue) * direction > 0) {
        const double step = (direction > 0 ? countUpUnitsPerSecond : countDownUnitsPerSecond) * FrameSeconds();
        animationValue += direction * std::min(step, std::abs(goal - animationValue));
        options.onValueChanged(static_cast<float>(animationValue));
        const int shown = static_cast<int>(std::lround(animationValue));
        SetSliderDisplayValue(shown);
        SetValueText(shown);
        co_await NextFrame{};
        if (goal == m_RawValue) continue;
        goal = m_RawValue;
        direction = goal >= animationValue ? 1 : -1;
    }
    SetSliderDisplayValue(goal);
    SetValueText();
    if (SimpleAnimation* pulse = animator.get()) pulse->Stop();
    previousValue = goal;
    isCounting = false;  // first: the completion may set the next value
    options.onComplete();
}

// ---- Start of the bar

void SliderFillOffsetter::OnLateFrame(float) {
    const auto* slider = object->Get<Slider>();
    const float width = slider && zeroValuePx > 0 ? slider->FillArea().Parent()->Size().x : 0;
    if (width <= 0) return;
    Object& fill = slider->FillArea();
    const float zero = zeroValuePx / width;
    const Placement& place = fill.GetPlacement();
    fill.SetAnchors(place.anchorMin, {zero + (1 - zero) * slider->NormalizedValue(), place.anchorMax.y});
    fill.SetActive(slider->Value() > 0);
}

// ---- With a pulsing number

float SliderAnimator::SliderValue() const {
    return slider->Value();
}
void SliderAnimator::SetSliderValue(float value) {
    slider->SetValue(value);
}
void SliderAnimator::AnimateValue(float newValue, bool wrapValue, SliderAnimationOptions options) {
    AnimateValueFrom(SliderValue(), newValue, wrapValue, std::move(options));
}
void SliderAnimator::Add(float amountToAdd, bool wrapValue, SliderAnimationOptions options) {
    AnimateValue(SliderValue() + amountToAdd, wrapValue, std::move(options));
}
void SliderAnimator::AnimateValueFrom(float initialValue, float newValue, bool wrapValue,
                                      SliderAnimationOptions options) {
    run.animating.Stop();
    run.goal = Shown(std::max(newValue, slider->MinValue()), wrapValue);
    options.onComplete = Assured(std::move(options.onComplete));
    if (!AcceptsRoutines()) return OnDisabled();
    run.animating = StartRoutine(Animate(initialValue, newValue, wrapValue, std::move(options)));
}

float SliderAnimator::Shown(float value, bool wrapValue) const {
    return wrapValue ? static_cast<float>(Wrap(static_cast<int>(value), static_cast<int>(slider->MaxValue()))) : value;
}

Routine SliderAnimator::Animate(float current, float newValue, bool wrapValue, SliderAnimationOptions options) {
    newValue = std::max(newValue, slider->MinValue());
    co_await Wait{options.animationDelayTime};
    const float direction = newValue >= current ? 1.f : -1.f;
    const float speed = std::max(unitsPerSecond, std::abs(newValue - current) / 2);  // two seconds at most
    for (float pulse = 0; (newValue - current) * direction > 0;) {
        current += std::min(speed * FrameSeconds(), std::abs(newValue - current)) * direction;
        options.onValueChanged(current);
        slider->SetValue(Shown(current, wrapValue));
        pulse += FrameSeconds() * TextPulsesPerSecond;
        const float swing = 1 - std::abs(std::fmod(pulse, 2.f) - 1);
        if (Text* label = valueText.get()) label->object->SetScale(1.1f + 0.4f * std::sin(swing));
        co_await NextFrame{};
    }
    if (Text* label = valueText.get()) label->object->SetScale(1);
    run.goal.reset();
    options.onComplete();
}

void SliderAnimator::OnDisabled() {
    if (run.goal) slider->SetValue(*std::exchange(run.goal, std::nullopt));
    if (Text* label = valueText.get()) label->object->SetScale(1);
}
