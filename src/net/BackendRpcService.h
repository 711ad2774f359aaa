// The door to the game server over the network. It connects, sends the commands one after the other and the audits with
// them, keeps the player's record in step with what the answers say, and brings a lost connection back.
//
//     auto& service = globalContext->StartGameService<BackendRpcService>();   // the login does this
//     service.StartService(Action::To<&Login::OnConnected>(this));
//     ... login and sync are commands like all others ...
//     service.SwitchOffSilentMode();                                          // once the record is installed
//
// After a reload StartService begins anew on the same object. It keeps what the player did and the server has not heard
// of: that goes with the next sync, unless that is for another player. So does what it had not heard when the game was
// killed: UntoldAudits.h.
//
// BackendRpcService.cpp starts, sends and stops; Responses.cpp takes answers; Reconnection.cpp replaces lost
// connections.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "app/GameReloader.h"
#include "app/GameRpcService.h"
#include "app/Service.h"
#include "engine/core/Callback.h"
#include "engine/core/Fresh.h"
#include "net/AuditQueue.h"
#include "net/RpcService.h"
#include "schema/forward/login_requests.h"
#include "schema/forward/rpc.h"
#include "schema/gateway.h"

class BackendRpcService final : public GameRpcService {
    UI_COMPONENT(BackendRpcService, GameRpcService)
public:
    // A new connection to the host of the build environment; serviceReady follows each time that it is up. What the
    // server announces by itself, another configuration or other texts, goes to those who keep them.
    void StartService(Action serviceReady);
    void Close();  // quiet until the next StartService: nothing is sent, and no reload that was due will come
    bool IsConnected() const { return rpcService && rpcService->IsConnected(); }

    void QueueAuditChange(std::shared_ptr<IAuditChange> change) override;
    void ExecuteCmd(std::shared_ptr<BackEndServiceCommand> command, bool discardIfBusy = false) override;
    void Disconnect();                                // it comes back by itself
    void SwitchOnSilentMode() { silentMode = true; }  // nothing is sent by itself, as until a login has the record
    void SwitchOffSilentMode();
    bool IsReconnecting() const override { return reconnecting; }
    int64_t UpdateAuditsSeq(int64_t nextSeq) override;

    Shared<VersionInfoTO> newGameVersion;  // the latest that the gateway has told of, or empty

    static constexpr int64_t MaxAuditsInOneCommand = 10;

protected:
    void OnFrame(float seconds) override;
    void OnApplicationPause(bool paused) override;
    void OnApplicationQuit() override { OnApplicationPause(true); }

private:
    using Command = std::shared_ptr<BackEndServiceCommand>;
    friend RpcService;  // which tells what happens on the connection

    // ---- Sending
    Shared<RpcRequest> PrepareRpcRequest(BackEndServiceCommand& command);  // anew each time it is sent
    Shared<ReqHeaders> BuildRpcRequestHeader();
    void Connect();
    void Send(const Command& command);
    void SaveAudits();
    void Add(const std::shared_ptr<IAuditChange>& change, AuditQueue& queue) const;
    void NoteActivity() { lastActivity = Routines::Now(); }

    // ---- Stopping. The reloader is asked every frame until a login begins anew.
    enum class Stop : uint8_t { None, Reload, Maintenance, Upgrade };
    void OnMaintenance() { stop = Stop::Maintenance; }
    void OnRedirectHost(const std::string& host, int port);
    void OnNewerVersion(bool forcedUpgrade, const Shared<VersionInfoTO>& version);
    void SetGameReloadRequired(const std::optional<std::string>& message, ReloadCause cause);
    void HandOverToReloader();

    // ---- Answers
    void OnResponse(const Command& command, const RpcResponse& response);
    void OnUnawaitedResponse(const RpcResponse& response);  // another answer came before it
    void OnAnswer(BackEndServiceCommand& command, const RespHeaders& header, const RpcResponse& response);
    void BeginAs(const RespLogin& login);
    void HandleAuditSequences(const RespHeaders& rpcHeader);
    void ApplyHeader(RespHeaders& header);
    void TakeNotifications(const RespHeaders& header);
    void TellNotifications();
    void TakePlayerCopy(RespHeaders& header, bool isWhole);
    void OnRequestFailure(const RpcResponse& response, RespHeaders& header);
    void ShowUnappliedChanges(const RespHeaders& header, bool isRefusal) const;
    void OnConfigInfo(const Shared<ConfigInfo>& configInfo, Action onNewConfigUpgraded) const;
    void ReloadWithNewConfig(const Shared<ConfigInfo>& configInfo, GameRequestType cause);

    // ---- Reconnection
    void OnServerConnected() { serviceReady(); }
    void OnLoseConnection();                                     // and it did not come back by itself
    void OnRequestSendingFailure(const Command& command);        // still no answer; it is sent on
    void Reconnect(const Command& command, size_t carried = 0);  // which could not be sent with so many audits, or none
    void AskToReconnect();
    Routine AttemptReconnect();
    void OnReconnected();
    void Relogin();
    void ForgetReconnecting();
    bool IsInternetReachable();

    Service<RpcService> rpcService;  // none while stopped
    Action serviceReady;
    Fresh<AuditQueue> audits;
    std::string currentPlayerId;  // the player whose audits wait here
    std::string currentGuestId;   // of that player's account
    size_t savedMoves = 0;        // of the board, which it has yet to queue
    int64_t assignedSeq = 0;      // audits below it have a request that takes them along
    bool silentMode = true;
    std::vector<Shared<tallowbay::gamemodel::NotificationTO>> untold;  // until the record is ready for them
    double lastActivity = 0;
    GameRequestType lastRequestSent = GameRequestType::Unknown;

    Stop stop = Stop::None;
    std::optional<std::string> gameReloadMessage;
    ReloadCause reloadCause;

    bool reconnectRequired = false;                      // lost for good: the player is asked in the next frame
    bool reconnecting = false;                           // they were asked, and it is not back yet
    int reconnectAttempts = 0;                           // since the last answer
    int redirects = 0;                                   // since the last answer
    std::optional<std::pair<std::string, int>> gateway;  // the host before the first redirect
    std::vector<Command> cmdsToRunOnReconnect;
    RoutineHandle reconnectRoutine;
};
