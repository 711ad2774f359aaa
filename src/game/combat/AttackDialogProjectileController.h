// The shots of an attack: one that hits the chosen building, and one that the other land's defence stops.
//
//     co_await projectileController->Launch(view->GetLandFeaturePosition(featureId));   // until it hits
//
//     projectileController->PlayDefendAnim();                  // until somebody stops it:
//     projectileController->OnProjectileHitShield();
#pragma once

#include "engine/core/Fresh.h"
#include "engine/sound/Sounds.h"
#include "engine/template/Fields.h"
#include "engine/ui/Curve.h"

// Flies from the middle of the screen's lower edge into the picture: on a bow, smaller with the distance, nose first.
class AttackDialogArcProjectile final : public Component {
    UI_COMPONENT(AttackDialogArcProjectile, Component)
public:
    Routine AttackTarget(Vec2 target);  // world units; until it is there
    void AttackTargetWithDelay(Vec2 target, float delaySeconds);
    void Hide();  // wherever it is
    bool isFiring() const { return run.flight.Running(); }

protected:
    void OnCreated() override { Hide(); }

private:
    Routine FlyLater(Vec2 target, float delaySeconds);
    void Show(Vec2 start, Vec2 end, float part);

    Ref<Object> rocketGraphicTransform;
    Ref<Particles> trailParticles;
    Curve arcCurve;               // over the flight, times:
    float arcHeight = 0.1f;       // of the screen's height
    float timeToReachTarget = 2;  // seconds
    float targetZPosition = 140;  // how far away it ends
    float referenceZDepth = 10;   // at this distance, times the next one, it has its own size
    float distanceScaleMultiplier = 0.1f;

    struct Running {
        RoutineHandle flight;
    };
    Fresh<Running> run;
};

class AttackDialogProjectileController final : public Component {
    UI_COMPONENT(AttackDialogProjectileController, Component)
public:
    Routine Launch(Rect targetFeatureRect);
    void PlayDefendAnim();
    void OnProjectileHitShield();
    void OnProjectileBlockedByPet();

private:
    void Stop();

    Ref<AttackDialogArcProjectile> rocket, blockedRocket;
    Ref<Object> shieldedProjectileTarget;
    std::vector<Ref<Particles>> successfulAttackParticles;
    Ref<Particles> blockedAttackParticles;
    Sound missileFireAudio, successfulMissileHitAudio, missileHitShieldAudio;
    float defendedRocketDelay = 0;  // seconds
};
