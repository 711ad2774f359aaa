// What the social features ask the server.
#pragma once

#include "net/BackEndServiceCommand.h"
#include "schema/login_requests.h"
#include "schema/request_types.h"
#include "schema/social_requests.h"

using AttachFacebookCommand =
    GameServiceCommand<ReqAttachFacebookLogin, RespAttachFacebookLogin, GameRequestType::AttachFacebook>;
using GetLeaderboardCommand =
    GameServiceCommand<ReqGetLeaderboard, RespGetLeaderboard, GameRequestType::GetLeaderboard>;
using GetFriendsInfoCommand =
    GameServiceCommand<ReqGetFriendsInfo, RespGetFriendsInfo, GameRequestType::GetFacebookFriendsInfo>;
using GetProfilesCommand = GameServiceCommand<ReqGetProfiles, RespGetProfiles, GameRequestType::GetProfiles>;
using GetFriendSuggestionsCommand =
    GameServiceCommand<ReqGetFriendSuggestions, RespGetFriendSuggestions, GameRequestType::GetFriendSuggestions>;
using ProcessSocialGiftCardCommand =
    GameServiceCommand<ReqProcessSocialGiftCard, RespProcessSocialGiftCard, GameRequestType::ProcessSocialGiftCard>;
