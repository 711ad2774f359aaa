// Friends of the offline game answer, after a while.
#include "offline/Audits.h"
#include "offline/Replies.h"
#include "offline/Unanswered.h"
#include "schema/event_audits.h"
#include "schema/friends.h"
#include "schema/login_requests.h"
#include "schema/model_types.h"
#include "schema/notifications.h"
#include "schema/profiles.h"
#include "schema/progress.h"
#include "schema/social.h"
#include "schema/social_audits.h"
#include "tests/model/OfflineAnswers.h"

namespace {

class FriendMessages : public OfflineAnswers {
protected:
    FriendMessages()
        : OfflineAnswers(
              R"({"root": {"socialGiftConfig": {"giftEnergy": {"reward": {"currencyTemplateId": "Energy", "amount": 5}}, "giftPumpkin": {"reward": {"currencyTemplateId": "Pumpkin", "amount": 1}}}},
              "metaGames": [{"@FriendMessageMetaGameTemplate": {"id": "Hugs", "schedule": {"startTime": "01/01/2000 00:00:00", "endTime": "01/01/2100 00:00:00"}}}]})",
              R"({"coreInfo": {"landProgress": {"landNumber": 9}, "timeStartMetaGames": 1}, "gameData": {}, "social": {"friends": ["anna"]}})") {
    }

    template <class Audit>
    void Hear(GameAuditChangeType type, std::string_view json) {
        OfflineGame game{*config, *player, memory, kNowMs};
        TakeAudit(type, protobuf::MessageWriter::ToBytes(*FromJson<Audit>(json)), game);
    }
    std::vector<Shared<SentNotification>> AfterSeconds(int seconds) {
        OfflineGame game{*config, *player, memory, kNowMs + seconds * 1000};
        return TakeDueNotifications(game);
    }
};

TEST_F(FriendMessages, WhoIsHuggedHugsBackOnce) {
    Hear<MetaGameTokenRequestAudit>(GameAuditChangeType::MetaGameTokenRequest,
                                    R"({"metaGameId": "Hugs", "playerId": "anna"})");
    EXPECT_TRUE(AfterSeconds(1).empty());
    const auto answers = AfterSeconds(60);
    ASSERT_GE(answers.size(), 1u);
    const FriendMessageNotificationTO& hug = *answers[0]->friendMessageNotificationTO;
    EXPECT_EQ(hug.messageType, FriendMessageType::AcceptMetaGameTokenRequest);
    EXPECT_EQ(hug.fromInfo->playerId, "anna");
    EXPECT_FALSE(answers[0]->notificationId.empty()) << "it is told once";
    for (const auto& later : AfterSeconds(3600)) {
        EXPECT_EQ(later->friendMessageNotificationTO->messageType, FriendMessageType::MetaGameTokenRequest);
    }
}

TEST_F(FriendMessages, OfWhatThePlayerNeverTakesThereIsNoMore) {
    OfflineGame game{*config, *player, memory, kNowMs};
    constexpr int kMany = 200;
    const auto send = [&](const std::string& currency) {
        for (int i = 0; i < kMany; ++i) {
            Hear<SendSocialGiftToFriendAudit>(
                GameAuditChangeType::SendSocialGiftToFriend,
                R"({"playerId": "anna", "currenciesGift": [{"currencyTemplateId": ")" + currency + R"("}]})");
        }
        return TellUnanswered(game).size();
    };
    EXPECT_EQ(send("Pumpkin"), 30u);
    EXPECT_EQ(send("Energy"), 60u) << "pumpkins may have to wait for weeks, and keep nothing else away";
    for (int i = 0; i < kMany; ++i) {
        Hear<MetaGameTokenRequestAudit>(GameAuditChangeType::MetaGameTokenRequest,
                                        R"({"metaGameId": "Hugs", "playerId": "anna"})");
    }
    EXPECT_EQ(TellUnanswered(game).size(), 90u + kMany) << "each hug is answered";
}

TEST_F(FriendMessages, ARequestWaitsForItsAnswer) {
    isClientsRecord = false;
    OfflineGame game{*config, *player, memory, kNowMs, isClientsRecord};
    const auto request = GenerateFriendMessageNotification(game, FriendMessageType::FriendRequest);
    KeepUntilAnswered(game, request);
    KeepUntilAnswered(game, request);
    KeepUntilAnswered(game, GenerateFriendMessageNotification(game, FriendMessageType::AcceptFriendRequest));
    OfflineMemory later;
    OfflineGame next{*config, *player, later, kNowMs, isClientsRecord};
    later.Restore(memory.Store());
    ASSERT_EQ(TellUnanswered(next).size(), 2u) << "the client has told of neither";
    AcceptInviteAudit accepted;
    accepted.notificationId = request->notificationId;
    TakeAudit(GameAuditChangeType::AcceptInvite, protobuf::MessageWriter::ToBytes(accepted), next);
    EXPECT_EQ(TellUnanswered(next).size(), 1u);
    EXPECT_EQ(player->social->friends.size(), 3u) << "who has accepted is one as soon as it is told";
}

TEST_F(FriendMessages, WhoIsAskedForACardSendsIt) {
    Hear<SendMessageAudit>(GameAuditChangeType::SendMessage,
                           R"({"playerId": "anna", "message": "please", "cardId": "rare"})");
    int gifts = 0, words = 0;
    for (const auto& answer : AfterSeconds(60)) {
        const bool isGift = answer->notificationType == SentNotificationType::SocialGift;
        ++(isGift ? gifts : words);
        if (!isGift) continue;
        EXPECT_EQ(answer->socialGiftNotificationTO->gift[0].currencyTemplateId, "rare");
    }
    EXPECT_EQ(gifts, 1);
    EXPECT_EQ(words, 1);
}

}  // namespace
