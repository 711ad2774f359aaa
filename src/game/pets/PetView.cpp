#include "game/pets/PetView.h"

#include "engine/motion/Character.h"
#include "engine/ui/Button.h"
#include "engine/ui/Widgets.h"

UI_TEMPLATE(PetView, petAnimator, viewTransform, visibilityCanvasGroup)
UI_TEMPLATE(QuestPetView, flyAnimName, outOfManaAnimName, snore, profileButton)

void PetView::Show() {
    visibilityCanvasGroup->alpha = 1;
}
void PetView::Hide() {
    visibilityCanvasGroup->alpha = 0;
}

void PetView::SetSize(Vec2 size) {
    const Vec2 place = object->WorldPosition();
    object->SetAnchors({0.5f, 0.5f}, {0.5f, 0.5f});
    object->SetSize(size);
    object->SetWorldPosition(place);
}
void PetView::SetDirection(bool faceLeft) {
    const Vec2 scale = viewTransform->GetPlacement().scale;
    viewTransform->SetScale({faceLeft ? -std::abs(scale.x) : std::abs(scale.x), scale.y});
}
bool PetView::IsFacingLeft() const {
    return viewTransform->GetPlacement().scale.x < 0;
}
void PetView::AnimateIdle() {
    petAnimator->SetAnimation("Idle", true);
}

Vec2 PetView::GetEntryPositionOppositeRect(Rect target) const {
    const float height = target.Center().y / object->Root().WorldRect().Size().y;
    return GetEntryPositionOppositeRect(target, height, height);
}
Vec2 PetView::GetEntryPositionOppositeRect(Rect target, float screenPositionTop, float screenPositionBottom) const {
    constexpr float kTop = 0.6f;
    const Vec2 screen = object->Root().WorldRect().Size(), center = target.Center();
    const float halfWidth = object->WorldRect().Size().x / 2;
    return {center.x < screen.x / 2 ? screen.x + halfWidth : -halfWidth,
            (center.y < screen.y * kTop ? screenPositionTop : screenPositionBottom) * screen.y};
}

void QuestPetView::SetVisibility(bool visible) {
    visible ? Show() : Hide();
    profileButton->object->SetActive(visible);
}
void QuestPetView::SetOutOfMana(bool outOfMana) {
    petAnimator->SetAnimation(outOfMana ? outOfManaAnimName : flyAnimName, true);
    snore->SetActive(outOfMana);
}
