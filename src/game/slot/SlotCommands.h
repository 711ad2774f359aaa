// What the slot machine asks the game server.
#pragma once

#include "net/BackEndServiceCommand.h"
#include "schema/request_types.h"
#include "schema/spin.h"

using SpinCommand = GameServiceCommand<ReqSpin, RespSpin, GameRequestType::Spin>;
using SpinnerCommand = GameServiceCommand<ReqSpinWheel, RespSpinWheel, GameRequestType::SpinWheel>;
