#include "ui/widgets/displays/ImageFillSlider.h"

#include "engine/device/Time.h"
#include "engine/template/Values.h"
#include "engine/ui/Widgets.h"

UI_TEMPLATE(ImageFillSlider, fillImage, minFillValue, maxFillValue, interpolationMode, unitsPerSecond, m_MinValue,
            m_MaxValue, m_RawValue)
UI_TEMPLATE(SpriteSlider, sliderFill, fullSliderGraphics, m_MinValue, m_MaxValue, m_Value, smoothingTime)
UI_TEMPLATE(SpriteItemCounter, itemCountImage, moreText, itemSprites, m_Value)

namespace {
float PartOf(float value, float min, float max) {
    return max > min ? std::clamp((value - min) / (max - min), 0.f, 1.f) : 0;
}
}  // namespace

// ---- Filled image

void ImageFillSlider::OnCreated() {
    SetSliderValue(m_RawValue);
}
void ImageFillSlider::OnDisabled() {
    run.whenThere = {};
    SetSliderValue(m_RawValue);  // its animation has ended
}

void ImageFillSlider::SetMinValue(int minValue) {
    m_MinValue = minValue;
    SetSliderValue(m_RawValue);
}
void ImageFillSlider::SetMaxValue(int maxValue) {
    m_MaxValue = maxValue;
    SetSliderValue(m_RawValue);
}

void ImageFillSlider::SetSliderValue(int value) {
    run.whenThere.CallOff();
    run.animating.Stop();
    m_RawValue = std::max(m_MinValue, std::min(value, m_MaxValue));
    ShowValue(static_cast<float>(m_RawValue));
}

void ImageFillSlider::ShowValue(float value) {
    const float part = PartOf(value, static_cast<float>(m_MinValue), static_cast<float>(m_MaxValue));
    const bool isEnd = part <= 0 || part >= 1;
    fillImage->SetFill(isEnd ? part : minFillValue + (maxFillValue - minFillValue) * part);
}

void ImageFillSlider::Set(int newValue, FillAnimationOptions options) {
    const int before = m_RawValue;
    m_RawValue = std::max(m_MinValue, std::min(newValue, m_MaxValue));
    if (run.animating.Running()) return;
    if (IsActiveAndEnabled()) {
        run.whenThere = Promise(std::exchange(options.onAnimationComplete, {}));
        run.animating = StartRoutine(Animate(before, std::move(options)));
    } else {
        ShowValue(static_cast<float>(m_RawValue));
        options.onAnimationComplete();
    }
}

Routine ImageFillSlider::Animate(int from, FillAnimationOptions options) {
    co_await Wait{options.animationDelayTime};
    if (options.incremental) {
        for (int step = from; step < m_RawValue; ++step) {
            co_await Sweep(static_cast<float>(step), false);
            if (options.sendEvents) onValueIncreased(static_cast<float>(step), static_cast<float>(step + 1));
        }
    } else {
        co_await Sweep(static_cast<float>(from), true);
        if (options.sendEvents) onValueIncreased(static_cast<float>(from), static_cast<float>(m_RawValue));
    }
    ShowValue(static_cast<float>(m_RawValue));
    run.animating = {};  // first: the completion may set the next value
    std::exchange(run.whenThere, {}).Keep();
}

Routine ImageFillSlider::Sweep(float from, bool toGoal) {
    for (float progress = 0; progress < 1;) {
        const float to = toGoal ? static_cast<float>(m_RawValue) : from + 1;
        ShowValue(Interpolator::Interpolate(from, to, progress, interpolationMode));
        co_await NextFrame{};
        progress += std::max(0.001f, unitsPerSecond) * static_cast<float>(Time::FrameSeconds());
    }
}

// ---- Stretched picture

void SpriteSlider::OnCreated() {
    smoothedSliderValue.smoothing = smoothingTime;
    smoothedSliderValue.UpdateWithoutSmoothing(m_Value);
    Show();
}

void SpriteSlider::SetValue(float newValue, bool invokeCallbacks) {
    m_Value = std::clamp(newValue, m_MinValue, std::max(m_MinValue, m_MaxValue));
    if (invokeCallbacks) {
        smoothedSliderValue.UpdateValue(m_Value);
        onValueChanged(m_Value);
    } else {
        smoothedSliderValue.UpdateWithoutSmoothing(m_Value);
        Show();
    }
}

void SpriteSlider::OnFrame(float) {
    if (!smoothedSliderValue.SmoothingInProgress()) return;
    smoothedSliderValue.UpdateSmoothing();
    if (!smoothedSliderValue.SmoothingInProgress())
        smoothedSliderValue.UpdateWithoutSmoothing(m_Value);  // exactly full
    Show();
}

void SpriteSlider::Show() {
    const float value = smoothedSliderValue.smoothedValue;
    sliderFill->SetScale({PartOf(value, m_MinValue, m_MaxValue), sliderFill->GetPlacement().scale.y});
    for (const auto& graphic : fullSliderGraphics) {
        if (graphic) graphic.get()->SetActive(m_MaxValue <= value);
    }
}

// ---- A picture for each number

void SpriteItemCounter::OnCreated() {
    m_Value = std::clamp(m_Value, 0, MaxValue());
    Show();
}

bool SpriteItemCounter::SetValue(int newValue, bool invokeCallbacks) {
    const int more = newValue - MaxValue();
    if (moreText) moreText.get()->SetText(more > 0 ? "+" + std::to_string(more) : "");
    newValue = std::clamp(newValue, 0, MaxValue());
    if (newValue == m_Value) return false;
    const bool grows = newValue > m_Value;
    m_Value = newValue;
    Show();
    if (invokeCallbacks) (grows ? onValueIncreased : onValueDecreased)(newValue);
    return true;
}

void SpriteItemCounter::Show() {
    itemCountImage->object->SetActive(m_Value > 0);
    if (m_Value > 0) itemCountImage->SetSprite(itemSprites.all[m_Value - 1]);
}
