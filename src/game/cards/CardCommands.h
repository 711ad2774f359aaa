// What comes out of a chest, and what a wild card becomes.
#pragma once

#include "net/BackEndServiceCommand.h"
#include "schema/land_requests.h"
#include "schema/request_types.h"

using OpenChestCommand = GameServiceCommand<ReqOpenChest, RespOpenChest, GameRequestType::OpenChest>;
using TradeInWildCardCommand =
    GameServiceCommand<ReqTradeInWildCard, RespTradeInWildCard, GameRequestType::TradeInWildCard>;
