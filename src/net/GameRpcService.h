// The game server as the features see it; the networked service and the offline one derive from it.
#pragma once

#include <memory>

#include "engine/scene/Component.h"

class BackEndServiceCommand;
class GlobalContext;

class GameRpcService : public Component {
    UI_COMPONENT(GameRpcService, Component)
public:
    virtual void InitDependencies(GlobalContext& context) = 0;
    virtual void ExecuteCmd(std::shared_ptr<BackEndServiceCommand> command) = 0;
};
