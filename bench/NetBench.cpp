// The connection to the game server: how fast it answers, and that an idle client stays as small as it is.
#include <malloc.h>

#include "Bench.h"
#include "devtools/console/ConsoleLog.h"
#include "net/AuditChange.h"
#include "schema/player_audits.h"
#include "tests/net/NetClient.h"

namespace {

void RoundTrips() {
    constexpr int kRequests = 5000;
    NetClient client("net-bench");
    GameServer server;
    const TcpServer tcp(server);
    client.Context().buildConfig->netConfig.port = tcp.Port();
    if (!client.Start()) throw std::runtime_error("no login");
    const double spent = Milliseconds([&] {
        for (int i = 0; i < kRequests; ++i) {
            const auto poll = std::make_shared<PollCommand>();
            client.Service().ExecuteCmd(poll);
            while (!poll->IsOver()) client.Step(1e-5);
        }
    });
    Report("net.round_trips", kRequests / spent * 1000, "1/s");
}

size_t HeapInUse() {
    ConsoleLog::Instance().Clear();  // it keeps the latest lines
    const struct mallinfo2 heap = mallinfo2();
    return heap.uordblks + heap.hblkhd;
}

void IdleHour() {
    constexpr double kStep = 0.1, kBetweenActs = 20;
    NetClient client("idle-bench");
    GameServer server;
    LocalNetwork network(server);
    client.network = &network;
    if (!client.Start()) throw std::runtime_error("no login");
    const auto idle = [&](double seconds) {
        for (double time = 0; time < seconds; time += kBetweenActs) {
            client.Service().QueueAuditChange(std::make_shared<SaveLanguageAuditChange>());
            client.StepUntil([] { return false; }, kBetweenActs, kStep);
        }
    };
    idle(600);
    const size_t before = HeapInUse();
    const int requests = server.requests;
    idle(3600);
    const double growth = static_cast<double>(HeapInUse()) - static_cast<double>(before);
    Report("net.polls_in_an_hour", server.requests - requests, "count");
    Report("net.growth_in_an_hour", std::max(growth, 0.0) / 1000, "kB", 16);
}

const BenchGroup net("net", [] {
    RoundTrips();
    IdleHour();
});

}  // namespace
