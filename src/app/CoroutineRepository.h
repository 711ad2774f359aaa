#pragma once

#include "engine/scene/Component.h"

// Runs the routines of services that are no components, and those that outlive a screen.
class CoroutineRepository : public Component {
    UI_COMPONENT(CoroutineRepository, Component)
};
