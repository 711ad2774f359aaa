// Comes to a damaged building, hammers on it while it is repaired, and leaves.
#pragma once

#include "engine/core/Callback.h"
#include "game/lands/LandLook.h"
#include "game/pets/PetView.h"

class FixPetView final : public PetView {
    UI_COMPONENT(FixPetView, PetView)
public:
    void FixLandFeature(LandPoint target, Rect targetFeatureRect, Action whenThere);

private:
    Routine Work(LandPoint target, Rect targetFeatureRect, Action whenThere);
    void WalkTo(Vec2 place);

    float timeToReachTarget = 1.3f, fixingTime = 2, waitTimeAfterFixing = 0.4f;  // seconds
};
