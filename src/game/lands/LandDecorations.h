// What the templates of lands are made alive with.
#pragma once

#include "engine/template/Fields.h"

// Stands there once the land is complete: a balloon, a firework.
class CompleteLandItemView final : public Component {
    UI_COMPONENT(CompleteLandItemView, Component)
public:
    void SetRotation(float degrees);  // about the vertical axis: 180 looks the other way
    void SetScale(float scale);

private:
    Ref<Object> rotationTransform, scaleTransform;
};
