// The shadow below something that jumps or flies: it fades and grows as that rises.
//
//     SpriteShadow
//       shadow: image sprite=ground at=bottom
//       followTransform: image sprite=ball at=bottom
#pragma once

#include <optional>

#include "engine/template/Fields.h"

class SpriteShadow : public Component {
    UI_COMPONENT(SpriteShadow, Component)
public:
    void SetYPosition(float yPosition);  // of the ground, in world units; until then it is where the shadow stands

protected:
    void OnStart() override;
    void OnLateFrame(float seconds) override;

private:
    Ref<Object> shadow, followTransform;
    float maxScale = 1;
    float maxDistanceScreenSpace = 0.5f;  // parts of the screen's height at which nothing is left of it

    float GroundY() const;

    std::optional<float> yPosition;
    Vec2 ground;  // in this element's coordinates
};
