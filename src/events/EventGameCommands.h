// The moves of the event games that only the server may decide.
#pragma once

#include "net/BackEndServiceCommand.h"
#include "schema/event_requests.h"
#include "schema/request_types.h"

using PlayScratchCardCommand =
    GameServiceCommand<ReqPlayScratchCard, RespPlayScratchCard, GameRequestType::PlayScratchCard>;
using CallBingoCommand = GameServiceCommand<ReqCallBingo, RespCallBingo, GameRequestType::CallBingo>;
using PlayPickMetaCommand = GameServiceCommand<ReqPlayPickMeta, RespPlayPickMeta, GameRequestType::PlayPickMeta>;
using GetMetaProgressCommand =
    GameServiceCommand<ReqGetMetaProgress, RespGetMetaProgress, GameRequestType::GetMetaProgress>;
using PlayPlatformMetaGameCommand =
    GameServiceCommand<ReqPlayPlatformMetaGame, RespPlayPlatformMetaGame, GameRequestType::PlayPlatformMetaGame>;
using StartPickShufflePacketMetaGameCommand =
    GameServiceCommand<ReqStartPickShufflePacketMetaGame, RespStartPickShufflePacketMetaGame,
                       GameRequestType::StartPickShufflePacketMetaGame>;
using StartEasterBunnyMetaGameCommand =
    GameServiceCommand<ReqStartEasterBunnyMeta, RespStartEasterBunnyMeta, GameRequestType::StartEasterBunnyMeta>;
using PlayEasterBunnyMetaGameCommand =
    GameServiceCommand<ReqPlayEasterBunnyMeta, RespPlayEasterBunnyMeta, GameRequestType::PlayEasterBunnyMeta>;
using PickBoxDealOrNoDealMetaGameCommand = GameServiceCommand<ReqPickBoxDealOrNoDealMeta, RespPickBoxDealOrNoDealMeta,
                                                              GameRequestType::PickBoxDealOrNoDealMeta>;
using AcceptOfferDealOrNoDealMetaGameCommand =
    GameServiceCommand<ReqAcceptOfferDealOrNoDealMeta, RespAcceptOfferDealOrNoDealMeta,
                       GameRequestType::AcceptOfferDealOrNoDealMeta>;
using CheckBoxValueDealOrNoDealMetaGameCommand =
    GameServiceCommand<ReqCheckBoxValueDealOrNoDealMeta, RespCheckBoxValueDealOrNoDealMeta,
                       GameRequestType::CheckBoxValueDealOrNoDealMeta>;
