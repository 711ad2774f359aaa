#include "tests/device/TestServer.h"

#include <arpa/inet.h>
#include <netinet/in.h>
#include <sys/socket.h>
#include <unistd.h>

#include <stdexcept>

TestServer::TestServer(bool ipv6, int wantedPort) : ipv6(ipv6) {
    sockaddr_in6 six{};
    six.sin6_family = AF_INET6;
    six.sin6_addr = in6addr_loopback;
    sockaddr_in four{};
    four.sin_family = AF_INET;
    four.sin_port = htons(static_cast<uint16_t>(wantedPort));
    four.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    auto* address = ipv6 ? reinterpret_cast<sockaddr*>(&six) : reinterpret_cast<sockaddr*>(&four);
    socklen_t size = ipv6 ? sizeof six : sizeof four;
    listener = socket(address->sa_family, SOCK_STREAM | SOCK_CLOEXEC, 0);
    const int on = 1;
    setsockopt(listener, SOL_SOCKET, SO_REUSEADDR, &on, sizeof on);
    if (listener < 0 || bind(listener, address, size) != 0 || listen(listener, 16) != 0 ||
        getsockname(listener, address, &size) != 0) {
        close(listener);
        throw std::runtime_error("port " + std::to_string(wantedPort) + " is taken");
    }
    port = ntohs(ipv6 ? six.sin6_port : four.sin_port);
    thread = std::thread([this] {
        for (int client; (client = accept(listener, nullptr, nullptr)) >= 0;) {
            clients.emplace_back([this, client] { Serve(client); });
        }
    });
}

TestServer::~TestServer() {
    shutdown(listener, SHUT_RDWR);
    thread.join();
    for (std::thread& client : clients) client.join();
    close(listener);
}

void TestServer::On(const std::string& path, Answer answer) {
    std::lock_guard guard(lock);
    answers[path] = std::move(answer);
}
void TestServer::On(const std::string& path, const std::string& status, const std::string& body) {
    On(path, [=](const std::string&, const Send& send) {
        send("HTTP/1.1 " + status + "\r\nContent-Length: " + std::to_string(body.size()) + "\r\n\r\n" + body);
    });
}
void TestServer::OnOthers(Answer answer) {
    std::lock_guard guard(lock);
    otherAnswer = std::move(answer);
}
std::string TestServer::Url(const std::string& path) const {
    return (ipv6 ? "http://[::1]:" : "http://127.0.0.1:") + std::to_string(port) + path;
}

void TestServer::Serve(int client) {
    std::string request;
    char bytes[4096];
    const auto isWhole = [&request] {
        const size_t end = request.find("\r\n\r\n"), length = request.find("Content-Length: ");
        if (end == request.npos) return false;
        return length == request.npos || request.size() >= end + 4 + std::stoul(request.substr(length + 16));
    };
    while (!isWhole()) {
        const ssize_t count = recv(client, bytes, sizeof bytes, 0);
        if (count <= 0) break;
        request.append(bytes, static_cast<size_t>(count));
    }
    const size_t start = request.find(' ') + 1;
    Answer answer;
    {
        std::lock_guard guard(lock);
        const auto found = answers.find(request.substr(start, request.find(' ', start) - start));
        answer = found != answers.end() ? found->second : otherAnswer;
    }
    if (answer) {
        answer(request, [client](const std::string& part) {
            return send(client, part.data(), part.size(), MSG_NOSIGNAL) == static_cast<ssize_t>(part.size());
        });
    }
    close(client);
}
