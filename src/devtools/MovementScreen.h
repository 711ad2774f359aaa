// The sample screen for what moves: content/ui/Samples/Movement.ui. A tap makes its figure jump.
#pragma once

#include "engine/scene/Object.h"

class Character;
class Particles;

class MovementScreen final : public Component {
    UI_COMPONENT(MovementScreen, Component)
protected:
    void OnCreated() override;

private:
    Ref<Character> crab;
    Ref<Particles> stars, dust;

    void OnCrabClicked();
    void OnCloseClicked();

    RoutineHandle landing;
};
