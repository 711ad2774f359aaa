// The quests that follow a finished one.
#pragma once

#include "net/BackEndServiceCommand.h"
#include "schema/board_requests.h"
#include "schema/request_types.h"

using GetQuestsCommand = GameServiceCommand<ReqGetQuests, RespGetQuests, GameRequestType::GetQuests>;
