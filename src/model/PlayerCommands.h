// What the rules of the player's record ask the game server.
#pragma once

#include "net/BackEndServiceCommand.h"
#include "schema/login_requests.h"
#include "schema/request_types.h"
#include "schema/shop_requests.h"

using FreeEnergiesSyncCommand =
    GameServiceCommand<ReqFreeEnergiesSync, RespFreeEnergiesSync, GameRequestType::FreeEnergiesSync>;
using ClaimFirstTimeEmptyEnergyCommand =
    GameServiceCommand<ReqClaimFirstTimeEmptyEnergyReward, RespClaimFirstTimeEmptyEnergyReward,
                       GameRequestType::ClaimFirstTimeEmptyEnergyReward>;
