// What the offline server does of itself: it tells of other players, counts days, sells.
#include "app/GameRpcService.h"
#include "engine/motion/Calm.h"
#include "engine/ui/Keyboard.h"
#include "model/PlayerService.h"
#include "net/BackEndServiceCommand.h"
#include "net/NotificationRepository.h"
#include "offline/InventedTribes.h"
#include "schema/currency_types.h"
#include "schema/friends.h"
#include "schema/land_progress.h"
#include "schema/model_types.h"
#include "schema/profiles.h"
#include "schema/progress.h"
#include "schema/shop.h"
#include "schema/social_requests.h"
#include "schema/tribe.h"
#include "shop/Purchaser.h"
#include "tests/game/OfflineGame.h"

namespace {

class MockServer : public OfflineGameTest {
protected:
    // Notes all notifications from now on, as text.
    void Listen() {
        for (const auto type : {ReceivedNotificationType::Attack, ReceivedNotificationType::Raid,
                                ReceivedNotificationType::FriendMessage, ReceivedNotificationType::TournamentRewards,
                                ReceivedNotificationType::SocialGift, ReceivedNotificationType::Tribe}) {
            run.Context().notificationRepository->AddReceiveListener(
                type, NotificationRepository::OnNotificationReceived::Unowned(
                          [this](const ReceivedNotification& one) { heard.push_back(protobuf::ToJson(one)); }));
        }
    }
    void Play(double seconds) {
        constexpr double kBetweenTaps = 5;
        for (; seconds > 0; seconds -= kBetweenTaps) {
            Calm::Touch();
            run.Advance(std::min(seconds, kBetweenTaps));
        }
    }
    std::vector<std::string> heard;
};

TEST_F(MockServer, OthersDoSomethingEveryTwoMinutesOfPlayOrAtAKey) {
    MockGameRpcService::othersActByThemselves = true;
    LogIn();
    Player().coreInfo->landProgress->landNumber = 13;  // there gifts begin
    Listen();
    Play(100);
    EXPECT_TRUE(heard.empty()) << "the first came right after the login";
    run.Advance(1800);
    EXPECT_TRUE(heard.empty()) << "who leaves the game open is not robbed meanwhile";
    Play(20);
    EXPECT_EQ(heard.size(), 1u);
    run.PressKey("N");
    EXPECT_EQ(heard.size(), 2u);
    Player().gameData->completedTutorialStage = 0;
    run.PressKey("N");
    Play(130);
    EXPECT_EQ(heard.size(), 2u) << "who learns the game is left in peace";
}

TEST_F(MockServer, NewcomersAreLeftInPeaceUntilTheyCanAnswer) {
    MockGameRpcService::othersActByThemselves = true;
    LogIn();
    Listen();
    for (const auto& [land, fights] : {std::pair(1, false), std::pair(8, true)}) {
        Player().coreInfo->landProgress->landNumber = land;
        for (int minute = 0; minute < 10 || (fights && heard.empty() && minute < 60); ++minute) Play(60);
        EXPECT_EQ(!heard.empty(), fights);
        for (const std::string& one : heard) {
            EXPECT_EQ(one.find("friendMessage"), std::string::npos) << one;
            EXPECT_EQ(one.find("socialGift"), std::string::npos) << one;
        }
    }
}

// Who saves for a building gets there all the same.
TEST_F(MockServer, ARaidTakesAFifthAtMost) {
    LogIn();
    for (const int64_t coins : {30'000, 0}) {
        PlayerCurrencyService().GetCurrency(*Player().coreInfo, CurrencyType::Standard)->amount = coins;
        for (int raid = 0; raid < 3; ++raid) Server().CreateNotification(SentNotificationType::Raid);
        run.Advance(0.1);
        EXPECT_GE(Balance("Standard"), coins / 2);
        EXPECT_EQ(Balance("Standard") < coins, coins > 0);
    }
}

TEST_F(MockServer, TellsOfEverythingThatPlayersDo) {
    LogIn();
    Listen();
    MockGameRpcService& server = Server();
    const auto expect = [&](const char* what, const char* part) {
        EXPECT_EQ(heard.size(), 1u) << what;
        EXPECT_TRUE(!heard.empty() && heard[0].find(part) != std::string::npos)
            << what << (heard.empty() ? "" : heard[0]);
        heard.clear();
    };
    for (const auto& [type, part] : {std::pair(SentNotificationType::Attack, "attackNotificationTO"),
                                     std::pair(SentNotificationType::Raid, "lostCurrencies"),
                                     std::pair(SentNotificationType::FriendMessage, "friendMessageNotificationTO"),
                                     std::pair(SentNotificationType::TournamentRewards, "metaGameInitialEndTime"),
                                     std::pair(SentNotificationType::SocialGift, "gift")}) {
        server.CreateNotification(type);
        expect("a kind", part);
    }
    server.CreateRandomFriendChatMessage(true);
    ASSERT_EQ(Player().social->friends.size(), 1u) << "whoever writes first becomes a friend";
    expect("a friend asks", Player().social->friends[0].c_str());
    server.SendTribeNotification(TribeMessageType::ApplyRequest);
    expect("somebody applies", "joinedTribeMemberTO");
    server.CreateRandomTribeChatNotification(0);
    expectedError = "are we in a tribe?";
    server.CreateWishTreeProgressUpdateNotification(10);
    EXPECT_EQ(expectedErrors, 1);
    EXPECT_TRUE(heard.empty()) << "without a tribe there is no talk";
    Player().coreInfo->playerTribeInfo.Ensure().tribeId = "Tribe 1";
    Player().tribeInfos.Put("Tribe 1", FindTribe("Tribe 1", run.Context().Config(), run.Context().serverTime->NowMs()));
    server.CreateRandomTribeChatNotification(77);
    expect("talk", "\"time\": 77");
    TribeWishTreeTO& tree = *Player().tribeInfos.Find("Tribe 1")->tribeWishTreeTO;
    tree.progressivePoints = 290;
    server.CreateWishTreeProgressUpdateNotification(10);
    expect("the tree grows", "\"wishTreeProgressivePoints\": 300");
    EXPECT_EQ(tree.progressivePoints, 290) << "that is for whoever listens";
}

TEST_F(MockServer, KnowsWhoIsWho) {
    LogIn();
    const auto profiles = std::make_shared<GetProfilesCommand>();
    for (const char* id : {"one", "two", "three"}) profiles->request.playerIds.emplace_back(id);
    run.Context().gameRpcService->ExecuteCmd(profiles);
    run.Advance(3);
    for (const PlayerTO& player : std::as_const(*profiles->response).players) {
        const auto land = std::make_shared<GetPlayerLandCommand>();
        land->request.playerId = player.playerId;
        run.Context().gameRpcService->ExecuteCmd(land);
        run.Advance(3);
        EXPECT_EQ(land->response->playerLandInfo->playerInfo->playerName, player.coreInfo->playerName);
        EXPECT_TRUE(land->response->playerLandInfo->landProgress->Equals(*player.coreInfo->landProgress));
    }
}

// Coming each day brings that day's pack once; after a missed day the week begins anew. Whose evening lies about the
// server's midnight misses none.
TEST_F(MockServer, CountsTheDaysOnWhichThePlayerComes) {
    run.SetOwnClock();
    LogIn();
    const auto nextLogin = [&](double days) {
        run.Advance(1);
        run.SkipTime(days * 86'400);
        run.Restart();
        LogIn();
        const PlayerCoreTO& core = *std::as_const(Player()).coreInfo;
        return std::pair(core.loginContinuousDays, core.loginDays);
    };
    EXPECT_EQ(Player().coreInfo->loginDays, 0) << "who begins has enough";
    const int64_t tickets = Balance("LuckySpinFreeTicket");
    for (int day = 1; day <= 3; ++day) EXPECT_EQ(nextLogin(1), std::pair(day, day));
    EXPECT_EQ(nextLogin(0), std::pair(3, 3));
    EXPECT_EQ(Balance("LuckySpinFreeTicket"), tickets + 3);
    EXPECT_EQ(nextLogin(26. / 24), std::pair(4, 4)) << "from half past ten to half past midnight";
    EXPECT_EQ(nextLogin(2), std::pair(1, 5));
    EXPECT_TRUE(run.Find("DailyRewardDialog")) << "the player sees what came";
}

TEST_F(MockServer, WhoWasAwayHasTheGiftOnceHoweverTheGameEnds) {
    run.SetOwnClock();
    LogIn();
    Player().coreInfo->landProgress->landNumber = 3;  // too early for daily rewards, which bring energy as well
    PlayerCurrencyService().TopUpCurrency(*Player().coreInfo, CurrencyType::Energy, 100'000);  // none grows back
    Server().SaveSoon();
    run.Advance(0.1);
    const int64_t energy = Balance("Energy");
    run.SkipTime(30 * 3600);
    run.Restart();
    LogIn();
    EXPECT_EQ(Balance("Energy"), energy + 10) << "before anything is shown";
    run.Restart();
    LogIn();
    EXPECT_EQ(Balance("Energy"), energy + 10);
}

TEST_F(MockServer, SellsForFreeAndRemembersIt) {
    LogIn();
    const auto buy = [&](const std::string& id) {
        int over = 0, bought = 0;
        run.Context().purchaser().BuyProductID(
            id, {.onSuccessfulPurchase = Unowned([&] { ++bought; }), .whenOver = Unowned([&] { ++over; })});
        run.Advance(0.9);
        EXPECT_EQ(over, 0);
        run.Advance(0.2);
        EXPECT_EQ(over, 1);
        return bought;
    };
    const GameConfig& config = run.Context().Config();
    ASSERT_FALSE(config.products.empty());
    const auto offer = std::ranges::find_if(config.bundles, [&](const BundleProduct& one) {
        const auto* content = config.GetBundleProductMatrix(one.iapId, run.Context().LandNumber());
        return content && AmountOf(content->currencies, CurrencyType::Standard) > 0;
    });
    ASSERT_NE(offer, config.bundles.end());
    const int64_t gems = Balance("Premium");
    EXPECT_EQ(buy(config.products.begin()->iapId.str()), 1);
    EXPECT_GT(Balance("Premium"), gems);
    const std::string bundle = offer->iapId.str();
    const auto counted = [&] { return PlayerService::GetStatAmount(StatType::CollectCoins, Player()); };
    const int64_t coins = Balance("Standard"), countedBefore = counted();
    EXPECT_EQ(buy(bundle), 1);
    EXPECT_EQ(buy(bundle), 1);
    EXPECT_GT(Balance("Standard"), coins);
    EXPECT_EQ(counted() - countedBefore, Balance("Standard") - coins) << "for the award";
    EXPECT_EQ(buy("nothing"), 0);
    const int64_t after = Balance("Premium");
    run.Restart();
    LogIn();
    EXPECT_EQ(Balance("Premium"), after);
    EXPECT_EQ(Player().gameData->bundles.Find(bundle)->numPurchases, 2);
}

}  // namespace
