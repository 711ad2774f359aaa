#include "game/combat/AttackDialogProjectileController.h"

#include "app/AudioService.h"
#include "engine/motion/Particles.h"

UI_TEMPLATE(AttackDialogArcProjectile, rocketGraphicTransform, trailParticles, arcCurve, arcHeight, timeToReachTarget,
            targetZPosition, referenceZDepth, distanceScaleMultiplier)
UI_TEMPLATE(AttackDialogProjectileController, rocket, blockedRocket, shieldedProjectileTarget,
            successfulAttackParticles, blockedAttackParticles, missileFireAudio, successfulMissileHitAudio,
            missileHitShieldAudio, defendedRocketDelay)

// ---- One shot

void AttackDialogArcProjectile::Show(Vec2 start, Vec2 end, float part) {
    constexpr float kLargest = 2, kRadiansToDegrees = 57.29578f;
    const float arc = arcHeight * object->Root().WorldRect().Size().y;
    const auto placeAt = [&](float at) { return start + (end - start) * at + Vec2{0, arc * arcCurve.At(at)}; };
    const Vec2 place = placeAt(part), way = placeAt(part + 0.01f) - place;
    const float distance = std::abs(targetZPosition * part * distanceScaleMultiplier);
    Object& rocket = *rocketGraphicTransform;
    rocket.SetWorldPosition(place);
    rocket.SetRotation(std::atan2(-way.x, way.y) * kRadiansToDegrees);
    rocket.SetScale(distance * kLargest > referenceZDepth ? referenceZDepth / distance : kLargest);
}

Routine AttackDialogArcProjectile::AttackTarget(Vec2 target) {
    const Vec2 start{object->Root().WorldRect().Center().x, 0};
    Show(start, target, 0);
    rocketGraphicTransform->SetActive(true);
    trailParticles->Restart();
    const double begin = Routines::Now();
    for (double flown = 0; flown < timeToReachTarget; flown = Routines::Now() - begin) {
        Show(start, target, static_cast<float>(flown) / timeToReachTarget);
        co_await NextFrame{};
    }
    Hide();
}

void AttackDialogArcProjectile::AttackTargetWithDelay(Vec2 target, float delaySeconds) {
    run.flight.Stop();
    run.flight = StartRoutine(FlyLater(target, delaySeconds));
}
Routine AttackDialogArcProjectile::FlyLater(Vec2 target, float delaySeconds) {
    co_await Wait{delaySeconds};
    co_await AttackTarget(target);
}

void AttackDialogArcProjectile::Hide() {
    rocketGraphicTransform->SetActive(false);
    trailParticles->Stop();
    run.flight.Stop();
}

// ---- Hit or stopped

Routine AttackDialogProjectileController::Launch(Rect targetFeatureRect) {
    AudioService& audio = AudioService::Instance();
    audio.PlaySoundEffect(missileFireAudio);
    co_await rocket->AttackTarget(targetFeatureRect.Center());
    for (const auto& effect : successfulAttackParticles) {
        effect->object->SetWorldPosition(targetFeatureRect.Center());
        effect->Restart();
    }
    audio.PlaySoundEffect(successfulMissileHitAudio);
}

void AttackDialogProjectileController::PlayDefendAnim() {
    AudioService::Instance().PlaySoundEffectWithDelay(missileFireAudio, defendedRocketDelay);
    blockedRocket->AttackTargetWithDelay(shieldedProjectileTarget->WorldPosition(), defendedRocketDelay);
}

void AttackDialogProjectileController::Stop() {
    blockedRocket->Hide();
    AudioService::Instance().PlaySoundEffect(missileHitShieldAudio);
}
void AttackDialogProjectileController::OnProjectileHitShield() {
    Stop();
    blockedAttackParticles->object->SetWorldPosition(shieldedProjectileTarget->WorldPosition());
    blockedAttackParticles->Restart();
}
void AttackDialogProjectileController::OnProjectileBlockedByPet() {
    Stop();
}
