// What the lucky wheel asks the game server.
#pragma once

#include "net/BackEndServiceCommand.h"
#include "schema/request_types.h"
#include "schema/spin.h"

using SpinnerCommand = GameServiceCommand<ReqSpinWheel, RespSpinWheel, GameRequestType::SpinWheel>;
