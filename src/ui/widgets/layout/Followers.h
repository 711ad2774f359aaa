// Elements that stay at another one, every frame.
#pragma once

#include "engine/scene/Object.h"

// Shows an element where something moves in a space of its own, such as a pet on its flight path. How near that is
// stands in its scale: what is half as large lies twice as far away, so it is nearer to the middle too.
//
//     pathFollower: TransformFollowerUI                     # carries the pet
//     pathFollower->transformToFollow = pathPoint;          # an animator moves and scales it
//     pathFollower->center = {0.3f, 0.7f};                  # where the path ends on the screen
class TransformFollowerUI : public Component {
    UI_COMPONENT(TransformFollowerUI, Component)
public:
    Ref<Object> transformToFollow;
    bool localTransformSpace = true;  // its place under its parent, or else that in the scene
    Vec2 center{0.5f, 0.5f};          // where the middle of that space is on the screen, in parts of it
    float screenSizeX = 500;          // the units of that space that are as wide as the screen
    float distanceScaleMultiplier = 1;

protected:
    void OnLateFrame(float seconds) override;
};

class TransformFollower : public Component {
    UI_COMPONENT(TransformFollower, Component)
public:
    Ref<Object> targetTransform;

protected:
    void OnLateFrame(float seconds) override;
};

// Tells developers who look into the scene where an element is.
class UIPositionReporter : public Component {
    UI_COMPONENT(UIPositionReporter, Component)
public:
    Vec2 position, localPosition, anchoredPosition;  // in world units, from the middle of its parent, from its anchors

protected:
    void OnFrame(float seconds) override;
};
