// The shots of an attack: one that hits the chosen building, and one that the other land's defence stops.
//
//     co_await projectileController->Launch(view->GetLandFeaturePosition(featureId));   // until it hits
//
//     projectileController->PlayDefendAnim();                  // until somebody stops it:
//     projectileController->OnProjectileHitShield();
#pragma once

#include "engine/core/Callback.h"
#include "engine/sound/Sounds.h"
#include "engine/template/Fields.h"

// One shot, of either kind.
class AttackProjectile : public Component {
    UI_COMPONENT(AttackProjectile, Component)
public:
    virtual Routine AttackTarget(Vec2 target) = 0;  // world units; until it is there
    virtual void Hide() = 0;
};

// Flies from the middle of the screen's lower edge into the picture: on a bow, smaller with the distance, nose first.
class AttackDialogArcProjectile final : public AttackProjectile {
    UI_COMPONENT(AttackDialogArcProjectile, AttackProjectile)
public:
    Routine AttackTarget(Vec2 target) override;
    void Hide() override { rocketGraphicTransform->SetActive(false); }

private:
    void Show(Vec2 start, Vec2 end, float part);

    Ref<Object> rocketGraphicTransform;
    float timeToReachTarget = 2;  // seconds
};

// Is at the target at once; a clip shows how it comes there.
class AttackDialogProjectile final : public AttackProjectile {
    UI_COMPONENT(AttackDialogProjectile, AttackProjectile)
public:
    Routine AttackTarget(Vec2 target) override;
    void Hide() override { projectileGraphic->SetActive(false); }

private:
    Ref<Object> projectileGraphic;
    Ref<SimpleAnimation> positionAnimator;
};

class AttackDialogProjectileController final : public Component {
    UI_COMPONENT(AttackDialogProjectileController, Component)
public:
    Routine Launch(Rect targetFeatureRect);
    void PlayDefendAnim();
    void OnProjectileHitShield();
    void OnProjectileBlockedByPet();

private:
    Ref<AttackProjectile> rocket, blockedRocket;
    Ref<Object> shieldedProjectileTarget, successfulAttack;  // successfulAttack: the picture of the hit
    Optional<Particles> blockedAttackParticles;
    Sound missileFireAudio, successfulMissileHitAudio, missileHitShieldAudio;

    RoutineHandle blockedFlight;
};

// The shield that rises over a land and stops a shot, or a pet.
class AttackDefendingShield final : public Component {
    UI_COMPONENT(AttackDefendingShield, Component)
public:
    Routine ShowShield();  // until it is hit

private:
    Ref<Animator> shieldAnimator;
};

// A building that is aimed at and hit, wherever a template needs one. `Samples/Targets` has two.
class TargetAttackDestroy final : public Component {
    UI_COMPONENT(TargetAttackDestroy, Component)
public:
    Event<> onAttackCompleted;

    void ShowTarget();
    void Attack();  // does nothing before it was shown as a target
    void GreyOut();
    void ExtinguishFire();

private:
    Routine BeHit();

    Ref<Animator> animator;
    Optional<AttackDialogProjectileController> rocketController;  // none: only the target disappears
    std::vector<Ref<Particles>> destroyedFXs;

    bool targetShown = false;
};
