// Purchases to be checked, and what adverts will bring.
#pragma once

#include "net/BackEndServiceCommand.h"
#include "schema/request_types.h"
#include "schema/shop_requests.h"

using ProcessInAppPurchaseCommand =
    GameServiceCommand<ReqProcessInAppPurchase, RespProcessInAppPurchase, GameRequestType::ProcessInAppPurchase>;
using GetGainAdsCurrencySuccessesCacheCommand =
    GameServiceCommand<ReqGetGainAdsCurrencySuccessesCache, RespGetGainAdsCurrencySuccessesCache,
                       GameRequestType::GetGainAdsCurrencySuccessesCache>;
