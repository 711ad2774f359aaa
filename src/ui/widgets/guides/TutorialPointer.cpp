#include "ui/widgets/guides/TutorialPointer.h"

#include "engine/motion/SimpleAnimation.h"

UI_TEMPLATE(TutorialPointer, pointerObject, pointerImageTransform, appearAnimation, appearAnimationName,
            disappearAnimationName, flipX, flipXIfNearEdge, rotateYIfNearEdge, screenEdgeLimit)
UI_TEMPLATE(PassiveGuidePointer, pointer, secondsBeforeAppearing, m_TimerActive)

void TutorialPointer::OnCreated() {
    pointerImageTransform->SetActive(false);
}

void TutorialPointer::ShowPointer(Object& target) {
    if (run.visible) return;
    run.visible = true;
    run.appearing = StartLastingRoutine(Appear(&target));
}

Routine TutorialPointer::Appear(Ref<Object> target) {
    co_await NextFrame{};
    if (!target) co_return HidePointer();
    UpdatePointerPosition(*target);
    SimpleAnimation* animation = appearAnimation.get();
    if (animation && !appearAnimationName.empty()) animation->Play(appearAnimationName);
}

void TutorialPointer::UpdatePointerPosition(const Object& target) {
    const Vec2 center = target.WorldRect().Center();
    pointerImageTransform->SetActive(true);
    pointerObject->SetWorldPosition(center);
    Orient(center);
}

void TutorialPointer::HidePointer() {
    if (!run.visible) return;
    run.visible = false;
    run.appearing.Stop();
    SimpleAnimation* animation = appearAnimation.get();
    if (animation && !disappearAnimationName.empty() && pointerImageTransform->IsActive()) {
        animation->Play(disappearAnimationName);
    } else {
        pointerImageTransform->SetActive(false);
    }
}

// The hand comes from the lower right; where the screen ends it comes from another side.
void TutorialPointer::Orient(Vec2 target) {
    const Object& root = object->Root();
    const float scale = std::max(0.001f, root.ToWorld().ScaleFactor()), limit = static_cast<float>(screenEdgeLimit);
    const Vec2 place = target / scale, size = pointerImageTransform->Size();
    const bool liesDown = rotateYIfNearEdge && place.y - size.y / 2 <= limit;
    const float reach = liesDown ? size.y : size.x / 2;
    const bool nearSide = flipXIfNearEdge && place.x + reach >= root.Size().x - limit;
    const Vec2 now = pointerObject->GetPlacement().scale;
    pointerObject->SetScale({std::abs(now.x) * (flipX != nearSide ? -1.f : 1.f), now.y});
    pointerObject->SetRotation(!liesDown ? 0.f : nearSide ? -90.f : 90.f);
}

// ---- After idle seconds

void PassiveGuidePointer::OnFrame(float seconds) {
    pointerTimer = m_TimerActive ? pointerTimer + seconds : 0;
    if (pointerTimer >= secondsBeforeAppearing) {
        if (targetTransform) pointer->ShowPointer(*targetTransform);
        RefreshPointer();  // its target moves with a list, or is another one
    } else if (pointer->IsPointerVisible()) {
        HidePointer();
    }
}

void PassiveGuidePointer::SetTimerActive(bool active) {
    m_TimerActive = active;
    if (!active) HidePointer();
}
void PassiveGuidePointer::HidePointer() {
    pointer->HidePointer();
    pointerTimer = 0;
}
void PassiveGuidePointer::RefreshPointer() {
    if (pointer->IsPointerVisible() && targetTransform) pointer->UpdatePointerPosition(*targetTransform);
}
