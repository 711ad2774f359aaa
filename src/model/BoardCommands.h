// What the merge board will get: the server draws it ahead.
#pragma once

#include "net/BackEndServiceCommand.h"
#include "schema/board_requests.h"
#include "schema/request_types.h"

using GetGeneratorCache =
    GameServiceCommand<ReqGetGeneratorCache, RespGetGeneratorCache, GameRequestType::GetGeneratorCache>;
using GetMergeItemGenerationCacheCommand =
    GameServiceCommand<ReqGetMergeItemGenerationCache, RespGetMergeItemGenerationCache,
                       GameRequestType::GetMergeItemGenerationCache>;
using PackRewardItemsToCrateCommand =
    GameServiceCommand<ReqPackRewardItemsToCrate, RespPackRewardItemsToCrate, GameRequestType::PackRewardItemsToCrate>;
