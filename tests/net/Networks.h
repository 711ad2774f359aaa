// Ways from a client to the game server, and what can happen on them.
#pragma once

#include <atomic>
#include <functional>
#include <list>
#include <memory>
#include <string>
#include <thread>
#include <vector>

#include "engine/net/NetworkClient.h"
#include "tests/net/GameServer.h"

// What becomes of a frame on its way to the client. Without one it arrives whole and at once.
struct Delivery {
    std::string bytes;
    double delaySeconds = 0;
    bool breaksOff = false;  // and then the connection is gone
};
using Fate = std::function<std::vector<Delivery>(const std::string& frame)>;

// A network in this process: nothing waits, and time is the game's. Each frame it brings what is due. It takes the
// place of the real one for as long as it lives.
class LocalNetwork {
public:
    explicit LocalNetwork(GameServer& server);
    ~LocalNetwork();

    void Advance();  // once a frame
    void BreakAll();

    GameServer* server;
    Fate fate;
    std::function<bool(const std::string& frame)> losesRequest;  // the connection breaks before it has arrived
    bool refuses = false;                                        // nobody listens
    int connections = 0;
    size_t bytesToClients = 0;

private:
    struct Line;
    class Link;
    struct Due {
        double time;
        std::shared_ptr<Line> line;
        std::function<void(Line&)> happen;
    };
    void Receive(const std::shared_ptr<Line>& line, const std::string& bytes);

    std::vector<std::shared_ptr<Line>> lines;
    std::vector<Due> dues;
};

// The server behind a real port of this machine.
class TcpServer {
public:
    struct Certificate {  // files; without them it speaks plainly
        std::string certificate, key;
    };
    explicit TcpServer(GameServer& server, int port = 0, const Certificate& certificate = {});
    ~TcpServer();
    int Port() const { return port; }

    std::atomic<bool> isSilent = false;
    std::atomic<double> delaySeconds = 0;  // before each answer

private:
    struct Tls;
    struct Client {
        int socket = -1;
        std::atomic<bool> isGone = false;
        std::thread thread;
    };
    void Serve(int client);
    void ForgetGone(bool all);

    GameServer& server;
    int listener = -1, port = 0;
    std::unique_ptr<Tls> tls;
    std::list<Client> clients;  // the accepting thread's
    std::atomic<bool> closing = false;
    std::atomic<int> connections = 0;
    std::thread thread;
};
