// What the server is asked about events.
#pragma once

#include "net/BackEndServiceCommand.h"
#include "schema/event_requests.h"
#include "schema/request_types.h"

using GetMetaInfosCommand = GameServiceCommand<ReqGetMetaInfos, RespGetMetaInfos, GameRequestType::GetMetaInfos>;
