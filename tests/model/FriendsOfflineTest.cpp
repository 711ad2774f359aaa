// Whom the player asks to be friends accepts, and stands in the server's own record then.
#include <set>

#include "offline/Audits.h"
#include "offline/Replies.h"
#include "offline/Unanswered.h"
#include "schema/friends.h"
#include "schema/notifications.h"
#include "schema/profiles.h"
#include "schema/social_audits.h"
#include "schema/social_requests.h"
#include "tests/model/OfflineAnswers.h"

namespace {

struct FriendsOfflineTest : OfflineAnswers {
    FriendsOfflineTest() : OfflineAnswers("{}", R"({"coreInfo": {}, "gameData": {}, "social": {}})") {}
    std::string AcceptedWithin(int seconds) {
        OfflineGame game{*config, *player, memory, kNowMs + seconds * 1000, isClientsRecord};
        std::string who;
        for (const auto& news : TakeDueNotifications(game)) {
            who += news->friendMessageNotificationTO->fromInfo->playerId.str() + " ";
        }
        return who;
    }
};

TEST_F(FriendsOfflineTest, WhoIsAskedAcceptsAfterAWhile) {
    for (const bool isClients : {true, false}) {
        isClientsRecord = isClients;
        OfflineGame game{*config, *player, memory, kNowMs, isClientsRecord};
        TakeAudit(GameAuditChangeType::SendInvites,
                  protobuf::MessageWriter::ToBytes(*FromJson<SendInvitesAudit>(R"({"playerIds": ["anna"]})")), game);
        EXPECT_EQ(AcceptedWithin(1), "");
        EXPECT_EQ(AcceptedWithin(60), "anna ");
        EXPECT_EQ(AcceptedWithin(120), "");
        EXPECT_EQ(player->social->friends.size(), isClients ? 0u : 1u);  // the client adds them to its own record
    }
}

TEST_F(FriendsOfflineTest, WhoWasAskedAcceptsOnceThoughTheGameWasClosedBefore) {
    OfflineGame game{*config, *player, memory, kNowMs};
    const auto invites = FromJson<SendInvitesAudit>(R"({"playerIds": ["anna", "ben"], "facebookIds": ["7", "8"]})");
    TakeAudit(GameAuditChangeType::SendInvites, protobuf::MessageWriter::ToBytes(*invites), game);
    const std::string stored = memory.Store();
    std::set<std::string> told;
    for (const auto& news : TellUnanswered(game)) told.insert(news->notificationId.str());
    EXPECT_EQ(told.size(), 4u) << "told by a new login in the same session";
    OfflineGame later{*config, *player, memory, kNowMs + 60'000};
    for (const auto& news : TakeDueNotifications(later)) {
        EXPECT_TRUE(told.contains(news->notificationId.str())) << "the client hears each once";
    }
    memory = {};
    memory.Restore(stored);
    EXPECT_EQ(TellUnanswered(game).size(), 4u);
    EXPECT_EQ(AcceptedWithin(60), "");
}

TEST_F(FriendsOfflineTest, WhoHasJustWrittenWasThere) {
    player->social->socialChatInfo.Ensure("anna", &SocialChatInfo::friendId)
        .socialChats.Ensure(kNowMs - 5, &SocialChatTO::time);
    ReqGetProfiles request;
    request.playerIds.push_back("anna");
    const auto profiles = Ask<RespGetProfiles>(GameRequestType::GetProfiles, request);
    EXPECT_EQ(profiles->players[0].coreInfo->lastActiveTime, kNowMs - 5);
}

}  // namespace
