// What tribes ask the game server.
#pragma once

#include "net/BackEndServiceCommand.h"
#include "schema/request_types.h"
#include "schema/tribe_requests.h"

using CreateTribeCommand = GameServiceCommand<ReqCreateTribe, RespCreateTribe, GameRequestType::CreateTribe>;
using GetOrSearchTribesCommand =
    GameServiceCommand<ReqGetOrSearchTribes, RespGetOrSearchTribes, GameRequestType::GetOrSearchTribes>;
using GetTribeUpdateCommand =
    GameServiceCommand<ReqGetTribeUpdate, RespGetTribeUpdate, GameRequestType::GetTribeUpdate>;
using ProcessTribeDonateCardMessageCommand =
    GameServiceCommand<ReqProcessTribeDonateCardMessage, RespProcessTribeDonateCardMessage,
                       GameRequestType::ProcessTribeDonateCardMessage>;
using TribeSendChatMessageCommand =
    GameServiceCommand<ReqTribeSendChatMessage, RespTribeSendChatMessage, GameRequestType::TribeSendChatMessage>;
