// What the mini games ask the game server.
#pragma once

#include "net/BackEndServiceCommand.h"
#include "schema/mini_game_requests.h"
#include "schema/request_types.h"

using RedeemMiniGameTicketCommand =
    GameServiceCommand<ReqRedeemMiniGameTicket, RespRedeemMiniGameTicket, GameRequestType::RedeemMiniGameTicket>;
using PlayMiniGameCommand = GameServiceCommand<ReqPlayMiniGame, RespPlayMiniGame, GameRequestType::PlayMiniGame>;
using ClaimMiniGameReward =
    GameServiceCommand<ReqClaimMiniGameReward, RespClaimMiniGameReward, GameRequestType::ClaimMiniGameReward>;
