// Reminds the player while the game is closed.
#pragma once

#include "engine/scene/Component.h"

class LocalNotificationService : public Component {
    UI_COMPONENT(LocalNotificationService, Component)
};
