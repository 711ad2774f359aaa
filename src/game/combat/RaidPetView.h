// Flies over the land of a raid, swoops down on a place and pecks there for coins.
#pragma once

#include "engine/core/Callback.h"
#include "game/lands/LandLook.h"
#include "game/pets/PetView.h"

class RaidPetView final : public PetView {
    UI_COMPONENT(RaidPetView, PetView)
public:
    void RaidTarget(LandPoint target, Action onReachedTarget, Action onFoundCoins);

private:
    Routine Raid(LandPoint target, Action onReachedTarget, Action onFoundCoins);
    void FlyTo(Vec2 place, float seconds);

    // Seconds
    float flyAnimLength = 1.3f, hoverAnimLength = 1, swoopAnimLength = 1, peckAnimLength = 0.5f;
    float prepareSwoopAnimTime = 0.35f, swipeAnimLength = 0.5f;
    float digTriggerPointInPeckAnim = 0.4f;  // the part of a peck after which it has reached the ground
};
