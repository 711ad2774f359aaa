#include "game/combat/RaidPetView.h"

#include "engine/motion/Character.h"
#include "ui/effects/UIPositionAnimator.h"

UI_TEMPLATE(RaidPetView, flyAnimLength, hoverAnimLength, swoopAnimLength, peckAnimLength, prepareSwoopAnimTime,
            swipeAnimLength, digTriggerPointInPeckAnim)

void RaidPetView::RaidTarget(LandPoint target, Action onReachedTarget, Action onFoundCoins) {
    StartLastingRoutine(Raid(target, std::move(onReachedTarget), std::move(onFoundCoins)));
}

void RaidPetView::FlyTo(Vec2 place, float seconds) {
    SetDirection(place.x < object->WorldPosition().x);
    object->Get<UIPositionAnimator>()->AnimatePosition(place, seconds);
}

Routine RaidPetView::Raid(LandPoint target, Action onReachedTarget, Action onFoundCoins) {
    constexpr float kNearDepth = 80;  // of what stands in front
    const Vec2 screen = object->Root().WorldRect().Size();
    const float side = target.place.x > screen.x / 2 ? -1.f : 1.f;  // from the one with more room
    const float away = object->Size().x;
    const Vec2 above = target.place + Vec2{side * away / 2, away};
    object->SetScale(kNearDepth / target.depth);
    object->SetWorldPosition({side > 0 ? screen.x + away : -away, screen.y * 0.8f});
    Show();
    petAnimator->SetAnimation("Fly", true);
    FlyTo(above, flyAnimLength);
    co_await Wait{flyAnimLength + hoverAnimLength};
    FlyTo(target.place, swoopAnimLength);
    co_await Wait{swoopAnimLength};
    petAnimator->SetAnimation("Work", true);
    co_await Wait{peckAnimLength * digTriggerPointInPeckAnim};
    onReachedTarget();
    co_await Wait{peckAnimLength * (1 - digTriggerPointInPeckAnim) + prepareSwoopAnimTime + swipeAnimLength};
    onFoundCoins();
    petAnimator->SetAnimation("Fly", true);
    FlyTo({side > 0 ? -away : screen.x + away, screen.y}, flyAnimLength);
    co_await Wait{flyAnimLength};
    Hide();
}
