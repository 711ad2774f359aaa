// Measures how far away the network is, for as long as the game runs, and reports it. Nothing depends on the outcome.
#pragma once

#include "engine/scene/Component.h"

class GlobalContext;

class NetworkHelper : public Component {
    UI_COMPONENT(NetworkHelper, Component)
public:
    void Init(GlobalContext& context);  // measures from now on

private:
    Routine PingCheck();

    Ref<GlobalContext> globalContext;
};
