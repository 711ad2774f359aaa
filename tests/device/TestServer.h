// A small HTTP server on this machine whose answers a test writes down by path, broken ones included.
#pragma once

#include <functional>
#include <map>
#include <mutex>
#include <string>
#include <thread>
#include <vector>

class TestServer {
public:
    using Send = std::function<bool(const std::string&)>;  // false: the client has gone
    using Answer = std::function<void(const std::string& request, const Send& send)>;

    explicit TestServer(bool ipv6 = false, int port = 0);  // 0: any that is free
    ~TestServer();

    void On(const std::string& path, Answer answer);
    void On(const std::string& path, const std::string& status, const std::string& body);
    void OnOthers(Answer answer);  // for all other paths
    std::string Url(const std::string& path) const;
    int Port() const { return port; }

private:
    void Serve(int client);

    int listener = -1, port = 0;
    const bool ipv6;
    std::mutex lock;
    std::map<std::string, Answer> answers;
    Answer otherAnswer;
    std::vector<std::thread> clients;  // the accepting thread's, until it has ended
    std::thread thread;
};
