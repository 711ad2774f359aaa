// The game server as the features see it; the networked service and the offline one derive from it.
#pragma once

#include <memory>

#include "engine/scene/Component.h"

class BackEndServiceCommand;
class GlobalContext;
class IAuditChange;

class GameRpcService : public Component {
    UI_COMPONENT(GameRpcService, Component)
public:
    virtual void InitDependencies(GlobalContext& context) = 0;

    // What only the server may decide. The answer, or the failure, comes in a later frame.
    virtual void ExecuteCmd(std::shared_ptr<BackEndServiceCommand> command) = 0;

    // What the client has applied to the player's record by itself. Queue it in the same step: a kill loses neither
    // or both.
    virtual void QueueAuditChange(std::shared_ptr<IAuditChange> change) = 0;
};
