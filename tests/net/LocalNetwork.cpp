#include "engine/core/Routine.h"
#include "tests/net/Networks.h"

struct LocalNetwork::Line {
    NetworkClient::Events events;
    NetworkDecoder decoder;
    bool isOpen = true;
};

class LocalNetwork::Link final : public NetworkLink {
public:
    Link(LocalNetwork& network, std::shared_ptr<Line> line) : network(network), line(std::move(line)) {}
    ~Link() override { line->isOpen = false; }
    void Send(std::string bytes) override {
        if (line->isOpen) network.Receive(line, bytes);
    }

private:
    LocalNetwork& network;
    const std::shared_ptr<Line> line;
};

LocalNetwork::LocalNetwork(GameServer& server) : server(&server) {
    NetworkClient::SetLinks([this](const NetworkConfig&, const NetworkClient::Events& events) {
        const auto line = std::make_shared<Line>(Line{events});
        ++connections;
        if (refuses) {
            events.Failed(ConnectingFailure::TimeOut, "refused");
        } else {
            events.Connected();
            lines.push_back(line);
        }
        return std::make_unique<Link>(*this, line);
    });
}
LocalNetwork::~LocalNetwork() {
    NetworkClient::SetLinks({});
}

void LocalNetwork::Receive(const std::shared_ptr<Line>& line, const std::string& bytes) {
    const auto breakOff = [](Line& broken) {
        if (std::exchange(broken.isOpen, false)) broken.events.Ended({});
    };
    if (losesRequest && losesRequest(bytes)) return breakOff(*line);
    line->decoder.Add(bytes);
    for (std::string payload; line->decoder.Next(payload);) {
        const GameServer::Answer answer = server->Handle(payload);
        const std::string frame = NetworkEncoder::Encode(answer.payload);
        const std::vector<Delivery> deliveries = fate ? fate(frame) : std::vector<Delivery>{{frame}};
        for (const Delivery& delivery : deliveries) {
            dues.push_back({Routines::Now() + delivery.delaySeconds, line, [=, this](Line& open) {
                                bytesToClients += delivery.bytes.size();
                                if (!delivery.bytes.empty()) open.events.Received(delivery.bytes);
                                if (delivery.bytes == frame) server->Delivered(answer);
                                if (delivery.breaksOff) breakOff(open);
                            }});
        }
    }
}

void LocalNetwork::Advance() {
    std::erase_if(lines, [](const auto& line) { return !line->isOpen; });
    std::vector<Due> now;
    std::erase_if(dues, [&](Due& due) {
        if (due.time >= Routines::Now()) return false;  // no answer comes in the frame that asks
        now.push_back(std::move(due));
        return true;
    });
    for (const Due& due : now) {
        if (due.line->isOpen) due.happen(*due.line);
    }
}

void LocalNetwork::BreakAll() {
    for (const auto& line : lines) {
        if (std::exchange(line->isOpen, false)) line->events.Ended({});
    }
}
