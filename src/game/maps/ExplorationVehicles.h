// What carries the player from isle to isle. Each part of the exploration map names its own; it flies within the map's
// content, so it moves with it.
//
//     vehicle->StandAt(*level->object, next->object);
//     co_await vehicle->MoveToLevel(from->object, to->object);
#pragma once

#include "engine/template/Fields.h"

class UIPositionAnimator;

class ExplorationMapVehicle : public Component {
    UI_COMPONENT(ExplorationMapVehicle, Component)
public:
    void StandAt(const Object& place, const Object* next);             // looks at the next one, when there is one
    Routine MoveToLevel(Ref<Object> origin, Ref<Object> destination);  // until it has arrived

protected:
    void OnCreated() override;
    virtual void BeginMoveToLevel(Vec2 /*way*/);
    virtual void ReachDestination();
    bool LooksLeft() const { return graphicsRoot->GetPlacement().scale.x < 0; }

    Ref<UIPositionAnimator> positionAnimator;  // on the same element
    Ref<Animator> animator;
    Ref<Object> graphicsRoot;     // looks to the right by itself
    float travelWaitTime = 0.4f;  // seconds before it leaves

private:
    Vec2 PositionAt(const Object& place);
};

// Turns its nose to where it flies, and upright again before it lands.
class ExplorationMapRocket final : public ExplorationMapVehicle {
    UI_COMPONENT(ExplorationMapRocket, ExplorationMapVehicle)
public:
    void Launch();  // these are called by the clips
    void Land();

    static float TurnTowards(Vec2 way, bool looksLeft);  // degrees from upright

protected:
    void BeginMoveToLevel(Vec2 way) override;

private:
    Routine Turn(float degrees, float seconds, float delay);

    Ref<Object> rocket;
    Ref<SimpleAnimation> frameAnimation;  // of its picture, in flight
    Ref<Particles> exhaust;
    float launchRotationTime = 0.6f, landingRotationTime = 0.6f, landingRotationStartTime = 0.6f;  // seconds
};

// Dives level, aslant or straight up.
class ExplorationMapSubmarine final : public ExplorationMapVehicle {
    UI_COMPONENT(ExplorationMapSubmarine, ExplorationMapVehicle)
public:
    enum class Direction { Up, Diagonal, Side };
    static Direction DirectionOf(Vec2 way);

protected:
    void BeginMoveToLevel(Vec2 way) override;
    void ReachDestination() override;

private:
    Ref<SimpleAnimation> frameAnimation;  // clips: up, diagonal, to the side
};
