#include <arpa/inet.h>
#include <netinet/in.h>
#include <netinet/tcp.h>
#include <openssl/err.h>
#include <openssl/ssl.h>
#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>

#include <chrono>
#include <csignal>
#include <deque>
#include <stdexcept>

#include "engine/device/Log.h"
#include "tests/net/Networks.h"

constexpr size_t kLargestRequest = 4'000'000;  // bytes; a game's have a few thousand

struct TcpServer::Tls {
    explicit Tls(const Certificate& files) : context(SSL_CTX_new(TLS_server_method())) {
        if (SSL_CTX_use_certificate_chain_file(context, files.certificate.c_str()) != 1 ||
            SSL_CTX_use_PrivateKey_file(context, files.key.c_str(), SSL_FILETYPE_PEM) != 1) {
            throw std::runtime_error("the certificate cannot be used");
        }
    }
    ~Tls() { SSL_CTX_free(context); }
    SSL_CTX* const context;
};

TcpServer::TcpServer(GameServer& server, int wantedPort, const Certificate& certificate) : server(server) {
    std::signal(SIGPIPE, SIG_IGN);
    if (!certificate.key.empty()) tls = std::make_unique<Tls>(certificate);
    sockaddr_in address{};
    address.sin_family = AF_INET;
    address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    address.sin_port = htons(static_cast<uint16_t>(wantedPort));
    socklen_t size = sizeof address;
    const int on = 1;
    listener = socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0);
    setsockopt(listener, SOL_SOCKET, SO_REUSEADDR, &on, sizeof on);
    auto* generic = reinterpret_cast<sockaddr*>(&address);
    if (listener < 0 || bind(listener, generic, size) != 0 || listen(listener, SOMAXCONN) != 0 ||
        getsockname(listener, generic, &size) != 0) {
        close(listener);
        throw std::runtime_error("the port cannot be had");
    }
    port = ntohs(address.sin_port);
    thread = std::thread([this] {
        while (!closing) {
            const int client = accept(listener, nullptr, nullptr);
            ForgetGone(false);
            if (client < 0) {  // whoever is gone has left room for the next
                std::this_thread::sleep_for(std::chrono::milliseconds(10));
                continue;
            }
            Client& here = clients.emplace_back();
            here.socket = client;
            here.thread = std::thread([this, &here] {
                try {
                    Serve(here.socket);
                } catch (const std::exception& error) {  // somebody speaks another language; the others play on
                    Log::Write(Log::Warning, std::string("a connection ends: ") + error.what());
                }
                shutdown(here.socket, SHUT_RDWR);
                here.isGone = true;
            });
        }
    });
}

TcpServer::~TcpServer() {
    closing = true;
    shutdown(listener, SHUT_RDWR);
    thread.join();
    for (const Client& client : clients) shutdown(client.socket, SHUT_RDWR);
    ForgetGone(true);
    close(listener);
}

void TcpServer::ForgetGone(bool all) {
    std::erase_if(clients, [all](Client& client) {
        if (!all && !client.isGone) return false;
        client.thread.join();
        close(client.socket);
        return true;
    });
}

void TcpServer::Serve(int client) {
    const int on = 1;
    setsockopt(client, IPPROTO_TCP, TCP_NODELAY, &on, sizeof on);
    const std::unique_ptr<SSL, void (*)(SSL*)> secure(tls ? SSL_new(tls->context) : nullptr, SSL_free);
    if (secure) {
        SSL_set_fd(secure.get(), client);
        if (SSL_accept(secure.get()) != 1) return;
    }
    const auto deliver = [&](const GameServer::Answer& answer) {
        const std::string frame = NetworkEncoder::Encode(answer.payload);
        for (size_t sent = 0; sent < frame.size();) {
            const auto left = frame.size() - sent;
            const auto more = secure ? SSL_write(secure.get(), frame.data() + sent, static_cast<int>(left))
                                     : static_cast<int>(send(client, frame.data() + sent, left, MSG_NOSIGNAL));
            if (more <= 0) return;
            sent += static_cast<size_t>(more);
        }
        server.Delivered(answer);
    };
    using Clock = std::chrono::steady_clock;
    using Milliseconds = std::chrono::milliseconds;
    // What comes is heard at once, however late the answer is: the server must know a repetition when it sees one.
    std::deque<std::pair<Clock::time_point, GameServer::Answer>> late;
    ++connections;
    NetworkDecoder decoder;
    std::string chunk(65536, '\0');
    while (!closing) {
        for (; !late.empty() && late.front().first <= Clock::now(); late.pop_front()) deliver(late.front().second);
        if (!late.empty() && !(secure && SSL_pending(secure.get()))) {
            pollfd incoming{client, POLLIN, 0};
            const auto wait = std::chrono::ceil<Milliseconds>(late.front().first - Clock::now());
            if (poll(&incoming, 1, static_cast<int>(std::max(wait, Milliseconds(0)).count())) == 0) continue;
        }
        const auto size = static_cast<int>(chunk.size());
        const auto count = secure ? SSL_read(secure.get(), chunk.data(), size)
                                  : static_cast<int>(recv(client, chunk.data(), chunk.size(), 0));
        if (count <= 0) break;
        decoder.Add({chunk.data(), static_cast<size_t>(count)});
        for (std::string payload; decoder.Next(payload);) {
            if (payload.size() > kLargestRequest) throw std::length_error("a request is too long");
            if (isSilent) continue;
            const Milliseconds delay(static_cast<int64_t>(delaySeconds * 1000));
            late.emplace_back(Clock::now() + delay, server.Handle(payload));
        }
    }
}
