#include "game/slot/SpinElecSpriteAnimOnSpinBar.h"

#include "engine/device/Random.h"

UI_TEMPLATE(SpinElecSpriteAnimOnSpinBar, spinGlowSpriteAnim, spinElecRectTr)
UI_CALLS(SpinElecSpriteAnimOnSpinBar, ShowSpinElectricEffect, HideSpinElectricEffect)

void SpinElecSpriteAnimOnSpinBar::OnCreated() {
    spinGlowSpriteAnim->onFrameChanged.Add<&SpinElecSpriteAnimOnSpinBar::OnFrameChanged>(this);
}

void SpinElecSpriteAnimOnSpinBar::ShowSpinElectricEffect() {
    spinGlowSpriteAnim->object->SetActive(true);
}
void SpinElecSpriteAnimOnSpinBar::HideSpinElectricEffect() {
    spinGlowSpriteAnim->object->SetActive(false);
}

void SpinElecSpriteAnimOnSpinBar::OnFrameChanged() {
    constexpr float kWidth = 0.4f, kLastPlace = 0.6f;  // parts of the bar
    const float left = Random::Float(0, kLastPlace, Random::Look);
    const Placement& place = spinElecRectTr->GetPlacement();
    spinElecRectTr->SetAnchors({left, place.anchorMin.y}, {left + kWidth, place.anchorMax.y});
}
