// One request to the game server and what happens with its answer. A feature makes a command, adds its callbacks and
// gives it to the game service:
//
//     auto command = std::make_shared<SpinCommand>(bet);
//     command->onResponse = [...](RespSpin& response) { ... };
//     globalContext->gameRpcService->ExecuteCmd(command);
#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "codec/Codec.h"
#include "engine/core/Callback.h"
#include "engine/core/Routine.h"
#include "schema/headers.h"

class BackEndServiceCommand {
public:
    virtual ~BackEndServiceCommand() = default;
    virtual GameRequestType RpcType() const = 0;
    virtual std::string BuildRequestBody() const = 0;
    virtual void ReceivedResponseBodyPayload(std::string_view bytes) = 0;  // throws ParseError

    Action onFailure;
    bool failed = false;
};

template <class Req, class Resp, GameRequestType Type>
class GameServiceCommand : public BackEndServiceCommand {
public:
    GameRequestType RpcType() const override { return Type; }
    std::string BuildRequestBody() const override { return protobuf::MessageWriter::ToBytes(request); }
    void ReceivedResponseBodyPayload(std::string_view bytes) override {
        response = protobuf::MessageReader::Read<Resp>(bytes);
        onResponse(response);
    }

    // co_await command->Reply(5): the response; none after a failure, or when it takes longer.
    struct Arrival {
        const GameServiceCommand* command;
        double end;
        static bool IsOver(void* data) {
            const auto& arrival = *static_cast<Arrival*>(data);
            return arrival.command->response || arrival.command->failed || Routines::Now() >= arrival.end;
        }
        bool Suspend(RoutineState& self) {
            end += Routines::Now();
            return !IsOver(this) && self.Sleep(0, IsOver, this);
        }
        Shared<Resp> Result(RoutineState&) const { return command->response; }
    };
    Arrival Reply(double seconds) const { return {this, seconds}; }

    Req request;
    Shared<Resp> response;
    Callback<const Shared<Resp>&> onResponse;
};
