#include "game/maps/ExplorationVehicles.h"

#include <numbers>

#include "engine/core/Assured.h"
#include "engine/device/Time.h"
#include "engine/motion/Particles.h"
#include "engine/motion/SimpleAnimation.h"
#include "engine/ui/Animator.h"
#include "ui/effects/UIPositionAnimator.h"

UI_TEMPLATE(ExplorationMapVehicle, animator, graphicsRoot, travelWaitTime)
UI_TRIGGERS(ExplorationMapVehicle, animator, {"Appear", {}}, {"BeginMove", {}}, {"ReachedDestination", {}})
UI_TEMPLATE(ExplorationMapRocket, rocket, frameAnimation, exhaust, launchRotationTime, landingRotationTime,
            landingRotationStartTime)
UI_CALLS(ExplorationMapRocket, Launch, Land)
UI_TRIGGERS(ExplorationMapRocket, animator, {"Appear", {}}, {"BeginMove", {"Launch"}}, {"ReachedDestination", {"Land"}})
UI_TEMPLATE(ExplorationMapSubmarine, frameAnimation)

namespace {
float AngleFromUp(Vec2 way) {  // counter-clockwise
    return std::atan2(-way.x, way.y) * 180 / std::numbers::pi_v<float>;
}
}  // namespace

// ---- All of them

void ExplorationMapVehicle::OnCreated() {
    positionAnimator = object->Get<UIPositionAnimator>();
}

Vec2 ExplorationMapVehicle::PositionAt(const Object& place) {
    const Vec2 before = object->GetPlacement().position;
    object->SetWorldPosition(place.WorldPosition());
    const Vec2 there = object->GetPlacement().position;
    object->SetPosition(before);
    return there;
}
void ExplorationMapVehicle::StandAt(const Object& place, const Object* next) {
    object->SetPosition(PositionAt(place));
    const Vec2 scale = graphicsRoot->GetPlacement().scale;
    const bool looksLeft = next && PositionAt(*next).x < object->GetPlacement().position.x;
    graphicsRoot->SetScale(Vec2{looksLeft ? -std::abs(scale.x) : std::abs(scale.x), scale.y});
}

Routine ExplorationMapVehicle::MoveToLevel(Ref<Object> origin, Ref<Object> destination) {
    StandAt(*origin, destination.get());
    const Vec2 end = PositionAt(*destination), way = end - object->GetPlacement().position;
    animator->SetTrigger("Appear");
    co_await Wait{travelWaitTime};
    BeginMoveToLevel(way);
    Answer<bool> hasArrived;
    positionAnimator->AnimatePosition(end, AssuredAnswer(hasArrived), true);
    co_await hasArrived;
    ReachDestination();
}
void ExplorationMapVehicle::BeginMoveToLevel(Vec2) {
    animator->SetTrigger("BeginMove");
}
void ExplorationMapVehicle::ReachDestination() {
    animator->SetTrigger("ReachedDestination");
}

// ---- The rocket

void ExplorationMapRocket::Launch() {
    frameAnimation->Play();
    exhaust->Play();
}
void ExplorationMapRocket::Land() {
    exhaust->Stop();
    frameAnimation->Stop();
}

// A mirrored picture turns the other way round.
float ExplorationMapRocket::TurnTowards(Vec2 way, bool looksLeft) {
    return AngleFromUp({looksLeft ? -way.x : way.x, way.y});
}
void ExplorationMapRocket::BeginMoveToLevel(Vec2 way) {
    ExplorationMapVehicle::BeginMoveToLevel(way);
    const float upright = rocket->GetPlacement().rotation;
    StartRoutine(Turn(upright + TurnTowards(way, LooksLeft()), launchRotationTime, positionAnimator->holdAtStartTime));
    StartRoutine(Turn(upright, landingRotationTime, landingRotationStartTime));
}
Routine ExplorationMapRocket::Turn(float degrees, float seconds, float delay) {
    if (delay > 0) co_await Wait{delay};
    const float start = rocket->GetPlacement().rotation;
    for (float part = 0; part < 1;) {
        part = std::min(1.f, part + Time::FramePart(seconds));
        rocket->SetRotation(start + (degrees - start) * part);
        co_await NextFrame{};
    }
}

// ---- The submarine

ExplorationMapSubmarine::Direction ExplorationMapSubmarine::DirectionOf(Vec2 way) {
    const float angle = std::abs(AngleFromUp(way));
    return angle < 22.5f ? Direction::Up : angle < 67.5f ? Direction::Diagonal : Direction::Side;
}
void ExplorationMapSubmarine::BeginMoveToLevel(Vec2 way) {
    frameAnimation->Play(static_cast<int>(DirectionOf(way)));
    ExplorationMapVehicle::BeginMoveToLevel(way);
}
void ExplorationMapSubmarine::ReachDestination() {
    frameAnimation->Play(static_cast<int>(Direction::Side));
    ExplorationMapVehicle::ReachDestination();
}
