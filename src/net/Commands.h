// Commands that are not named in the schema, as the others are.
#pragma once

#include "net/BackEndServiceCommand.h"
#include "schema/login_requests.h"
#include "schema/request_types.h"

using LoginCommand = IdentityServiceCommand<ReqLogin, RespLogin, GameRequestType::Login>;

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
