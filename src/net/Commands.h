// What the connection itself asks the game server.
#pragma once

#include "net/BackEndServiceCommand.h"
#include "schema/request_types.h"

// Has nothing to say: it carries audits, and brings what every answer brings.
class PollCommand final : public BackEndServiceCommand {
public:
    GameRequestType RpcType() const override { return GameRequestType::Poll; }
    std::string BuildRequestBody() const override { return {}; }
    void ReceivedResponseBodyPayload(std::string_view) override {
        answered = true;
        onResponse();
    }
    Action onResponse;
};
