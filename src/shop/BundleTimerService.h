// Counts down the offers of the shop.
#pragma once

#include "engine/scene/Component.h"

class BundleTimerService : public Component {
    UI_COMPONENT(BundleTimerService, Component)
};
