#include "game/combat/AttackDialogProjectileController.h"

#include "engine/motion/Particles.h"
#include "engine/motion/SimpleAnimation.h"
#include "engine/ui/Animator.h"

UI_TEMPLATE(AttackProjectile)
UI_TEMPLATE(AttackDialogArcProjectile, rocketGraphicTransform, timeToReachTarget)
UI_TEMPLATE(AttackDialogProjectile, projectileGraphic, positionAnimator)
UI_TEMPLATE(AttackDialogProjectileController, rocket, blockedRocket, shieldedProjectileTarget, successfulAttack,
            blockedAttackParticles, missileFireAudio, successfulMissileHitAudio, missileHitShieldAudio)
UI_TEMPLATE(AttackDefendingShield, shieldAnimator)
UI_TRIGGERS(AttackDefendingShield, shieldAnimator, {"Defend", {}})
UI_TEMPLATE(TargetAttackDestroy, animator, rocketController, destroyedFXs)
UI_CALLS(TargetAttackDestroy, ShowTarget, Attack, GreyOut, ExtinguishFire)
UI_TRIGGERS(TargetAttackDestroy, animator, {"ShowTarget", {}}, {"HideTarget", {}}, {"GreyOut", {}}, {"Extinguish", {}})

// ---- One shot

void AttackDialogArcProjectile::Show(Vec2 start, Vec2 end, float part) {
    constexpr float kBow = 0.56f;  // of the screen's height; a quarter of that is how high the shot rises
    constexpr float kLargest = 2, kSmallest = 0.7f, kRadiansToDegrees = 57.29578f;
    const float height = kBow * object->Root().WorldRect().Size().y;
    const auto placeAt = [&](float at) { return start + (end - start) * at + Vec2{0, height * at * (1 - at)}; };
    const Vec2 place = placeAt(part), way = placeAt(part + 0.01f) - place;
    Object& rocket = *rocketGraphicTransform;
    rocket.SetWorldPosition(place);
    rocket.SetRotation(std::atan2(-way.x, way.y) * kRadiansToDegrees);
    rocket.SetScale(part * kLargest > kSmallest ? kSmallest / part : kLargest);
}

Routine AttackDialogArcProjectile::AttackTarget(Vec2 target) {
    const Vec2 start{object->Root().WorldRect().Center().x, 0};
    Show(start, target, 0);
    rocketGraphicTransform->SetActive(true);
    const double begin = Routines::Now();
    for (double flown = 0; flown < timeToReachTarget; flown = Routines::Now() - begin) {
        Show(start, target, static_cast<float>(flown) / timeToReachTarget);
        co_await NextFrame{};
    }
    Hide();
}

Routine AttackDialogProjectile::AttackTarget(Vec2 target) {
    object->SetWorldPosition(target);
    projectileGraphic->SetActive(true);
    positionAnimator->Play(0);
    co_await Wait{positionAnimator->GetClip(0)->SpeedAdjustedLength()};
    Hide();
}

// ---- Hit or stopped

Routine AttackDialogProjectileController::Launch(Rect targetFeatureRect) {
    Sounds::Play(missileFireAudio);
    co_await rocket->AttackTarget(targetFeatureRect.Center());
    successfulAttack->SetActive(false);  // a second hit must start the picture anew
    successfulAttack->SetWorldPosition(targetFeatureRect.Center());
    successfulAttack->SetActive(true);
    Sounds::Play(successfulMissileHitAudio);
}

void AttackDialogProjectileController::PlayDefendAnim() {
    Sounds::Play(missileFireAudio);
    blockedFlight = StartRoutine(blockedRocket->AttackTarget(shieldedProjectileTarget->WorldPosition()));
}

void AttackDialogProjectileController::OnProjectileBlockedByPet() {
    blockedFlight.Stop();
    blockedRocket->Hide();
    Sounds::Play(missileHitShieldAudio);
}
void AttackDialogProjectileController::OnProjectileHitShield() {
    OnProjectileBlockedByPet();
    if (blockedAttackParticles) blockedAttackParticles.get()->Restart();
}

Routine AttackDefendingShield::ShowShield() {
    constexpr float kUntilHit = 1.3f;
    shieldAnimator->SetTrigger("Defend");
    co_await Wait{kUntilHit};
}

// ---- A target

void TargetAttackDestroy::ShowTarget() {
    targetShown = true;
    animator->SetTrigger("ShowTarget");
}
void TargetAttackDestroy::Attack() {
    if (!targetShown) return;
    animator->SetTrigger("HideTarget");
    if (rocketController) StartLastingRoutine(BeHit());
}
Routine TargetAttackDestroy::BeHit() {
    co_await rocketController.get()->Launch(object->WorldRect());
    onAttackCompleted();
    for (const auto& effect : destroyedFXs) effect->Restart();
}
void TargetAttackDestroy::GreyOut() {
    animator->SetTrigger("GreyOut");
}
void TargetAttackDestroy::ExtinguishFire() {
    animator->SetTrigger("Extinguish");
}
