// A lasting connection to a server that carries frames, plain or with TLS.
//
//     NetworkClient client(config, *this);   // a ConnectionListener
//     client.ConnectAsync(false);            // the main host, then the backup: OnConnected or OnConnectingFailure
//     client.SendAsync(payload);             // each answer is an OnReceived
//
// Nothing here waits for the network. What happens is told on the main thread, at the start of a frame and in its
// order; what a closed or replaced connection still had to tell is dropped. A listener may close, reconnect or destroy
// the client in any of its operations.
#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <string_view>

#include "engine/core/Ref.h"
#include "engine/net/Frames.h"

struct NetworkConfig {
    std::string host = "localhost", backupHost = "localhost";  // without another host the same one is tried twice
    int port = 8000;
    bool useSsl = false;
    int frameLengthSize = 4;
    int inBufferSize = 10000;
    int maxUdpDatagramSize = 508;
    int sendTimeout = 500, receiveTimeout = 500;  // milliseconds
    bool autoReconnecting = true;
    int64_t maxAutoReconnectingMillsecs = 180000;
    bool tcpNoDelay = true;
    int tcpSendTimeoutSeconds = 1000, tcpConnectingTimeoutSeconds = 10;
    bool tcpKeepAlive = true;
};

enum class NetworkState : uint8_t { NotConnected, Connecting, Connected, Closed };
enum class ConnectingFailure : uint8_t {
    TimeOut,
    SSLFailed
};  // neither host was reached, or one was not to be trusted

class ConnectionListener {
public:
    virtual void OnConnectingFailure(ConnectingFailure failure) = 0;
    virtual void OnConnected() = 0;
    virtual void OnDisconnected() = 0;                          // after OnConnected, once
    virtual void OnReceived(const std::string& payload) = 0;    // an empty one also when the server says good-bye
    virtual void OnReceiveError(const std::string& error) = 0;  // then it is closed: OnDisconnected follows

protected:
    ~ConnectionListener() = default;
};

// A connection that moves the bytes. Destroying it closes it.
class NetworkLink {
public:
    virtual ~NetworkLink() = default;
    virtual void Send(std::string bytes) = 0;
};

class NetworkClient : public Tracked {
public:
    NetworkClient(const NetworkConfig& config, ConnectionListener& listener) : config(config), listener(listener) {}
    ~NetworkClient() override { Detach(); }
    NetworkClient(const NetworkClient&) = delete;

    void ConnectAsync(bool force);             // unless forced, only if there is no connection yet
    void Close(bool invokeCallback);           // OnDisconnected comes within the call, if at all
    void SendAsync(std::string_view payload);  // dropped when there is no connection
    NetworkState GetNetworkState() const { return state; }
    bool IsConnected() const { return state == NetworkState::Connected; }

    // What a link has to tell, from any thread: Connected or Failed first, then what it receives, then its end.
    class Events {
    public:
        void Connected() const;
        void Failed(ConnectingFailure failure, std::string error) const;
        void Received(std::string bytes) const;
        void Ended(std::string error) const;  // empty: the server has closed the connection

    private:
        friend class NetworkClient;
        struct Target {
            NetworkClient* client;  // the main thread's; none once the link is closed
        };
        template <class Event>
        void Post(Event event) const;
        std::shared_ptr<Target> target;
    };

    // For tests: links that need no network. Empty: the real ones.
    using MakeLink = std::function<std::unique_ptr<NetworkLink>(const NetworkConfig&, const Events&)>;
    static void SetLinks(MakeLink make);

private:
    void Detach();
    void Receive(const std::string& bytes);
    void End(const std::string& error);

    const NetworkConfig config;
    ConnectionListener& listener;
    NetworkState state = NetworkState::NotConnected;
    std::unique_ptr<NetworkLink> link;
    std::shared_ptr<Events::Target> target;
    NetworkDecoder decoder;
    bool hasToldFailure = false;
};
