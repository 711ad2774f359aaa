// Makes the words or letters of a label wave: each is moved by two looping curves, one a little after the other.
#pragma once

#include <string>

#include "engine/template/Fields.h"
#include "engine/ui/Curve.h"

class TextAnimator : public Component {
    UI_COMPONENT(TextAnimator, Component)
public:
    enum class EffectMode { WordWave, LetterWave };
    enum class EffectDirection { Left, Right };

    void SetText(const std::string& text);
    void SetTextAnimate(const std::string& text);  // and starts
    void StopAnimation() { animate = false; }      // letters stay where they are until the text changes

protected:
    void OnStart() override;
    void OnLateFrame(float seconds) override;

private:
    float CalculateOffset(size_t number, size_t count) const;

    Ref<Text> textToAnimate;
    EffectMode effectMode = EffectMode::WordWave;
    EffectDirection effectDirection = EffectDirection::Left;
    Curve yAnimationCurve, xAnimationCurve;  // over time; the last key of the first tells how long the loop takes
    float effectStrength = 50;
    bool animateOnStart = false;

    bool animate = false;
    float curveMaxTime = 0, nextAnimTime = 0;
};
