#include "game/pets/FightPetViews.h"

#include "engine/motion/Character.h"
#include "engine/motion/Particles.h"
#include "engine/motion/SimpleAnimation.h"
#include "ui/effects/UIPositionAnimator.h"

UI_TEMPLATE(AttackPetView, weightTransform, weightMoves, successfulAttackParticles, attackDefendedParticles,
            timeToReachTarget, weightDropAnimLength, timeToReachTargetShielded)
UI_TEMPLATE(BlockAttackPetView, missileConsumedParticles, petConsumedParticles, projectileHitAnimTime, exitAnimTime)

namespace {
constexpr float kNearDepth = 80;  // of what stands in front
constexpr float kAwaySeconds = 0.8f;

void Fly(Object& pet, Vec2 place, float seconds) {
    pet.Get<UIPositionAnimator>()->AnimatePosition(place, seconds);
}
void PlayAt(Particles& effect, Vec2 place) {
    effect.object->SetWorldPosition(place);
    effect.Restart();
}
}  // namespace

// ---- It attacks

void AttackPetView::EnterTowards(Vec2 place, float scale) {
    object->SetScale(scale);
    object->SetWorldPosition(GetEntryPositionOppositeRect({place, place}));
    SetDirection(place.x < object->WorldPosition().x);
    weightTransform->SetActive(false);
    petAnimator->SetAnimation("Fly", true);
    Show();
}

Routine AttackPetView::AttackTarget(LandPoint target) {
    constexpr float kDropHeight = 260;
    const float scale = kNearDepth / target.depth;
    const float flight = timeToReachTarget - weightDropAnimLength;
    EnterTowards(target.place, scale);
    Fly(*object, target.place + Vec2{0, kDropHeight * scale}, flight);
    co_await Wait{flight};
    petAnimator->SetAnimation("Happy", true);
    weightTransform->SetActive(true);
    weightMoves->Play("Fall");
    co_await Wait{weightDropAnimLength};
    weightTransform->SetActive(false);
    for (const auto& effect : successfulAttackParticles) PlayAt(*effect, target.place);
    StartLastingRoutine(FlyAway());
}

Routine AttackPetView::FlyAway() {
    const Vec2 screen = object->Root().WorldRect().Size();
    co_await Wait{kAwaySeconds};
    petAnimator->SetAnimation("Idle", true);
    Fly(*object, {IsFacingLeft() ? -screen.x / 4 : screen.x * 1.25f, screen.y}, kAwaySeconds);
    co_await Wait{kAwaySeconds};
    Hide();
}

Routine AttackPetView::AttackBlocked() {
    const Vec2 middle = object->Root().WorldRect().Center();
    EnterTowards(middle, 1);
    const Vec2 entry = object->WorldPosition();
    Fly(*object, middle, timeToReachTargetShielded);
    co_await Wait{timeToReachTargetShielded};
    PlayAt(*attackDefendedParticles, middle);
    petAnimator->SetAnimation("Idle", true);
    Fly(*object, entry, kAwaySeconds);
    co_await Wait{kAwaySeconds};
    Hide();
}

// ---- It guards

Routine BlockAttackPetView::BlockAttack(bool attackedByPet) {
    const Vec2 middle = object->Root().WorldRect().Center();
    object->SetWorldPosition({-object->WorldRect().Size().x, middle.y});
    petAnimator->SetAnimation("Walk", true);
    Show();
    Fly(*object, middle, projectileHitAnimTime * 0.7f);
    co_await Wait{projectileHitAnimTime};
    petAnimator->SetAnimation("Happy", true);
    PlayAt(attackedByPet ? *petConsumedParticles : *missileConsumedParticles, middle);
    StartLastingRoutine(Leave());
}

Routine BlockAttackPetView::Leave() {
    co_await Wait{exitAnimTime};
    petAnimator->SetAnimation("Walk", true);
    Fly(*object, {object->Root().WorldRect().Size().x * 1.25f, object->WorldPosition().y}, kAwaySeconds);
    co_await Wait{kAwaySeconds};
    Hide();
}
