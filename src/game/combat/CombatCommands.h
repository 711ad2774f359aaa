// Whom to attack and to raid, and what comes of it.
#pragma once

#include "net/BackEndServiceCommand.h"
#include "schema/combat_requests.h"
#include "schema/request_types.h"
#include "schema/social_requests.h"

using AttackPlayerCommand = GameServiceCommand<ReqAttackPlayer, RespAttackPlayer, GameRequestType::AttackPlayer>;
using GetPlayerLandCommand = GameServiceCommand<ReqGetPlayerLand, RespGetPlayerLand, GameRequestType::GetPlayerLand>;
using RaidCommand = GameServiceCommand<ReqRaidPlayer, RespRaidPlayer, GameRequestType::Raid>;
