#include "net/RpcService.h"

#include "app/GameLogger.h"
#include "codec/Codec.h"
#include "engine/core/Routine.h"
#include "engine/device/Log.h"
#include "engine/device/Time.h"
#include "engine/net/Compression.h"
#include "net/AuthTicketService.h"
#include "net/BackEndServiceCommand.h"
#include "net/BackendRpcService.h"
#include "schema/gateway.h"
#include "schema/rpc.h"

using protobuf::Make;
using protobuf::MessageReader;
using protobuf::MessageWriter;

namespace {

constexpr double kBetweenAttempts = 1;  // seconds

protobuf::Str TextOrNone(const std::string& text) {  // an empty one would be written
    return text.empty() ? protobuf::Str() : protobuf::Str(text);
}

std::string CreateGatewayRequest(const char* service, const RpcRequest& request, const AuthTicketService& tickets) {
    ReqGatewayMessage message;
    message.dataType = GatewayRequestType::SendData;
    message.rpcPayload = MessageWriter::ToBytes(request);
    GatewayRequestHeader& header = message.header.Ensure();
    header.platform = Platform::IOS;  // on every device: the gateway expects it
    header.authentication = TextOrNone(tickets.ticket);
    header.service = service;
    header.tokenid = std::to_string(request.id);
    header.userId = TextOrNone(tickets.userId);
    header.version = "1.0.0.0";
    return MessageWriter::ToBytes(message);
}

// The time by which the server knows a request that is sent again. No two requests have the same, also when a new
// service follows on the same device.
int64_t TimeOfItsOwn() {
    static int64_t latest = 0;
    return latest = std::max(latest + 1, Time::DeviceUtcMs());
}

}  // namespace

// ---- Requests

// On a forced connection the current request has its whole time again: the player may have taken long to ask for one.
void RpcService::Connect(bool force) {
    if (force && current) WaitAnew();
    netClient.ConnectAsync(force);
}

bool RpcService::CanWait(const BackEndServiceCommand& command) {
    return command.RpcType() == GameRequestType::GetLeaderboard;
}

void RpcService::SendRpcRequest(Command command) {
    GameLogger::Info("==== PrepareCommand " + std::to_string(static_cast<int>(command->RpcType())));
    const auto canWait = [](const Command& other) { return CanWait(*other); };
    // A ranking on its way changes nothing: it is asked for again later.
    if (current && !isAnswering && canWait(current) && !canWait(command) && current->audits.empty()) {
        current->awaitsItsTurn = true;
        waiting.push_back(std::exchange(current, {}));
    }
    const auto place = CanWait(*command) ? waiting.end() : std::ranges::find_if(waiting, canWait);
    command->awaitsItsTurn = true;
    waiting.insert(place, std::move(command));
    if (!current) SendNext();
}

void RpcService::Update() {
    const double now = Routines::Now();
    if (now >= nextAttempt) {
        nextAttempt = kNever;
        attemptTime = now;
        netClient.ConnectAsync(false);
    }
    if (!current) return;
    if (now >= endDue) return GiveUp();
    if (now < answerDue) return;
    // The last attempt uses a new connection, as this one may be dead without a word: a laptop has slept, a phone has
    // changed networks. One that is only slow is kept, or it would never be heard.
    const bool isLast = endDue - now <= WaitTimeOf(*current);
    if (isLast && IsConnected() && std::exchange(isPrompt, false)) netClient.ConnectAsync(true);
    Flush();
}

void RpcService::SendNext() {
    if (current || waiting.empty()) return;
    current = std::move(waiting.front());
    waiting.pop_front();
    current->awaitsItsTurn = false;
    begun = Routines::Now();
    WaitAnew();
    firstId = rpcSequenceId + 1;
    firstSent = TimeOfItsOwn();
    sendTimes.clear();
    Flush();
}

void RpcService::Flush() {
    answerDue = Routines::Now() + WaitTimeOf(*current);
    if (!IsConnected()) return;  // it goes out as soon as there is a connection
    Shared<RpcRequest> request = gameService.PrepareRpcRequest(*current);
    request->id = ++rpcSequenceId;
    request->timestamp = firstSent;
    sendTimes.push_back(Time::DeviceUtcMs());
    request->requestType = static_cast<int32_t>(current->RpcType());
    request->authenticationTicket = TextOrNone(ticketService.ticket);
    netClient.SendAsync(settings.isGatewayRequest
                            ? CreateGatewayRequest(current->ServiceName(), *request, ticketService)
                            : MessageWriter::ToBytes(*request));
}

// The request stays the first. The server may have heard it, and would take it for a new one if it came again after the
// next.
void RpcService::GiveUp() {
    const Ref<RpcService> self(this);
    WaitAnew();
    gameService.OnRequestSendingFailure(current);
    if (!self || !current->IsAbandoned()) return;
    current = {};
    SendNext();
}

void RpcService::WaitAnew() {
    endDue = Routines::Now() + WaitTimeOf(*current) * (1 + settings.RpcMaxRetries);
}
double RpcService::WaitTimeOf(const BackEndServiceCommand& command) const {
    return static_cast<double>(command.waitTime < 1 ? settings.MaxRequestWaitingSecs : command.waitTime);
}

// ---- Answers

void RpcService::OnReceived(const std::string& payload) {
    if (payload.empty()) return;  // the server says good-bye
    try {
        if (settings.isGatewayRequest) {
            OnReceivedGatewayResponse(payload);
        } else {
            OnReceivedRpcResponse(payload);
        }
    } catch (const protobuf::ParseError& error) {
        OnReceiveError(error.what());
    } catch (const common::CompressionError& error) {
        OnReceiveError(error.what());
    }
}

void RpcService::OnReceivedGatewayResponse(std::string_view payload) {
    const Shared<RespGatewayMessage> message = MessageReader::Read<RespGatewayMessage>(payload);
    if (!message->header) throw protobuf::ParseError("an answer without header");
    const GatewayResponseHeader& header = *message->header;
    switch (header.status) {
        case GatewayStatus::GW_UNDER_MAINTENANCE:
            return gameService.OnMaintenance();
        case GatewayStatus::GW_FORCED_UPGRADE_REQUIRED:
            return gameService.OnNewerVersion(true, header.newversion);
        case GatewayStatus::GW_REDIRECT:
            return gameService.OnRedirectHost(header.redirectHost.str(), header.redirectPort);
        default:
            break;
    }
    if (message->rpcPayload.empty()) return;
    const Ref<RpcService> self(this);
    if (header.compressed) {
        OnReceivedRpcResponse(common::Compression::Decompress(message->rpcPayload));
    } else {
        OnReceivedRpcResponse(message->rpcPayload);
    }
    if (self && header.newversion) gameService.OnNewerVersion(false, header.newversion);
}

// Of a request that was sent several times, the first answer to any of them counts: a server that is always late would
// never be heard otherwise. An answer to no open request brings only its news.
void RpcService::OnReceivedRpcResponse(std::string_view payload) {
    const Shared<RpcResponse> response = MessageReader::Read<RpcResponse>(payload);
    const bool isAwaited = current && !response->serverPush && response->id >= firstId &&
                           response->id <= rpcSequenceId &&
                           response->requestType == static_cast<int32_t>(current->RpcType());
    if (!isAwaited) return gameService.OnUnawaitedResponse(*response);
    const Ref<RpcService> self(this);
    current->reqStartTime = sendTimes[response->id - firstId];
    isPrompt = Routines::Now() - begun < static_cast<double>(settings.MaxRequestWaitingSecs);
    // Requests made while it is applied wait for its end: the record that may come with it does not know of them.
    isAnswering = true;
    gameService.OnResponse(Command(current), *response);
    if (!self) return;
    isAnswering = false;
    current = {};
    SendNext();
}

void RpcService::OnReceiveError(const std::string& error) {
    Log::Write(Log::Warning, "what the server sends cannot be read: " + error);
}

// ---- The connection

void RpcService::OnConnected() {
    lastDisconnectionTime = -1;
    begun = Routines::Now();  // until then nobody could answer
    const Ref<RpcService> self(this);
    gameService.OnServerConnected();
    if (self && current) Flush();
}

void RpcService::HandleDisconnection() {
    const int64_t nowMs = Time::DeviceUtcMs();
    if (lastDisconnectionTime < 0) lastDisconnectionTime = nowMs;
    if (network.autoReconnecting && nowMs - lastDisconnectionTime < network.maxAutoReconnectingMillsecs) {
        nextAttempt = std::max(Routines::Now(), attemptTime + kBetweenAttempts);
    } else {
        gameService.OnLoseConnection();
    }
}
