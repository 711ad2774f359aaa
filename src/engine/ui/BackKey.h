// On a button that leaves a screen: Escape, or a phone's back button, presses it as a finger would.
//
//     closeButton: button+BackKey sprite=close
//
// Of several the uppermost one is pressed, and none that is covered: a lesson or a waiting screen holds the key back,
// too.
#pragma once

#include "engine/scene/Component.h"

class Scene;

class BackKey final : public Component {
    UI_COMPONENT(BackKey, Component)
public:
    static bool Press(Scene& scene);  // whether there was one

private:
    bool lastChoice = false;  // only where no other one can be pressed: the OK beside which there may be a Cancel
};
