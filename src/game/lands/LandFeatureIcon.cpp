#include "game/lands/LandFeatureIcon.h"

#include "app/AudioService.h"
#include "engine/motion/SpriteAnimation.h"
#include "engine/ui/Animator.h"
#include "engine/ui/Button.h"
#include "game/lands/LandLook.h"

UI_TEMPLATE(LandFeatureIcon, image, animator, m_Button, chosenAudioClip, targetIconToResize, uiSpriteAnimation)
UI_TRIGGERS(LandFeatureIcon, animator, {"Appear", {}}, {"Hide", {}})

void LandFeatureIcon::OnEnabled() {
    clicked = false;
    SetInteraction(true);
}

void LandFeatureIcon::SetInteraction(bool on) {
    m_Button->SetInteractable(on);
    image->catchesTouches = on;
}
void LandFeatureIcon::DisableInteraction() {
    SetInteraction(false);
}
void LandFeatureIcon::EnableInteraction() {
    if (!clicked) SetInteraction(true);
}

void LandFeatureIcon::SetListener(Action action) {
    m_Button->SetInteractable(true);
    animator->SetTrigger("Appear");
    m_Button->SetAction({this, [this, action = std::move(action)] {
                             if (clicked) return;
                             OnClicked();
                             action();
                         }});
}
void LandFeatureIcon::Choose() {
    if (m_Button->IsInteractable()) m_Button->onClick();
}
void LandFeatureIcon::AddListener(Action action) {
    m_Button->onClick.Add(std::move(action));
}
void LandFeatureIcon::RemoveListener(const Action& action) {
    m_Button->onClick.Remove(action);
}

void LandFeatureIcon::OnClicked() {
    clicked = true;
    AudioService::Instance().PlaySoundEffect(chosenAudioClip);
}

void LandFeatureIcon::Hide() {
    DisableInteraction();
    animator->ResetTrigger("Appear");
    animator->SetTrigger("Hide");
}

void LandFeatureIcon::SetSizeAndPosition(Vec2 iconSize, float sizeMultiplier, Vec2 land, Vec2 place) {
    const Vec2 size = iconSize * sizeMultiplier;
    LandFeatureViewSizer::SetSize(*object, AnchorPoint::Center, land, place, {std::floor(size.x), std::floor(size.y)});
}
void LandFeatureIcon::ResizeTargetIconWithAnchorPoints(Vec2 anchorMin, Vec2 anchorMax) {
    if (Object* target = targetIconToResize.get()) target->SetAnchors(anchorMin, anchorMax);
}
void LandFeatureIcon::PlaySpriteAnimation(int clipIndex) {
    if (SpriteAnimation* pictures = uiSpriteAnimation.get()) pictures->Play(clipIndex);
}
