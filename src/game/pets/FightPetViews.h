// The pets of an attack: one drops its weight on a building, the other guards the land against shots and pets.
//
//     co_await attacker->AttackTarget(view->GetLandFeaturePosition3D(featureId));   // until the weight hits
#pragma once

#include "engine/core/Callback.h"
#include "game/lands/LandLook.h"
#include "game/pets/PetView.h"

class AttackPetView final : public PetView {
    UI_COMPONENT(AttackPetView, PetView)
public:
    Routine AttackTarget(LandPoint target);
    Routine AttackBlocked();  // until the defence has thrown it back

private:
    void FlyTo(Vec2 place, float seconds);
    void EnterTowards(Vec2 place, float scale);
    Routine FlyAway();

    Ref<Object> weightTransform;  // falls on its own
    Ref<SimpleAnimation> weightMoves;
    std::vector<Ref<Particles>> successfulAttackParticles;
    Ref<Particles> attackDefendedParticles;
    float timeToReachTarget = 1.3f, weightDropAnimLength = 0.166f, timeToReachTargetShielded = 1.3f;  // seconds
};

class BlockAttackPetView final : public PetView {
    UI_COMPONENT(BlockAttackPetView, PetView)
public:
    Routine BlockAttack(bool attackedByPet);  // until the attack is stopped; it then leaves by itself

private:
    Routine Leave();

    Ref<Particles> missileConsumedParticles, petConsumedParticles;
    float projectileHitAnimTime = 1, exitAnimTime = 1;  // seconds; the second after the first
};
