// What the rules of the player's record ask the game server.
#pragma once

#include "net/BackEndServiceCommand.h"
#include "schema/land_requests.h"
#include "schema/login_requests.h"
#include "schema/request_types.h"
#include "schema/shop_requests.h"
#include "schema/tribe_requests.h"

using FreeEnergiesSyncCommand =
    GameServiceCommand<ReqFreeEnergiesSync, RespFreeEnergiesSync, GameRequestType::FreeEnergiesSync>;
using ClaimFirstTimeEmptyEnergyCommand =
    GameServiceCommand<ReqClaimFirstTimeEmptyEnergyReward, RespClaimFirstTimeEmptyEnergyReward,
                       GameRequestType::ClaimFirstTimeEmptyEnergyReward>;
using MoveLandCommand = GameServiceCommand<ReqMoveLand, RespMoveLand, GameRequestType::MoveLand>;
using ClaimFacebookRewardCommand =
    GameServiceCommand<ReqClaimFacebookReward, RespClaimFacebookReward, GameRequestType::ClaimFacebookReward>;
using PurchaseInGameLadderBundleCommand =
    GameServiceCommand<ReqPurchaseInGameLadderBundle, RespPurchaseInGameLadderBundle,
                       GameRequestType::PurchaseInGameLadderBundle>;
using JoinTribeCommand = GameServiceCommand<ReqJoinTribe, RespJoinTribe, GameRequestType::JoinTribe>;
