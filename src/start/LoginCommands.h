// What the login asks the server.
#pragma once

#include "net/BackEndServiceCommand.h"
#include "schema/login_requests.h"
#include "schema/request_types.h"
#include "schema/shop_requests.h"

using LoginCommand = IdentityServiceCommand<ReqLogin, RespLogin, GameRequestType::Login>;
using SyncCommand = GameServiceCommand<ReqSync, RespSync, GameRequestType::Sync>;
using ClaimCouponCommand = GameServiceCommand<ReqClaimCoupon, RespClaimCoupon, GameRequestType::ClaimCoupon>;
using GetLatestConfigCommand =
    GameServiceCommand<ReqGetLatestConfig, RespGetLatestConfig, GameRequestType::GetLatestConfig>;
