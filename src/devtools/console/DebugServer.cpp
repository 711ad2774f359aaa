#include "devtools/console/DebugServer.h"

#include "app/GameLogger.h"

namespace {
std::string& Address() {
    static auto& server = *new std::string;
    return server;
}
}  // namespace

void DebugServer::Choose(const std::string& host, int port) {
    Address() = "http://" + host + ":" + std::to_string(port) + "/debug/";
}

std::string DebugServer::AddressOf(const std::string& endpoint, const Http::Form& values) {
    const std::string query = Http::Query(values);
    return Address() + endpoint + (query.empty() ? "" : "?" + query);
}

Routine DebugServer::Send(std::string endpoint, Http::Form values) {
    HttpRequest request(AddressOf(endpoint, values));
    request.Send();
    const HttpResult result = co_await request;
    if (result == HttpResult::Success) {
        GameLogger::Log("Success");
    } else if (result == HttpResult::ProtocolError) {
        GameLogger::Log("Error sending debug command: " + std::to_string(request.Status()));
    } else {
        GameLogger::Log("Error sending debug command: " + request.Error());
    }
}
