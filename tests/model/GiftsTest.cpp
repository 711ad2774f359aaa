// What friends send one another: gifts, hugs, answers to requests.
#include "net/NotificationRepository.h"
#include "schema/currency_types.h"
#include "schema/friends.h"
#include "schema/land_progress.h"
#include "schema/model_types.h"
#include "schema/profiles.h"
#include "schema/progress.h"
#include "schema/social.h"
#include "social/FriendMessageNotificationListener.h"
#include "social/GiftActions.h"
#include "social/SocialGiftNotificationListener.h"
#include "social/SocialGiftsPopup.h"
#include "social/base/FriendMessages.h"
#include "tests/model/ActionsTest.h"

namespace {

const char* const kConfig = R"({"root": {
    "socialGiftConfig": {"giftEnergy": {"maxSendPerDay": 2, "maxReceivePerDay": 1}, "giftPumpkin": {}, "giftCard": {}},
    "friendsConfig": {"associatedProgressRewardsCurrency": "Token", "inviteFriendBotIds": ["mayor"]}},
    "progressRewardsForInviteFriends": [
        {"level": 1, "cost": [{"currencyTemplateId": "Token", "amount": 1}], "rewardkeys": ["gift"]},
        {"level": 2, "cost": [{"currencyTemplateId": "Token", "amount": 1}], "rewardkeys": ["gift"]},
        {"level": 3, "cost": [{"currencyTemplateId": "Token", "amount": 9}], "rewardkeys": ["gift"]}],
    "rewardMatrix": [{"rewardIdAndLandOrder": "gift-1", "currencyTemplateId": "Spins", "amount": 5}],
    "metaGames": [{"@FriendMessageMetaGameTemplate": {"id": "Hugs", "rewardInfo": [{"requiredAmount": 2, "rewardKeys": ["gift"]}],
                   "schedule": {"startTime": "01/01/2000 00:00:00", "endTime": "01/01/2100 00:00:00"}}},
                  {"@SpecialLandMetaGameTemplate": {"id": "Night", "associatedCurrency": "Pumpkin", "requiredLand": 3,
                   "buildRewards": [{"level": 1}],
                   "schedule": {"startTime": "01/01/2000 00:00:00", "endTime": "01/01/2100 00:00:00"}}}]})";

struct GiftsTest : ActionsTest {
    GiftsTest()
        : ActionsTest(kConfig,
                      R"({"coreInfo": {"landProgress": {"landNumber": 3}, "timeStartMetaGames": 1}, "gameData": {},
                             "social": {"friends": ["anna", "ben", "carla"]}})") {
        using Type = ReceivedNotificationType;
        NotificationRepository& told = *context.notificationRepository;
        told.AddReceiveListener(Type::FriendMessage, std::make_shared<FriendMessageNotificationListener>(context));
        told.AddReceiveListener(Type::SocialGift, std::make_shared<SocialGiftNotificationListener>(context));
    }

    void Tell(const char* notification) {
        context.notificationRepository->OnCallNotificationListner(*FromJson<ReceivedNotification>(notification));
    }
    void TellOfFriend(const std::string& id, const std::string& from, const std::string& type) {
        Tell((R"({"notificationType": "FriendMessage", "notificationId": ")" + id +
              R"(", "friendMessageNotificationTO": {"messageType": ")" + type + R"(", "time": 5, "deviceId": "phone")" +
              (from.empty() ? "" : R"(, "fromInfo": {"playerId": ")" + from + "\"}") + "}}")
                 .c_str());
    }
    void SendGift(const char* id, const char* currency) {
        Tell(
            (std::string(R"({"notificationType": "SocialGift", "notificationId": ")") + id +
             R"(", "socialGiftNotificationTO": {"senderInfo": {"playerId": "anna"}, "gift": [{"currencyTemplateId": ")" +
             currency + R"(", "amount": 5}]}})")
                .c_str());
    }
    int NumFriends() { return static_cast<int>(context.player->social->friends.size()); }
};

}  // namespace

TEST_F(GiftsTest, TheMenuCountsWhatCanBeDoneToday) {
    const auto count = [&] { return SocialGiftsPopup::GetNumNotifications(context); };
    EXPECT_EQ(count(), 1) << "something can be sent";
    SendGift("g1", "Energy");
    SendGift("g2", "Energy");
    SendGift("p1", "Pumpkin");
    EXPECT_EQ(count(), 3) << "one energy gift a day can be claimed";
    GiftActions::ClaimGift(context, "g1");
    EXPECT_EQ(count(), 2);
    for (const char* player : {"anna", "ben"})
        EXPECT_TRUE(GiftActions::SendGift(context, player, CurrencyType::Energy));
    EXPECT_EQ(count(), 1) << "and two be sent";
    context.player->coreInfo->landProgress->landNumber = 2;
    EXPECT_EQ(count(), 0) << "the pumpkin waits until their land is open";
    ExpectNoChange("pumpkin", [&] { EXPECT_TRUE(GiftActions::ClaimGift(context, "p1").empty()); });
}

TEST_F(GiftsTest, EachFriendGetsOneOfAKindADayAndNoMoreThanTheDayAllows) {
    EXPECT_TRUE(GiftActions::SendGift(context, "anna", CurrencyType::Energy));
    ExpectNoChange("again", [&] { EXPECT_FALSE(GiftActions::SendGift(context, "anna", CurrencyType::Energy)); });
    EXPECT_TRUE(GiftActions::SendGift(context, "anna", CurrencyType::Pumpkin)) << "another kind";
    EXPECT_TRUE(GiftActions::SendGift(context, "ben", CurrencyType::Energy));
    ExpectNoChange("a third", [&] { EXPECT_FALSE(GiftActions::SendGift(context, "carla", CurrencyType::Energy)); });
    EXPECT_EQ(Heard().size(), 3u);

    PlayerSocialDataTO& social = *context.player->social;
    social.socialGiftDailyInfo.Find("Energy")->lastResetTime = Now() - 1;  // the day is over
    social.socialGiftSendInfo.Find("anna")->lastGiftEnergyResetTime = Now() - 1;
    EXPECT_FALSE(GiftActions::SendGift(context, "anna", CurrencyType::Pumpkin)) << "each kind has its own day";
    EXPECT_TRUE(GiftActions::SendGift(context, "anna", CurrencyType::Energy));
    ExpectNoChange("ben", [&] { EXPECT_FALSE(GiftActions::SendGift(context, "ben", CurrencyType::Energy)); });
}

TEST_F(GiftsTest, AGiftIsClaimedOnceAndWhatIsTooMuchForTodayWaits) {
    SendGift("first", "Energy");
    SendGift("second", "Energy");
    SendGift("pumpkin", "Pumpkin");
    EXPECT_EQ(TextOf(GiftActions::ClaimGift(context, "first")), "Energy 5");
    for (const char* id : {"first", "second", "unknown"}) {
        ExpectNoChange(id, [&] { EXPECT_TRUE(GiftActions::ClaimGift(context, id).empty()); });
    }
    EXPECT_EQ(TextOf(GiftActions::ClaimGift(context, "pumpkin")), "Pumpkin 5");
    EXPECT_EQ(Balances(), "Energy 5, Pumpkin 5");
    EXPECT_EQ(context.friendsService->GetSocialGiftNotificationCount(), 1);
}

TEST_F(GiftsTest, SoManyHugsBringAPrizeOnce) {
    const auto hugs = [&] { return context.player->coreInfo->metaGameProgress.Find("Hugs")->lastClaimedLevel; };
    TellOfFriend("a", "anna", "AcceptMetaGameTokenRequest");
    EXPECT_EQ(Balances(), "");
    TellOfFriend("b", "ben", "AcceptMetaGameTokenRequest");
    TellOfFriend("c", "carla", "AcceptMetaGameTokenRequest");
    EXPECT_EQ(Balances(), "Spins 5");
    EXPECT_EQ(hugs(), 3);
    EXPECT_EQ(Heard().size(), 3u);

    TellOfFriend("d", "anna", "MetaGameTokenRequest");
    ExpectNoChange("it is worth nothing now", [&] { EXPECT_FALSE(FriendMessages::AcceptHug(context, "d")); });
    EXPECT_EQ(FriendMessages::Requests(context, FriendMessage::Hug).size(), 1u) << "and waits for the next time";
    EXPECT_EQ(FriendMessages::NumHugsToAccept(context), 0);
}

TEST_F(GiftsTest, PumpkinsWaitWhenAllIsBuilt) {
    SendGift("first", "Pumpkin");
    SendGift("second", "Pumpkin");
    EXPECT_EQ(TextOf(GiftActions::ClaimGift(context, "first")), "Pumpkin 5");
    context.player->coreInfo->metaGameProgress.Ensure("Night", &MetaGameProgress::id).roundsProgress.push_back(1);
    ExpectNoChange("second", [&] { EXPECT_TRUE(GiftActions::ClaimGift(context, "second").empty()); });
    EXPECT_EQ(context.friendsService->GetSocialGiftNotificationCount(), 1);
}

TEST_F(GiftsTest, WhoAcceptsTwiceIsOneFriend) {
    TellOfFriend("a", "dario", "AcceptFriendRequest");
    TellOfFriend("b", "dario", "AcceptFriendRequest");
    TellOfFriend("c", "anna", "AcceptFriendRequest");
    EXPECT_EQ(NumFriends(), 4);
}

TEST_F(GiftsTest, AnArrivalMayReachSeveralPrizesAndADeviceCountsOnce) {
    TellOfFriend("a", "elif", "AcceptLinkInviteFriendRequest");
    TellOfFriend("b", "finn", "AcceptLinkInviteFriendRequest");
    const PlayerSocialDataTO& social = *context.player->social;
    EXPECT_EQ(social.friendsLinkInvitedPending.size(), 1u);
    EXPECT_EQ(social.friendsLinkInvitedNonRewarded.size(), 1u);
    ExpectNoChange("again", [&] { TellOfFriend("c", "finn", "AcceptLinkInviteFriendRequest"); });
    TellOfFriend("d", "elif", "FinishLinkInviteFriendRequest");
    EXPECT_TRUE(social.friendsLinkInvitedPending.empty());
    EXPECT_EQ(Balances(), "Token 1, Spins 10");
    EXPECT_EQ(social.lastClaimedInviteFriendsRewardLevel, 2);
    ExpectNoChange("they are here", [&] { TellOfFriend("e", "elif", "AcceptLinkInviteFriendRequest"); });
}

TEST_F(GiftsTest, TwoMessagesOfOneMomentAreKept) {
    run.Advance(1);  // until there are screens: who has written is told there
    TellOfFriend("a", "anna", "SendMessage");
    TellOfFriend("b", "anna", "SendMessage");
    EXPECT_EQ(context.player->social->socialChatInfo.Find("anna")->socialChats.size(), 2u);
    EXPECT_EQ(context.friendsService->unreadSocialChatMessages, 2);
    context.friendsService->CheckForUnreadSocialChatMessages();
    EXPECT_EQ(context.friendsService->unreadSocialChatMessages, 2) << "after a login";
    FriendMessages::MarkChatAsRead(context, "anna");
    ExpectNoChange("all are read", [&] { FriendMessages::MarkChatAsRead(context, "anna"); });
}
