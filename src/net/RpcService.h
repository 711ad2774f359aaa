// Numbered requests on one connection, and which answer belongs to which. Below it lies the transport, above it the
// game service, which says what a request carries and what an answer means.
//
// One request is on its way at a time. It is sent again when no answer has come in time, or when the connection was
// lost and is back; after four times that long the game service hears of it. The next one waits for its turn.
#pragma once

#include <deque>
#include <limits>
#include <memory>
#include <string>
#include <vector>

#include "app/GameRpcServiceConfig.h"
#include "codec/Message.h"
#include "engine/net/NetworkClient.h"

class AuthTicketService;
class BackEndServiceCommand;
class BackendRpcService;

class RpcService final : public Tracked, ConnectionListener {
public:
    using Command = std::shared_ptr<BackEndServiceCommand>;

    RpcService(const RpcServiceConfig& settings, const NetworkConfig& network, const AuthTicketService& ticketService,
               BackendRpcService& gameService)
        : settings(settings),
          network(network),
          ticketService(ticketService),
          gameService(gameService),
          netClient(network, *this) {}

    void Connect(bool force);  // forced: in place of one that may have gone silent
    bool IsConnected() const { return netClient.IsConnected(); }
    void Close() { netClient.Close(true); }  // it comes back by itself, and then goes on with the request it has

    void SendRpcRequest(Command command);
    // Rankings are asked for all the time, and nobody waits for them. What the player does goes first, even while a
    // ranking is on its way, unless that carries audits.
    static bool CanWait(const BackEndServiceCommand& command);
    bool HasOutgoingRequest() const { return current != nullptr; }
    const std::deque<Command>& Waiting() const { return waiting; }                     // for their turn
    bool HasUrgent() const { return !waiting.empty() && !CanWait(*waiting.front()); }  // among them
    void Update();                                                                     // every frame, connected or not

private:
    void OnConnectingFailure(ConnectingFailure) override { HandleDisconnection(); }
    void OnConnected() override;
    void OnDisconnected() override { HandleDisconnection(); }
    void OnReceived(const std::string& payload) override;
    void OnReceiveError(const std::string& error) override;

    void HandleDisconnection();
    void OnReceivedGatewayResponse(std::string_view payload);
    void OnReceivedRpcResponse(std::string_view payload);
    void SendNext();
    void Flush();
    void GiveUp();
    void WaitAnew();
    double WaitTimeOf(const BackEndServiceCommand& command) const;

    static constexpr double kNever = std::numeric_limits<double>::infinity();

    const RpcServiceConfig settings;
    const NetworkConfig network;
    const AuthTicketService& ticketService;
    BackendRpcService& gameService;
    NetworkClient netClient;

    Command current;
    bool isAnswering = false;  // the current request's answer is being taken in
    bool isPrompt = false;     // the latest answer came within the usual waiting time
    std::deque<Command> waiting;
    int32_t rpcSequenceId = 0, firstId = 0;  // of the latest request; of the current one's first sending
    int64_t firstSent = 0;                   // when that was, in device UTC milliseconds
    double begun = 0;                        // when the current request began, or the connection if that is newer
    double answerDue = kNever;               // when the current request is sent again
    double endDue = kNever;                  // when the game service hears that no answer has come
    std::vector<int64_t> sendTimes;          // of the current request, each in device UTC milliseconds

    int64_t lastDisconnectionTime = 0;  // device UTC milliseconds of the first since there was a connection; else -1
    double attemptTime = -kNever, nextAttempt = kNever;
};
