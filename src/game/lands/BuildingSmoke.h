// Dust and a hammer over something that is being built. It goes by itself.
//
//     buildingSmoke: template
//       BuildingSmoke+buildingDust
#pragma once

#include "engine/template/Fields.h"

class BuildingSmoke final : public Component {
    UI_COMPONENT(BuildingSmoke, Component)
public:
    void AnimateBuildingSmoke(Rect worldRect);  // a further call starts it anew

    float animationLength = 3;  // seconds
    // The part of the screen's width or height from which on it has all its particles; smaller ones have fewer.
    float sizeForMaxParticlesScreenSpace = 0.5f;

protected:
    void OnCreated() override;

private:
    Routine StopWhenFinished();

    Ref<Particles> particleSystem;
    Ref<Animator> hammerAnimator;

    float initialRate = 0;
    RoutineHandle hiding;
};
