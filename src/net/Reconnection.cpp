// A connection that is gone and does not come back by itself: the player is asked, and tries three times at most before
// the game begins with a new login.
#include "analytics/AnalyticsHelper.h"
#include "app/EnvBuildConfig.h"
#include "app/GlobalContext.h"
#include "app/LocalisationRepository.h"
#include "engine/device/System.h"
#include "net/AuthTicketService.h"
#include "net/BackendRpcService.h"
#include "net/Commands.h"

namespace {

constexpr double kInternetSeconds = 5, kConnectionSeconds = 7, kCheckSeconds = 0.5;

// The number in the message, by which support staff know the cause.
enum NetworkIssueType { NET_DEFAULT = 0, NET_ENGINE_NETWORK = 1 };
NetworkIssueType networkIssueType = NET_DEFAULT;

// A player who has not been in the game yet is asked only once: the login dialog may offer another way in.
int MostReconnects(const std::string& playerId) {
    return playerId.empty() ? 1 : 3;
}

}  // namespace

bool BackendRpcService::IsInternetReachable() {
    if (System::IsOnline()) return true;
    networkIssueType = NET_ENGINE_NETWORK;  // for as long as the program runs
    return false;
}

void BackendRpcService::OnLoseConnection() {
    NoteActivity();
    reconnectRequired = true;
}

void BackendRpcService::OnRequestSendingFailure(const Command& command) {
    NoteActivity();
    const size_t carried = command->audits.size();
    audits.Return(std::exchange(command->audits, {}));
    Reconnect(command, carried);
}

void BackendRpcService::Reconnect(const Command& command, size_t carried) {
    const bool isAsked = globalContext->gameReloader->IsAskingToReconnect() || reconnectRoutine.Running();
    if (std::exchange(reconnecting, true) && isAsked) return;
    if (IsConnected()) rpcService->Close();
    const std::string request = command ? std::to_string(static_cast<int>(command->RpcType())) : "";
    globalContext->LogOnLogglyProdAndDev(
        "Network", "Reconnect for cmd " + request + " and audits size " + (command ? std::to_string(carried) : ""));
    if (reconnectAttempts < MostReconnects(currentPlayerId)) {
        AskToReconnect();
    } else {
        Relogin();
    }
}

void BackendRpcService::Relogin() {
    ForgetReconnecting();
    if (gateway) {  // back to where the login began: the server that it led to may be gone
        NetworkConfig& network = globalContext->buildConfig->netConfig;
        std::tie(network.host, network.port) = *std::exchange(gateway, {});
    }
    globalContext->gameReloader->ReLoginGame();
}

void BackendRpcService::AskToReconnect() {
    const std::string question = globalContext->localisation->GetTranslation("Error_NoInternetConnection") + "(" +
                                 std::to_string(networkIssueType) + ")";
    globalContext->gameReloader->AskToReconnect(question,
                                                {this, [this] {
                                                     if (globalContext->analyticsHelper)
                                                         globalContext->analyticsHelper->LogReconnectAttempt();
                                                     reconnectRoutine = StartRoutine(AttemptReconnect());
                                                 }});
}

Routine BackendRpcService::AttemptReconnect() {
    globalContext->gameReloader->ShowReconnecting(true);
    ++reconnectAttempts;
    co_await Until(&System::IsOnline, kCheckSeconds, kInternetSeconds);
    if (System::IsOnline() && rpcService) {
        rpcService->Connect(true);
        const auto isConnected = [this] { return IsConnected(); };
        co_await Until(std::ref(isConnected), 0, kConnectionSeconds);
    }
    globalContext->gameReloader->ShowReconnecting(false);
    if (IsConnected()) {
        OnReconnected();
    } else if (reconnectAttempts < MostReconnects(currentPlayerId)) {
        AskToReconnect();
    } else {
        Relogin();
    }
}

// A command that fails again here waits for the next connection. Attempts are counted on until there is an
// answer: a server may take connections and say nothing.
void BackendRpcService::OnReconnected() {
    reconnecting = false;
    std::vector<Command> commands = std::exchange(cmdsToRunOnReconnect, {});
    std::erase_if(commands, [](const Command& command) { return command->IsAbandoned(); });
    const bool isLoggedIn = globalContext->ticketService->Authorised();  // before that, the login asks by itself
    if (commands.empty() && isLoggedIn) commands.push_back(std::make_shared<PollCommand>());
    for (const Command& command : commands) ExecuteCmd(command);
}

void BackendRpcService::ForgetReconnecting() {
    if (reconnecting) globalContext->gameReloader->StopAskingToReconnect();
    if (reconnectRoutine.Running()) globalContext->gameReloader->ShowReconnecting(false);
    reconnectRoutine.Stop();
    reconnecting = reconnectRequired = false;
    reconnectAttempts = 0;
}
