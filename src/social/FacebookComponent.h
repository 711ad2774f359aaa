// Logs in to the social network.
#pragma once

#include "engine/scene/Component.h"

class FacebookComponent : public Component {
    UI_COMPONENT(FacebookComponent, Component)
};
