#include "net/BackendRpcService.h"

#include "app/EnvBuildConfig.h"
#include "app/GameLogger.h"
#include "app/GameRpcServiceConfig.h"
#include "app/GlobalContext.h"
#include "app/LocalPlayerDataStore.h"
#include "app/LocalisationRepository.h"
#include "app/ServerTime.h"
#include "config/GameConfigHandler.h"
#include "engine/core/Join.h"
#include "engine/device/Log.h"
#include "engine/device/System.h"
#include "engine/template/Fields.h"
#include "net/AuditChange.h"
#include "net/AuthTicketService.h"
#include "net/Commands.h"
#include "net/MoveBatch.h"
#include "net/PullingRepository.h"
#include "net/UntoldAudits.h"
#include "schema/config.h"
#include "schema/rpc.h"

using protobuf::MessageWriter;

UI_TEMPLATE(GameRpcService)
UI_TEMPLATE(BackendRpcService)

namespace {

// Logs each step of an audit's way, so that one sees where it was lost.
void TrackAudit(const std::string& step, const std::string& detail) {
    GameLogger::Debug("TrackAudit - BackendRpcService." + step + " " + detail);
}

template <class Numbers>
std::string ListOfNumbers(const Numbers& numbers) {
    std::vector<std::string> texts;
    for (const int64_t number : numbers) texts.push_back(std::to_string(number));
    return Join(texts, ",");
}

}  // namespace

void GameRpcService::InitDependencies(GlobalContext& context) {
    globalContext = &context;
}

void BackendRpcService::StartService(Action ready) {
    Close();
    serviceReady = std::move(ready);
    silentMode = true;
    newGameVersion = {};
    const EnvBuildConfig& build = *globalContext->buildConfig;
    rpcService.Create(build.rpcServiceConfig, build.netConfig, *globalContext->ticketService, *this);
    Connect();
}

void BackendRpcService::Close() {
    globalContext->moveBatch->SendMoveOrGenerateMergeItemsAudit();  // the next login replaces the board, too
    rpcService.Reset();
    stop = Stop::None;
    ForgetReconnecting();
    cmdsToRunOnReconnect.clear();  // they asked about a record that the next login replaces
    audits.ReturnAll();
    assignedSeq = audits.FirstWaiting(globalContext->auditSeq);
}

void BackendRpcService::Connect() {
    if (IsInternetReachable()) {
        rpcService->Connect(false);
    } else {
        Reconnect({});
    }
}
void BackendRpcService::Disconnect() {
    if (rpcService) rpcService->Close();
}
void BackendRpcService::SwitchOffSilentMode() {
    silentMode = false;
    if (rpcService) rpcService->Connect(false);
    TellNotifications();
}

// The board gathers its moves for some seconds. The file has them at once, as if they were sent now.
void BackendRpcService::SaveAudits() {
    if (currentPlayerId.empty()) return;
    const MoveBatch& board = *globalContext->moveBatch;
    const bool hasMoved = std::exchange(savedMoves, board.CountUntoldMoves()) != board.CountUntoldMoves();
    if (!audits.TakeChanged() && !hasMoved) return;
    AuditQueue all = audits;
    if (const auto moves = board.UntoldMoves()) Add(moves, all);
    UntoldAudits::Save(currentPlayerId, {all.All(), globalContext->auditSeq, currentGuestId});
}

void BackendRpcService::OnFrame(float) {
    globalContext->serverTime->GoOn();
    SaveAudits();
    if (stop != Stop::None) return HandOverToReloader();
    if (std::exchange(reconnectRequired, false)) return Reconnect({});
    if (!rpcService) return;
    rpcService->Update();
    if (!untold.empty()) TellNotifications();
    const double delay = std::max(static_cast<double>(globalContext->Config().root->flushAuditDelaySeconds),
                                  static_cast<double>(globalContext->gameRpcServiceConfig->FlushAuditDelaySeconds));
    const bool isIdle =
        !silentMode && IsConnected() && !rpcService->HasOutgoingRequest() && Routines::Now() - lastActivity > delay;
    if (isIdle && audits.NumberWaiting() > 0) ExecuteCmd(std::make_shared<PollCommand>());
}
// The game may be killed before it comes back.
void BackendRpcService::OnApplicationPause(bool paused) {
    SaveAudits();
    const bool hasToTell = paused && !silentMode && IsConnected() && audits.NumberWaiting() > 0;
    if (hasToTell && !rpcService->HasUrgent()) ExecuteCmd(std::make_shared<PollCommand>());
}

// ---- Requests

void BackendRpcService::Add(const std::shared_ptr<IAuditChange>& change, AuditQueue& queue) const {
    change->auditHeaders.Ensure().time = globalContext->serverTime->NowMs();
    queue.Add(change, globalContext->auditSeq);
}
void BackendRpcService::QueueAuditChange(std::shared_ptr<IAuditChange> change) {
    const bool isOfOther = silentMode && globalContext->player && globalContext->player->playerId != currentPlayerId;
    if (isOfOther) return;  // the last player's screens still close during this login
    TrackAudit("QueueAuditChange ", "Audit type and seq: type " +
                                        std::to_string(static_cast<int>(change->AuditType())) + " " +
                                        std::to_string(globalContext->auditSeq) +
                                        ". audit Map size: " + std::to_string(audits.Numbers().size()));
    Add(change, audits);
    ++globalContext->auditSeq;
}

void BackendRpcService::ExecuteCmd(Command command, bool discardIfBusy) {
    lastRequestSent = command->RpcType();
    if (!rpcService) return;  // the game is about to begin anew
    const bool asksLittle = RpcService::CanWait(*command) || command->RpcType() == GameRequestType::Poll;
    if (silentMode && asksLittle) return;  // without a ticket the server would take the player for logged out
    if (command->askedMs == 0) command->askedMs = globalContext->serverTime->NowMs();
    if (!IsInternetReachable()) {
        if (command->RpcType() != GameRequestType::Poll) cmdsToRunOnReconnect.push_back(command);
        return Reconnect(command);
    }
    if (discardIfBusy && rpcService->HasOutgoingRequest()) return;
    Send(command);
}

// The server must know all that was done before the command, or it would decide on another state than the player sees.
void BackendRpcService::Send(const Command& command) {
    const bool tellsFirst = std::string_view(command->ServiceName()) == "gameservice" && !RpcService::CanWait(*command);
    while (tellsFirst && globalContext->auditSeq - assignedSeq > MaxAuditsInOneCommand) {
        const auto ahead = std::make_shared<PollCommand>();
        ahead->auditsBefore = assignedSeq += MaxAuditsInOneCommand;
        ahead->askedMs = command->askedMs;
        rpcService->SendRpcRequest(ahead);
    }
    if (tellsFirst) command->auditsBefore = assignedSeq = globalContext->auditSeq;
    NoteActivity();
    rpcService->SendRpcRequest(command);
}

void BackendRpcService::HandleAuditSequences(const RespHeaders& rpcHeader) {
    const auto track = [](const std::string& detail) { TrackAudit("HandleAuditSequences ", detail); };
    audits.HandleAuditSequences(rpcHeader);
    if (!rpcHeader.finAuditSeqs.empty()) {
        const std::vector<int64_t> left = audits.Numbers();  // once: after an hour without a network it is long
        track("rpcHeader.finAuditSeqs: " + ListOfNumbers(rpcHeader.finAuditSeqs) +
              ", map size: " + std::to_string(left.size()) + " and map keys " + ListOfNumbers(left));
    }
    if (!rpcHeader.missAuditSeqs.empty()) {
        track("rpcHeader.missAuditSeqs: " + ListOfNumbers(rpcHeader.missAuditSeqs));
        track("rpcHeader.holdAuditSeqs: " + ListOfNumbers(rpcHeader.holdAuditSeqs));
    }
    if (!audits.MissNotFound().empty()) track("missNotFoundAuditSeqs: " + ListOfNumbers(audits.MissNotFound()));
}

int64_t BackendRpcService::UpdateAuditsSeq(int64_t nextSeq) {
    const bool hasPlayedElsewhere = nextSeq > globalContext->auditSeq;
    if (hasPlayedElsewhere) globalContext->localPlayerDataStore->ForgetUnseen();
    const int64_t free = audits.UpdateAuditsSeq(nextSeq);
    assignedSeq = audits.FirstWaiting(free);
    return free;
}

Shared<ReqHeaders> BackendRpcService::BuildRpcRequestHeader() {
    auto header = protobuf::Make<ReqHeaders>();
    for (const int64_t seq : audits.TakeMissNotFound()) header->missNotFoundAuditSeqs.push_back(seq);
    header->gameConfigVersion = globalContext->gameConfigHandler->GetVersion().version;
    header->pullingFlags = globalContext->pullingRepository->GetCopy();
    header->language = globalContext->localisation->GetLanguage();
    header->deviceId = System::DeviceId();
    return header;
}

Shared<RpcRequest> BackendRpcService::PrepareRpcRequest(BackEndServiceCommand& command) {
    Shared<RpcRequest> request = protobuf::Make<RpcRequest>();
    audits.Return(command.audits);  // of the last time that it was sent
    // When nothing else waits, such a request takes along what was done since it was asked for.
    if (RpcService::CanWait(command) && command.auditsBefore == 0 && !rpcService->HasUrgent()) {
        command.auditsBefore = assignedSeq = std::min(globalContext->auditSeq, assignedSeq + MaxAuditsInOneCommand);
    }
    const size_t pending = audits.NumberWaiting();
    command.audits = audits.TakeBefore(command.auditsBefore);
    if (!command.audits.empty()) {
        const bool isMany = pending > MaxAuditsInOneCommand;
        TrackAudit("PrepareCommand", "count " + std::to_string(pending) +
                                         (isMany ? " > max: " + std::to_string(MaxAuditsInOneCommand) : ""));
        TrackAudit("PrepareCommand finish", "auditChanges count " + std::to_string(audits.NumberWaiting()));
    }
    for (const auto& change : command.audits) {
        const auto position = static_cast<int32_t>(request->auditChanges.size());
        AuditChangeRequest& audit = request->auditChanges.Add();
        UntoldAudits::Write(*change, audit);
        audit.id = position;
    }
    request->clientVersion = globalContext->buildConfig->clientVersion;
    Shared<ReqHeaders> header = BuildRpcRequestHeader();
    header->time = audits.ToldUntil(command.askedMs);
    request->rpcHeader = MessageWriter::ToBytes(*header);
    if (command.RpcType() != GameRequestType::Poll) request->requestBody = command.BuildRequestBody();
    return request;
}

// ---- Stopping

void BackendRpcService::OnRedirectHost(const std::string& host, int port) {
    if (host.empty() || port < 1 || port > 0xFFFF) {
        return Log::Write(Log::Warning, "the server sends the game to nowhere: " + host + ":" + std::to_string(port));
    }
    NetworkConfig& network = globalContext->buildConfig->netConfig;
    if (!gateway) gateway = {network.host, network.port};
    network.host = host;
    network.port = port;
    constexpr int kPatience = 5;
    std::optional<std::string> message;  // hosts that send the game round in circles: the player says when to go on
    if (++redirects % kPatience == 0) message = globalContext->localisation->GetTranslation("Disconnected_Message");
    SetGameReloadRequired(message, {.lastRequestSent = lastRequestSent});
}

void BackendRpcService::OnNewerVersion(bool forcedUpgrade, const Shared<VersionInfoTO>& version) {
    newGameVersion = version;
    if (forcedUpgrade) stop = Stop::Upgrade;
}

void BackendRpcService::SetGameReloadRequired(const std::optional<std::string>& message, ReloadCause cause) {
    stop = Stop::Reload;
    gameReloadMessage = message;
    reloadCause = std::move(cause);
}

void BackendRpcService::HandOverToReloader() {
    rpcService.Reset();
    ForgetReconnecting();
    GameReloader& reloader = *globalContext->gameReloader;
    switch (stop) {
        case Stop::Maintenance:
            return reloader.UnderMaintenance();
        case Stop::Upgrade:
            return reloader.ForceUpgrade(*std::as_const(newGameVersion));
        default:
            return reloader.ReloadGame(gameReloadMessage, reloadCause);
    }
}
