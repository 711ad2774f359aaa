// Friends in the social network: all of them play.
#include "offline/Answers.h"
#include "offline/InventedPlayers.h"
#include "schema/friends.h"
#include "schema/social_requests.h"

static Shared<RespGetFriendsInfo> AnswerFriendsInfo(const ReqGetFriendsInfo& request, OfflineGame& game) {
    auto response = protobuf::Make<RespGetFriendsInfo>();
    for (const auto& facebookId : request.facebookFriendIds) {
        Shared<PlayerInfoTO> known = FindPlayer(game, "friend-" + facebookId.str());
        known->linkedFacebookId = facebookId;
        response->leaderboard.Ensure().players.Add(known);
    }
    return response;
}
OFFLINE_ANSWER(GetFacebookFriendsInfo, AnswerFriendsInfo)
