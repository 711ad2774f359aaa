// The commands of the game service, one per request type.
#pragma once

#include "net/BackEndServiceCommand.h"
#include "schema/request_types.h"
#include "schema/spin.h"

class SpinCommand : public GameServiceCommand<ReqSpin, RespSpin, GameRequestType::Spin> {
public:
    explicit SpinCommand(int numOfSpins) { request.numOfSpins = numOfSpins; }
};
