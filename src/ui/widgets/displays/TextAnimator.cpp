#include "ui/widgets/displays/TextAnimator.h"

#include "engine/template/Values.h"
#include "engine/ui/Widgets.h"

template <>
inline constexpr const char* kWantsOf<TextAnimator::EffectMode> = "WordWave or LetterWave";
template <>
inline constexpr const char* kWantsOf<TextAnimator::EffectDirection> = "Left or Right";
static bool ParseValue(TextAnimator::EffectMode& value, std::string_view text) {
    return ParseWord(value, text, {"WordWave", "LetterWave"});
}
static bool ParseValue(TextAnimator::EffectDirection& value, std::string_view text) {
    return ParseWord(value, text, {"Left", "Right"});
}

UI_TEMPLATE(TextAnimator, textToAnimate, effectMode, effectDirection, yAnimationCurve, xAnimationCurve, effectStrength,
            animateOnStart)

void TextAnimator::SetText(const std::string& text) {
    textToAnimate->SetText(text);
}
void TextAnimator::SetTextAnimate(const std::string& text) {
    SetText(text);
    animate = true;
}

void TextAnimator::OnStart() {
    if (yAnimationCurve.keys.empty()) return;
    curveMaxTime = nextAnimTime = yAnimationCurve.Length();
    animate = animate || animateOnStart;
}

void TextAnimator::OnLateFrame(float seconds) {
    if (!animate || !textToAnimate || !textToAnimate->IsActiveAndEnabled()) return;
    nextAnimTime += seconds;
    if (nextAnimTime >= curveMaxTime) nextAnimTime = 0;

    TextLayout& layout = textToAnimate->FreshLayout();
    const auto move = [&](size_t first, size_t end, float phase) {
        const Vec2 away = Vec2{xAnimationCurve.At(phase), yAnimationCurve.At(phase)} * effectStrength;
        for (size_t i = first; i < end; ++i) layout.items[i].origin = layout.items[i].origin + away;
    };
    if (effectMode == EffectMode::WordWave) {
        const auto words = layout.Words();
        for (size_t i = 0; i < words.size(); ++i) {
            move(words[i].first, words[i].second, CalculateOffset(i, words.size()));
        }
    } else {
        for (size_t i = 0; i < layout.items.size(); ++i) move(i, i + 1, CalculateOffset(i, layout.items.size()));
    }
}

float TextAnimator::CalculateOffset(size_t number, size_t count) const {
    const size_t place = effectDirection == EffectDirection::Left ? number : count - number;
    const float phase = static_cast<float>(place) / static_cast<float>(count + 1) + nextAnimTime;
    return phase > curveMaxTime ? phase - curveMaxTime : phase;
}
