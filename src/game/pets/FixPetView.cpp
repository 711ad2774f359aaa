#include "game/pets/FixPetView.h"

#include "engine/motion/Character.h"
#include "ui/effects/UIPositionAnimator.h"

UI_TEMPLATE(FixPetView, timeToReachTarget, fixingTime, waitTimeAfterFixing)

namespace {
constexpr float kNearDepth = 80;  // of what stands in front
}

void FixPetView::FixLandFeature(LandPoint target, Rect targetFeatureRect, Action whenThere) {
    StartLastingRoutine(Work(target, targetFeatureRect, std::move(whenThere)));
}

void FixPetView::WalkTo(Vec2 place) {
    SetDirection(place.x < object->WorldPosition().x);
    petAnimator->SetAnimation("Walk", true);
    object->Get<UIPositionAnimator>()->AnimatePosition(place, timeToReachTarget);
}

Routine FixPetView::Work(LandPoint target, Rect targetFeatureRect, Action whenThere) {
    const Vec2 entry = GetEntryPositionOppositeRect(targetFeatureRect);
    const float side = entry.x > target.place.x ? 1.f : -1.f;
    object->SetScale(kNearDepth / target.depth);
    object->SetWorldPosition({entry.x, targetFeatureRect.min.y});
    Show();
    WalkTo({target.place.x + side * targetFeatureRect.Size().x / 3, targetFeatureRect.min.y});
    co_await Wait{timeToReachTarget};
    petAnimator->SetAnimation("Work", true);
    whenThere();
    co_await Wait{fixingTime};
    petAnimator->SetAnimation("Happy", true);
    co_await Wait{waitTimeAfterFixing};
    WalkTo({entry.x, targetFeatureRect.min.y});
    co_await Wait{timeToReachTarget};
    Hide();
}
