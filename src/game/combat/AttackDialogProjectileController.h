// The shots of an attack: one that hits the chosen building, and one that the other land's defence stops.
//
//     co_await projectileController->Launch(view->GetLandFeaturePosition(featureId));   // until it hits
//
//     projectileController->PlayDefendAnim();                  // until somebody stops it:
//     projectileController->OnProjectileHitShield();
#pragma once

#include "engine/sound/Sounds.h"
#include "engine/template/Fields.h"

// Flies from the middle of the screen's lower edge into the picture: on a bow, smaller with the distance, nose first.
class AttackDialogArcProjectile final : public Component {
    UI_COMPONENT(AttackDialogArcProjectile, Component)
public:
    Routine AttackTarget(Vec2 target);  // world units; until it is there
    void Hide() { rocketGraphicTransform->SetActive(false); }

private:
    void Show(Vec2 start, Vec2 end, float part);

    Ref<Object> rocketGraphicTransform;
    float timeToReachTarget = 2;  // seconds
};

class AttackDialogProjectileController final : public Component {
    UI_COMPONENT(AttackDialogProjectileController, Component)
public:
    Routine Launch(Rect targetFeatureRect);
    void PlayDefendAnim();
    void OnProjectileHitShield();
    void OnProjectileBlockedByPet();

private:
    Ref<AttackDialogArcProjectile> rocket, blockedRocket;
    Ref<Object> shieldedProjectileTarget, successfulAttack;  // successfulAttack: the picture of the hit
    Ref<Particles> blockedAttackParticles;
    Sound successfulMissileHitAudio, missileHitShieldAudio;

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
