// Friends, hugs and what invitations bring, as the player's record and the server see them.
#include "app/PlayerCache.h"
#include "game/cards/CardCache.h"
#include "game/cards/CardGifts.h"
#include "model/PlayerCurrencyService.h"
#include "schema/events.h"
#include "schema/friends.h"
#include "schema/land_progress.h"
#include "schema/progress.h"
#include "services/StandIns.h"
#include "social/base/FacebookService.h"
#include "social/base/FriendMessages.h"
#include "social/base/FriendsService.h"
#include "social/base/WebShareService.h"
#include "tests/model/ActionsTest.h"

namespace {

const char* const kConfig = R"({
    "root": {
        "newPlayerConfig": {"levelThatFriendsUnlocks": 9},
        "friendsConfig": {"maxInGameFriends": 3, "associatedProgressRewardsCurrency": "Token", "inviteFriendBotAmount": 1,
            "inviteFriendBotIds": ["mayor", "baker"], "linkInviteeRewardkeys": ["welcome"],
            "linkInviteValidCondition": {"reachLandLevel": 3, "facebookConnected": true}},
        "socialGiftConfig": {"giftCard": {"maxSendPerDay": 3, "maxRarityCanSend": "Rare"}}
    },
    "currencies": [{"id": "common", "currencyType": "Cards", "rarity": "Common"},
        {"id": "rare", "currencyType": "Cards", "rarity": "Rare"}, {"id": "epic", "currencyType": "Cards", "rarity": "Epic"}],
    "rewardMatrix": [{"rewardIdAndLandOrder": "welcome-1", "currencyTemplateId": "Spins", "amount": 5},
        {"rewardIdAndLandOrder": "hug-1", "currencyTemplateId": "Spins", "amount": 7}],
    "metaGames": [{"@FriendMessageMetaGameTemplate": {"id": "Hugs", "minMinutesBetweenResend": 60,
        "schedule": {"startTime": "01/01/2000 00:00:00", "endTime": "01/01/2100 00:00:00"},
        "rewardInfo": [{"requiredAmount": 2, "rewardKeys": ["hug"]}]}}]
})";

struct FriendsTest : ActionsTest {
    FriendsTest()
        : ActionsTest(kConfig,
                      R"({"playerId": "me", "coreInfo": {"landProgress": {"landNumber": 9}, "timeStartMetaGames": 1},
                                 "gameData": {}, "social": {"friends": ["Anna"]}})") {}

    FriendsService& friends = *context.friendsService;
    std::string FriendList() const {
        std::string all;
        for (const auto& id : context.Player().social->friends) all += id.str() + " ";
        return all;
    }
};

TEST_F(FriendsTest, NobodyIsAskedTwice) {
    EXPECT_TRUE(friends.CanSendFriendRequest("Bram"));
    friends.SendPlayerInvite({}, {"Bram"});
    EXPECT_EQ(Heard(), std::vector<std::string>{R"(24 SendInvites {"playerIds": ["Bram"]})"});
    for (const char* id : {"Bram", "bRAM", "Anna", "me"}) EXPECT_FALSE(friends.CanSendFriendRequest(id)) << id;
}

TEST_F(FriendsTest, AFriendOfBothListsCountsOnce) {
    auto anna = protobuf::Make<PlayerInfoTO>(), carla = protobuf::Make<PlayerInfoTO>();
    anna->playerId = "Anna";
    carla->playerId = "Carla";
    context.playerCache->AddFacebookFriend(anna);
    EXPECT_EQ(friends.totalNumFriends(), 1);
    context.playerCache->AddFacebookFriend(carla);
    EXPECT_TRUE(friends.CanSendFriendRequest("Carla")) << "who is no friend in the game yet";
    friends.AcceptFriendInvite("n1", "Bram");
    EXPECT_EQ(friends.totalNumFriends(), 3);
    EXPECT_FALSE(friends.CanAddFriends());
    context.player->coreInfo->landProgress->landNumber = 8;
    friends.RemoveFriend("Bram");
    EXPECT_FALSE(friends.CanAddFriends());  // not unlocked
    ExpectNoChange("only in the social network", [&] { EXPECT_FALSE(friends.RemoveFriend("Carla")); });
}

TEST_F(FriendsTest, WhoIsAcceptedStandsInFrontOnce) {
    friends.AcceptFriendInvite("n1", "Bram");
    friends.AcceptFriendInvite("n2", "Bram");
    EXPECT_EQ(FriendList(), "Bram Anna ");
    EXPECT_EQ(Heard().size(), 2u);
    EXPECT_TRUE(friends.RemoveFriend("Bram"));
    EXPECT_EQ(FriendList(), "Anna ");
    EXPECT_EQ(Heard(), std::vector<std::string>{R"(39 RemoveFriend {"playerId": "Bram"})"});
}

TEST_F(FriendsTest, MessagesAreCountedUntilTheyAreRead) {
    friends.CacheNewNotification(FriendNotification{.Id = "n1"});
    friends.CacheNewNotification(FriendNotification{.Id = "n1"});  // a new login brings it again
    friends.CacheNewNotification(TribeFriendNotification{.Id = "t1"});
    friends.NotifyNewChatNotification("Anna", {});
    EXPECT_EQ(friends.GetUnreadNotifications(), 3);
    friends.SubtractUnreadChatMessages(5);
    friends.friendNotifications[0].MessageRead = true;
    EXPECT_EQ(friends.GetUnreadNotifications(), 1);
    friends.CacheNewNotification(SocialGiftNotificationData{.id = "g1"});
    friends.SendPlayerInvite({}, {"Bram"});
    auto carla = protobuf::Make<PlayerInfoTO>();
    carla->playerId = "Carla";
    context.playerCache->AddFacebookFriend(carla);
    context.player->playerId = "somebody else";
    friends.OnLogin();
    EXPECT_EQ(friends.GetUnreadNotifications(), 0);
    EXPECT_FALSE(friends.IsFriend("Carla")) << "of who played before";
    EXPECT_EQ(friends.GetSocialGiftNotificationCount(), 0);
    EXPECT_TRUE(friends.CanSendFriendRequest("Bram"));
}

TEST_F(FriendsTest, AllWhoAskAreShownAndSeen) {
    for (const char* id : {"a", "b", "c"}) {
        friends.CacheNewNotification(FriendNotification{
            id,
            FromJson<FriendMessageNotificationTO>(R"({"messageType": "FriendRequest", "time": 5, "fromInfo": {}})")});
        friends.CacheNewNotification(TribeFriendNotification{
            id, FromJson<TribeMessageNotificationTO>(R"({"messageType": "RecruitMember", "fromInfo": {}})")});
    }
    EXPECT_EQ(FriendMessages::Requests(context, FriendMessage::FriendRequest).size(), 3u);
    EXPECT_EQ(FriendMessages::Requests(context, FriendMessage::TribeInvitation).size(), 3u);
    FriendMessages::MarkRequestsAsSeen(context);
    EXPECT_EQ(friends.GetUnreadNotifications(), 0);
    EXPECT_TRUE(friends.HasSeenRequestOf(5)) << "the next login tells of them again";
    EXPECT_FALSE(friends.HasSeenRequestOf(Now() - 1000)) << "one that is still on its way";
}

TEST_F(FriendsTest, AHugIsSentAgainAfterTheInterval) {
    const auto& hugs =
        *MetaGameService::GetFirstMetaGameTemplateOfType<FriendMessageMetaGameTemplate>(context.Config());
    const auto send = [&] { friends.SendMetaGameTokenInvites(*context.player, {"Anna", "Bram"}, false, hugs); };
    send();
    EXPECT_EQ(Heard().size(), 2u);
    context.serverTime->AddDebugMinutes(59);
    send();
    EXPECT_EQ(Heard().size(), 0u);
    context.serverTime->AddDebugMinutes(2);
    send();
    EXPECT_EQ(Heard().size(), 2u);
}

TEST_F(FriendsTest, AcceptedHugsBringWhatTheirNumberIsWorth) {
    EXPECT_TRUE(friends.AcceptMetaGameTokenInvite("h1"));
    EXPECT_EQ(Balances(), "");
    EXPECT_TRUE(friends.AcceptMetaGameTokenInvite("h2"));
    EXPECT_EQ(Balances(), "Spins 7");
    EXPECT_EQ(Heard().size(), 2u);
    context.serverTime->AddDebugMinutes(100 * 365 * 24 * 60);
    ExpectNoChange("the event is over", [&] { EXPECT_FALSE(friends.AcceptMetaGameTokenInvite("h3")); });
}

TEST_F(FriendsTest, WhoCameByALinkGetsTheGiftOnceTheyPlay) {
    PlayerTO& player = *context.player;
    const auto check = [&] { friends.CheckLinkInviteProgress(player); };
    ExpectNoChange("nobody has invited them", check);
    context.inviterPlayerId = "Anna";
    ExpectNoChange("not connected", check);
    player.coreInfo->linkedFacebookId = "f1";
    player.coreInfo->landProgress->landNumber = 2;
    ExpectNoChange("not that far", check);
    player.coreInfo->landProgress->landNumber = 3;
    check();
    EXPECT_EQ(Balances(), "Spins 5");
    EXPECT_EQ(Heard().size(), 1u);
    ExpectNoChange("once", check);
}

TEST_F(FriendsTest, BotsAreForTheFirstInvitation) {
    PlayerTO& player = *context.player;
    EXPECT_TRUE(friends.IsBotInviteAvailable(player));
    EXPECT_EQ(friends.GetAvailableBotInviteId(player), "mayor");
    player.social->friendsInvitedRewarded = {"mayor"};
    EXPECT_EQ(friends.GetAvailableBotInviteId(player), "baker");
    context.playerCurrencyService->TopUpCurrency(*player.coreInfo, "Token", 1);
    EXPECT_FALSE(friends.IsBotInviteAvailable(player));
}

TEST_F(FriendsTest, CardsLeaveTheCollectionAndCountForTheDay) {
    auto& cards = context.player->coreInfo->lessUsedCurrencies;
    for (const char* card : {"common", "rare", "epic"}) {
        context.playerCurrencyService->TopUpCurrency(cards, card, 2);
        context.cardCache->UpdateCardCache(CurrencyAmount(card, 2), true, false);
    }
    const auto offered = [&](const char* askedFor) {
        std::string ids;
        for (const CurrencyTemplate* card : CardGifts::SendableCards(context, askedFor)) ids += card->id.str() + " ";
        return ids;
    };
    EXPECT_EQ(offered(""), "common rare ");
    EXPECT_EQ(offered("epic"), "epic common rare ");  // somebody has asked for it
    EXPECT_EQ(offered("lost"), "common rare ");       // there is none
    EXPECT_TRUE(CardGifts::Send(context, "Anna", {"rare", "common"}));
    EXPECT_EQ(TextOf(cards), "common 1, rare 1, epic 2");
    EXPECT_EQ(Heard().size(), 1u);
    EXPECT_EQ(offered(""), "");
    EXPECT_EQ(CardGifts::MostToday(context), 1);
    ExpectNoChange("too many", [&] { EXPECT_FALSE(CardGifts::Send(context, "Anna", {"rare", "common"})); });
    EXPECT_TRUE(CardGifts::Send(context, "Anna", {"rare"}));
    ExpectNoChange("no more today", [&] { EXPECT_FALSE(CardGifts::Send(context, "Anna", {"common"})); });
    EXPECT_FALSE(friends.CanSendCards());
    context.serverTime->AddDebugMinutes(24 * 60);
    EXPECT_TRUE(friends.CanSendCards());
    context.gameConfigHandler->Use(FromJson<GameConfig>(R"({"root": {"socialGiftConfig": {"giftCard": {}}}})"));
    EXPECT_FALSE(friends.CanSendCards()) << "0 a day";
    EXPECT_EQ(offered("epic"), "") << "no longer known as a card";
}

TEST_F(FriendsTest, ConnectingPaysOnce) {
    context.gameConfigHandler->Use(FromJson<GameConfig>(
        R"({"root": {"newPlayerConfig": {"rewardForFacebookLogin": [{"currencyTemplateId": "Premium", "amount": 25}]}}})"));
    EXPECT_NE(FacebookService::LoginReward(context), nullptr);
    context.player->coreInfo->linkedFacebookId = "f1";
    EXPECT_EQ(FacebookService::LoginReward(context), nullptr) << "on another device";
}

TEST_F(FriendsTest, TheSocialNetworkTellsWhoWasInvited) {
    auto& network = dynamic_cast<StandInSocialNetwork&>(*context.outsideServices->socialNetwork);
    const auto invite = [&](const char* answer) {
        network.answer = ServiceResult::Success;
        network.LogIn({}, {});
        run.Advance(0.1);
        network.invited = answer;
        context.facebookService->SendInvite("Come");
        run.Advance(0.1);
        return Heard();
    };
    const std::vector<std::string> two{R"(24 SendInvites {"facebookIds": ["1", "2"]})"}, none;
    EXPECT_EQ(invite(R"({"to": "1,,2"})"), two);
    EXPECT_EQ(invite(R"({"to": ["1", 2]})"), two);
    EXPECT_EQ(invite(R"({"to": null})"), none);
    Log::RemoveListener(listener);  // the log complains of what cannot be read
    EXPECT_EQ(invite("{}"), none);
    EXPECT_EQ(invite("broken"), none);
    EXPECT_TRUE(network.Account());
    EXPECT_EQ(invite(""), none);
    EXPECT_FALSE(network.Account());
    invite("{}");
    network.answer = ServiceResult::Cancelled;
    context.facebookService->SendInvite("Come");
    run.Advance(0.1);
    EXPECT_TRUE(network.Account());
    network.answer = ServiceResult::Failed;
    context.facebookService->SendInvite("Come");
    run.Advance(0.1);
    EXPECT_FALSE(network.Account());  // the next one begins with a login
}

TEST_F(FriendsTest, LinksTellWhichCardIsWanted) {
    const auto wish = WebShareService::BuildCardRequestQueryParams("A b", "c&d", "e", "f", "g", "h", "ü");
    const std::string parameters =
        "&title=A%20b&description=c%26d&image_file_name=e&cardset_id=f&cardset_name=g&card_id=h&card_name=%C3%BC";
    const auto link = [&](const char* config) {
        return WebShareService::BuildWebShareLink(*FromJson<GameConfig>(config), wish);
    };
    EXPECT_EQ(
        link(
            R"({"root": {"webShareConfig": {"webShareHostRootUrl": "http://a/", "gameName": "my game", "fbGroupName": "us",
                       "debugFlag": true}}})"),
        "http://a/?game=my game&html=cardAsk&fb=us&debug=true" + parameters);
    EXPECT_NE(link(R"({"root": {}})").find("&html=cardAsk"), std::string::npos);
}

}  // namespace
