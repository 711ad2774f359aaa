#include "engine/net/NetworkClient.h"

#include "engine/device/Log.h"
#include "engine/device/Threads.h"
#include "engine/net/TcpLink.h"

namespace {
NetworkClient::MakeLink& links() {
    static NetworkClient::MakeLink make;
    return make;
}
}  // namespace

void NetworkClient::SetLinks(MakeLink make) {
    links() = std::move(make);
}

template <class Event>
void NetworkClient::Events::Post(Event event) const {
    MainThread::Post([target = target, event = std::move(event)] {
        if (target->client) event(*target->client);
    });
}
void NetworkClient::Events::Connected() const {
    Post([](NetworkClient& client) {
        client.state = NetworkState::Connected;
        client.hasToldFailure = false;
        client.listener.OnConnected();
    });
}
void NetworkClient::Events::Failed(ConnectingFailure failure, std::string error) const {
    Post([failure, error = std::move(error)](NetworkClient& client) {
        if (!std::exchange(client.hasToldFailure, true)) {  // the next attempts will say the same
            Log::Write(Log::Info, "no connection to " + client.config.host + ": " + error);
        }
        client.Detach();
        client.listener.OnConnectingFailure(failure);
    });
}
void NetworkClient::Events::Received(std::string bytes) const {
    Post([bytes = std::move(bytes)](NetworkClient& client) { client.Receive(bytes); });
}
void NetworkClient::Events::Ended(std::string error) const {
    Post([error = std::move(error)](NetworkClient& client) { client.End(error); });
}

void NetworkClient::ConnectAsync(bool force) {
    if (link && !force) return;
    Detach();
    state = NetworkState::Connecting;
    target = std::make_shared<Events::Target>(Events::Target{this});
    Events events;
    events.target = target;
    link = links() ? links()(config, events) : MakeTcpLink(config, events);
}

void NetworkClient::Detach() {
    if (target) target->client = nullptr;
    target.reset();
    link.reset();
    decoder.Clear();
    if (state != NetworkState::NotConnected) state = NetworkState::Closed;
}

void NetworkClient::Close(bool invokeCallback) {
    Detach();
    if (invokeCallback) listener.OnDisconnected();
}

void NetworkClient::SendAsync(std::string_view payload) {
    if (IsConnected()) link->Send(NetworkEncoder::Encode(payload));
}

void NetworkClient::Receive(const std::string& bytes) {
    const std::shared_ptr<Events::Target> here = target;  // the listener may close the connection or destroy the client
    decoder.Add(bytes);
    try {
        for (std::string payload; here->client && decoder.Next(payload);) listener.OnReceived(payload);
    } catch (const std::length_error& error) {
        End(error.what());
    }
}

void NetworkClient::End(const std::string& error) {
    const std::shared_ptr<Events::Target> here = target;
    if (!error.empty() || decoder.IsInsideFrame()) {
        listener.OnReceiveError(error.empty() ? "the connection broke off" : error);
    } else {
        listener.OnReceived({});
    }
    if (here->client) Close(true);
}
