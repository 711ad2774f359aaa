// A picture that glides from one place to another, again and again: how something is to be dragged.
//
//     swipeIndicator->Animate(cell->object->WorldPosition(), backpack->object->WorldPosition());
#pragma once

#include "engine/template/Fields.h"

class SolutionDirectionIndicator final : public Component {
    UI_COMPONENT(SolutionDirectionIndicator, Component)
public:
    void Animate(Vec2 startWorldPosition, Vec2 endWorldPosition);
    void Follow(Vec2 startWorldPosition, Vec2 endWorldPosition);  // the same, in the middle of a movement too
    void Hide();

protected:
    void OnFrame(float seconds) override;

private:
    Ref<Object> image;
    float moveTime = 2, timeBetweenMoves = 0.4f;  // seconds

    Vec2 start, end;
    float time = 0;
    bool isMoving = false;
};
