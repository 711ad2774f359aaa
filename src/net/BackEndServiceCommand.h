// One request to the game server and what happens with its answer. A command is named where its request is described:
//
//     message ReqGetProfiles {
//         option (schema.request) = "GetProfiles";  // GameRequestType; RespGetProfiles answers it
//
//     const auto command = std::make_shared<GetProfilesCommand>();  // in a routine of the screen
//     command->request.playerIds.push_back(playerId);
//     const Shared<RespGetProfiles> response = co_await Fetch(*globalContext, command, 5);
//     if (!response) ...  // refused, lost, or it took longer than 5 seconds
//
// That is for what a screen shows: Fetch.h. What costs something, or changes the player's record, is asked by
// AskServer.h.
#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "codec/Codec.h"
#include "config/CurrencyList.h"
#include "engine/core/Callback.h"
#include "engine/core/Routine.h"
#include "schema/currency.h"
#include "schema/forward/request_types.h"

class IAuditChange;

class BackEndServiceCommand {
public:
    virtual ~BackEndServiceCommand() = default;
    virtual GameRequestType RpcType() const = 0;
    virtual const char* ServiceName() const { return "gameservice"; }  // behind the gateway
    virtual std::string BuildRequestBody() const = 0;

    // The game service calls one of these two, once.
    virtual void ReceivedResponseBodyPayload(std::string_view bytes) = 0;  // throws ParseError
    void Fail(int code = 0) {
        if (IsOver()) return;
        failed = true;
        errorCode = code;
        onFailure();
    }

    bool IsOver() const { return answered || failed; }
    bool IsAnswered() const { return answered; }
    bool IsAbandoned() const { return abandoned && !IsOver(); }  // nobody waits for the answer any more

    // Seconds until it is sent again, or given up after the fourth time. Below 1: as usual.
    int64_t waitTime = -1;
    Action onFailure;
    int errorCode = 0;   // the server's, when it has refused
    CurrencyList price;  // by PayFor: what the player has paid
    CurrencyList cards;  // that the player has at once, before the server agrees

    // Kept by the game service. What was done before the command is told with it or before it.
    int64_t auditsBefore = 0;  // the audits below this number
    std::vector<std::shared_ptr<IAuditChange>> audits;
    int64_t askedMs = 0;         // when the player asked, by the server's clock
    int64_t reqStartTime = 0;    // when the request that was answered was sent, in device UTC milliseconds
    bool awaitsItsTurn = false;  // others are asked first

protected:
    bool answered = false, failed = false;
    mutable bool abandoned = false;
};

template <class Req, class Resp, GameRequestType Type>
class GameServiceCommand : public BackEndServiceCommand {
public:
    GameRequestType RpcType() const override { return Type; }
    std::string BuildRequestBody() const override { return protobuf::MessageWriter::ToBytes(request); }
    void ReceivedResponseBodyPayload(std::string_view bytes) override {
        response = protobuf::MessageReader::Read<Resp>(bytes);
        answered = true;
        onResponse(response);
    }

    struct Arrival {
        const GameServiceCommand* command;
        double end;
        static bool IsDue(void* data) {
            const auto& arrival = *static_cast<Arrival*>(data);
            return arrival.command->IsOver() || Routines::Now() >= arrival.end;
        }
        bool Suspend(RoutineState& self) {
            end += Routines::Now();
            return !IsDue(this) && self.Sleep(0, IsDue, this);
        }
        Shared<Resp> Result(RoutineState&) const {
            command->abandoned = !command->IsOver() && !command->onResponse;
            return command->response;
        }
    };
    Arrival Reply(double seconds) const { return {this, seconds}; }

    Req request;
    Shared<Resp> response;  // empty until it has come
    Callback<const Shared<Resp>&> onResponse;
};

// For the service that knows who is who and gives out tickets.
template <class Req, class Resp, GameRequestType Type>
class IdentityServiceCommand final : public GameServiceCommand<Req, Resp, Type> {
public:
    const char* ServiceName() const override { return "identityservice"; }
};
