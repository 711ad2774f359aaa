// The game server as the features see it: BackendRpcService speaks to one, MockGameRpcService plays its part offline.
#pragma once

#include <memory>
#include <vector>

#include "engine/scene/Component.h"

class BackEndServiceCommand;
class GlobalContext;
class IAuditChange;

class GameRpcService : public Component {
    UI_COMPONENT(GameRpcService, Component)
public:
    void InitDependencies(GlobalContext& context);

    // Tells the server of a change that the client has made to the player's record by itself. Queue it in the same
    // step, so that a kill loses both or neither.
    virtual void QueueAuditChange(std::shared_ptr<IAuditChange> change) = 0;
    void QueueAuditChanges(const std::vector<std::shared_ptr<IAuditChange>>& multipleAuditChanges) {
        for (const auto& change : multipleAuditChanges) QueueAuditChange(change);
    }

    // Asks the server for what only it may decide. The answer, or the failure, comes in a later frame. With
    // `discardIfBusy` the command is dropped, and hears nothing, when another request is on its way.
    virtual void ExecuteCmd(std::shared_ptr<BackEndServiceCommand> command, bool discardIfBusy = false) = 0;

    // While a lost connection is brought back, nothing that waits for an answer has failed: it is sent again then.
    virtual bool IsReconnecting() const { return false; }

    // A record from the server has been installed, which expects this number of the next audit. What waited before the
    // login comes first; the result is the number for the first audit after it.
    virtual int64_t UpdateAuditsSeq(int64_t nextSeq) { return nextSeq; }

protected:
    Ref<GlobalContext> globalContext;
};
