// The door to the game server over the network. It connects, sends the commands one after the other and the audits with
// them, keeps the player's record in step with what the answers say, and brings a lost connection back.
//
//     auto& service = globalContext->StartGameService<BackendRpcService>();   // the login does this
//     service.StartService(Action::To<&Login::OnConnected>(this));
//     ... login and sync are commands like all others ...
//     service.SwitchOffSilentMode();                                          // once the record is installed
//
// All of it is the main thread's. After a reload StartService begins anew on the same object.
#pragma once

#include <string>

#include "engine/core/Callback.h"
#include "net/GameRpcService.h"
#include "schema/gateway.h"

class BackendRpcService final : public GameRpcService {
    UI_COMPONENT(BackendRpcService, GameRpcService)
public:
    void InitDependencies(GlobalContext& context) override;

    // A new connection to the host of the build environment; serviceReady follows each time that it is up. What the
    // server announces by itself, another configuration or other texts, goes to those who keep them.
    void StartService(Action serviceReady);
    void Close(bool invokeCallback);                   // for good, or until the next StartService
    void Reconnect(const std::string& overrideMsgId);  // asks the player, with that text or the usual one
    bool IsConnected() const;

    void QueueAuditChange(std::shared_ptr<IAuditChange> change) override;
    void ExecuteCmd(std::shared_ptr<BackEndServiceCommand> command, bool discardIfBusy = false) override;
    void Disconnect() override;
    void SwitchOnSilentMode() override { silentMode = true; }
    void SwitchOffSilentMode() override;
    void HandleAuditSequences(const RespHeaders& rpcHeader) override;
    Shared<ReqHeaders> BuildRpcRequestHeader() override;

    Shared<VersionInfoTO> newGameVersion;  // the latest that the gateway has told of, or empty

private:
    Ref<GlobalContext> globalContext;
    bool silentMode = true;
};
