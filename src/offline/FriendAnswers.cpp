// Friends: those of the social network all play, and whoever is asked accepts after a while.
#include "engine/core/Contains.h"
#include "engine/device/Random.h"
#include "offline/Audits.h"
#include "offline/InventedPlayers.h"
#include "offline/Replies.h"
#include "offline/Unanswered.h"
#include "schema/friends.h"
#include "schema/model_types.h"
#include "schema/social_audits.h"
#include "schema/social_requests.h"

static Shared<RespGetFriendsInfo> AnswerFriendsInfo(const ReqGetFriendsInfo& request, OfflineGame& game) {
    auto response = protobuf::Make<RespGetFriendsInfo>();
    for (const auto& facebookId : request.facebookFriendIds) {
        Shared<PlayerInfoTO> known = FindPlayer(game, "friend-" + facebookId);
        known->linkedFacebookId = facebookId;
        response->leaderboard.Ensure().players.Add(known);
    }
    return response;
}
OFFLINE_ANSWER(GetFacebookFriendsInfo, AnswerFriendsInfo)

static LaterNotification Acceptance(const protobuf::Str& playerId, FriendMessageType type) {
    return [playerId, type](OfflineGame& game) { return FriendMessage(game, type, FindPlayer(game, playerId)); };
}

// A friend who has been invited to the game twice comes once.
static bool WillCome(const protobuf::Str& guestId, OfflineGame& game) {
    return !Contains(std::as_const(game.player).social->friendsInvited, guestId) &&
           !IsUnanswered(game, FriendMessageType::AcceptFacebookFriendRequest, guestId);
}

static void OnInvites(const SendInvitesAudit& invites, OfflineGame& game) {
    for (const protobuf::Str& id : invites.playerIds) {
        TellSurely(game, Random::Between(4, 12), Acceptance(id, FriendMessageType::AcceptFriendRequest));
    }
    for (const protobuf::Str& id : invites.facebookIds) {
        const protobuf::Str guestId = "friend-" + id;
        if (!WillCome(guestId, game)) continue;
        TellSurely(game, Random::Between(30, 90), Acceptance(guestId, FriendMessageType::AcceptFacebookFriendRequest));
    }
}
OFFLINE_AUDIT(SendInvites, OnInvites)
