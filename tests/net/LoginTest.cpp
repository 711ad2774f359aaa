// The whole game against a game server: every way in, and out of every trouble, by what a player sees and taps.
#include <gtest/gtest.h>

#include "app/FlagService.h"
#include "app/GameReloader.h"
#include "app/LocalisationRepository.h"
#include "config/GameConfigHandler.h"
#include "engine/device/DeviceFiles.h"
#include "engine/device/Log.h"
#include "engine/device/Resources.h"
#include "engine/device/System.h"
#include "engine/template/Templates.h"
#include "model/PlayerCurrencyService.h"
#include "model/PlayerService.h"
#include "net/AuditChange.h"
#include "net/Commands.h"
#include "net/NotificationRepository.h"
#include "net/UntoldAudits.h"
#include "offline/Notifications.h"
#include "schema/board_requests.h"
#include "schema/config.h"
#include "schema/currency.h"
#include "schema/currency_types.h"
#include "schema/items.h"
#include "schema/model_types.h"
#include "schema/player_audits.h"
#include "schema/shop_requests.h"
#include "schema/translation.h"
#include "services/StandIns.h"
#include "shop/Purchaser.h"
#include "shop/VideoRewardsService.h"
#include "social/GiftActions.h"
#include "social/base/FacebookService.h"
#include "social/base/FriendsService.h"
#include "social/base/LeaderboardService.h"
#include "social/base/PromptNews.h"
#include "tests/device/TestServer.h"
#include "tests/net/NetClient.h"
#include "tutorial/TutorialProgress.h"
#include "ui/PopUpDialog.h"
#include "ui/settings/LocalPlayerProfilePopup.h"

namespace {

constexpr int kLoggedOut = 40013;

class LoginTest : public testing::Test {
protected:
    LoginTest() {
        client.emplace(testing::UnitTest::GetInstance()->current_test_info()->name());
        client->network = &network;
        listener = Log::AddListener([](Log::Level level, std::string_view text) {
            if (level == Log::Error) ADD_FAILURE() << text;
        });
    }
    ~LoginTest() override {
        Log::RemoveListener(listener);
        client.reset();
    }

    GlobalContext& Context() { return client->Context(); }
    bool Shows(const char* field) { return client->run.Find(field) != nullptr; }
    bool WaitFor(const char* field, double seconds = 60) {
        return client->StepUntil([&] { return Shows(field); }, seconds);
    }
    bool IsInGame() {
        return client->StepUntil([&] { return Shows("MainDialog") && !Shows("LoginDialog"); }, 60);
    }
    void Tap(const char* field) {
        client->StepUntil([] { return false; }, 0.6);  // a screen comes to rest
        EXPECT_EQ(client->run.Tap(field), "") << field;
    }
    void PlayAsGuest() {
        ASSERT_TRUE(WaitFor("btnGuestLogin"));
        const bool isNew = Context().secureStorage->GetGuestUserId().empty();
        Tap("btnGuestLogin");
        if (isNew) Tap("guestButton");
    }
    void PlayAsSomebodyNew() {
        for (const char* id : {SecureStorage::GuestKeychainId, SecureStorage::FacebookKeychainId}) {
            Context().secureStorage->DeleteValue(id);
        }
        client->run.Restart();
        PlayAsGuest();
        ASSERT_TRUE(IsInGame());
    }
    // The message that waits for the player, by the key of its text.
    void Answer(const char* textKey) {
        ASSERT_TRUE(WaitFor("questionText")) << textKey;
        const std::string text = client->run.TextOf(*client->run.Find("questionText"));
        EXPECT_EQ(text.substr(0, 20), Templates::Translate(textKey).substr(0, 20));
        Tap("btnConfirm");
        client->StepUntil([] { return false; }, 0.4);
    }
    StandInSocialNetwork& Facebook() {
        return dynamic_cast<StandInSocialNetwork&>(*Context().outsideServices->socialNetwork);
    }
    static Shared<RpcError> Refusal(int code, bool reload) {
        auto error = protobuf::Make<RpcError>();
        error->code = code;
        error->reload = reload;
        return error;
    }

    const ChosenServer setup;
    GameServer server;
    LocalNetwork network{server};
    std::optional<NetClient> client;
    int listener = 0;
};

TEST_F(LoginTest, AGuestComesBackToTheSameGame) {
    PlayAsGuest();
    ASSERT_TRUE(IsInGame());
    EXPECT_EQ(client->Player().playerId, "player1");
    client->run.Restart();
    EXPECT_TRUE(IsInGame()) << "without a tap";
    EXPECT_EQ(client->Player().playerId, "player1");
    EXPECT_EQ(client->Player().coreInfo->auditSeq, Context().auditSeq);
}

// The server's state when the login comes to it, what the player reads, and where that leads.
TEST_F(LoginTest, EveryRefusalLeavesAWayIn) {
    const struct {
        const char* trouble;
        GameRequestType refused;
        int code;
        bool reload;
        const char* told;
    } rows[] = {{"the account is refused", GameRequestType::Login, 1, false, "Disconnected_Message"},
                {"the account is refused, start again", GameRequestType::Login, 1, true, "Error_ReloadPrefix"},
                {"the record is refused", GameRequestType::Sync, 1, false, "Disconnected_Message"},
                {"another device", GameRequestType::Sync, kLoggedOut, true, "Error_DeviceLoggedOut"}};
    for (const auto& row : rows) {
        SCOPED_TRACE(row.trouble);
        server.orders.refusals[row.refused] = Refusal(row.code, row.reload);
        client->run.Restart();
        if (!client->StepUntil([&] { return Shows("questionText"); }, 3)) PlayAsGuest();
        ASSERT_TRUE(WaitFor("questionText"));
        server.orders.refusals.clear();
        Answer(row.told);
        if (WaitFor("btnGuestLogin", 3)) PlayAsGuest();
        EXPECT_TRUE(IsInGame());
    }
}

TEST_F(LoginTest, ARecordWithHolesIsNotPlayed) {
    server.answers[GameRequestType::Sync] = [](const std::string&, PlayerTO&) {
        RespSync response;
        response.player.Ensure().playerId = "x";
        return protobuf::MessageWriter::ToBytes(response);
    };
    PlayAsGuest();
    Answer("Disconnected_Message");
    server.answers.clear();
    PlayAsGuest();
    EXPECT_TRUE(IsInGame());
}

TEST_F(LoginTest, MaintenanceAndALostSessionEndInTheGame) {
    PlayAsGuest();
    ASSERT_TRUE(IsInGame());
    server.orders.status = GatewayStatus::GW_UNDER_MAINTENANCE;
    Context().gameRpcService->ExecuteCmd(std::make_shared<PollCommand>());
    Answer("Message_MaintenanceDialog");
    EXPECT_TRUE(WaitFor("questionText")) << "it goes on";
    EXPECT_FALSE(Shows("MainDialog"));
    server.orders.status = GatewayStatus::GW_OK;
    Answer("Message_MaintenanceDialog");
    ASSERT_TRUE(IsInGame());

    Context().ticketService->ticket = "old";
    Context().gameRpcService->ExecuteCmd(std::make_shared<PollCommand>());
    Answer("Error_DeviceLoggedOut");
    EXPECT_FALSE(WaitFor("questionText", 5)) << "the old ticket is not tried once more";
    EXPECT_TRUE(IsInGame());
    EXPECT_EQ(client->Player().playerId, "player1");
}

// The phone lay there for hours. What was played elsewhere meanwhile is no news to them.
TEST_F(LoginTest, WhoComesBackFromAnotherDeviceIsAskedOnce) {
    PlayAsGuest();
    ASSERT_TRUE(IsInGame());
    Context().ticketService->ticket = "of before the other device's login";
    client->run.SetOwnClock();
    client->run.SkipTime(8 * 3600);
    Answer("Session_Expired_ReloadGame_Info");
    EXPECT_FALSE(client->StepUntil([&] { return Shows("questionText"); }, 5));
    EXPECT_TRUE(IsInGame());
    EXPECT_EQ(client->Player().playerId, "player1");
}

// Two devices would take the login from each other for ever, and servers may send the game round in circles.
TEST_F(LoginTest, NothingIsTriedForEverUnasked) {
    server.orders.status = GatewayStatus::GW_REDIRECT;
    server.orders.redirectHost = "other";
    server.orders.redirectPort = 7;
    PlayAsGuest();
    ASSERT_TRUE(WaitFor("questionText"));
    server.orders.status = GatewayStatus::GW_OK;
    Answer("Disconnected_Message");
    ASSERT_TRUE(IsInGame());

    client->run.SetOwnClock();
    client->run.SkipTime(8 * 3600);
    server.orders.refusals[GameRequestType::Sync] = Refusal(kLoggedOut, true);
    Answer("Session_Expired_ReloadGame_Info");
    ASSERT_TRUE(WaitFor("questionText"));
    server.orders.refusals.clear();
    Answer("Error_DeviceLoggedOut");
    EXPECT_TRUE(IsInGame());
}

// Whatever took it away: the game must not wait for an answer that nobody can give.
TEST_F(LoginTest, AMessageThatGoesAwayUnansweredComesAgain) {
    Context().buildConfig->netConfig.maxAutoReconnectingMillsecs = 0;
    PlayAsGuest();
    ASSERT_TRUE(IsInGame());
    const auto poll = [&] { Context().gameRpcService->ExecuteCmd(std::make_shared<PollCommand>()); };
    const auto takeAway = [&] {
        ASSERT_TRUE(WaitFor("questionText"));
        client->run.Find("questionText")->GetInParents<PopUpDialog>()->CloseImmediate();
        EXPECT_FALSE(Shows("questionText"));
    };
    network.refuses = true;
    network.BreakAll();
    takeAway();
    poll();
    takeAway();
    network.refuses = false;
    poll();
    Answer("Error_NoInternetConnection");
    client->StepUntil([&] { return client->Service().IsConnected(); });

    server.orders.status = GatewayStatus::GW_UNDER_MAINTENANCE;
    poll();
    takeAway();
    server.orders.status = GatewayStatus::GW_OK;
    Answer("Message_MaintenanceDialog");
    EXPECT_TRUE(IsInGame());
}

TEST_F(LoginTest, AnOldProgramCanOnlyBeReplaced) {
    std::string opened;
    System::SetOpener([&](const std::string& address) {
        opened = address;
        return true;
    });
    server.orders.status = GatewayStatus::GW_FORCED_UPGRADE_REQUIRED;
    server.orders.newVersion.Ensure().latestVersion = "9.1";
    server.orders.newVersion->forcedUpgrade = true;
    server.orders.newVersion->androidUpgradeUrl = "https://store/page";
    PlayAsGuest();
    for (int i = 0; i < 2; ++i) {
        ASSERT_TRUE(WaitFor("questionText"));
        EXPECT_NE(client->run.TextOf(*client->run.Find("questionText")).find("9.1"), std::string::npos);
        Tap("btnConfirm");
        EXPECT_EQ(std::exchange(opened, ""), "https://store/page");
    }
    System::SetOpener({});
}

TEST_F(LoginTest, ARedirectAndALostConnectionAreFollowed) {
    Context().buildConfig->netConfig.maxAutoReconnectingMillsecs = 0;  // it asks the player at once
    server.orders.status = GatewayStatus::GW_REDIRECT;
    server.orders.redirectHost = "other";
    server.orders.redirectPort = 7;
    PlayAsGuest();
    client->StepUntil([&] { return Context().buildConfig->netConfig.host == "other"; });
    server.orders.status = GatewayStatus::GW_OK;
    ASSERT_TRUE(IsInGame()) << "nobody chooses twice how to log in";
    EXPECT_EQ(Context().buildConfig->netConfig.port, 7);

    network.refuses = true;
    network.BreakAll();
    for (int i = 0; i < 4; ++i) Answer("Error_NoInternetConnection");  // and from the login again
    EXPECT_NE(Context().buildConfig->netConfig.host, "other") << "it may be gone for good";
    network.refuses = false;
    Answer("Error_NoInternetConnection");
    EXPECT_TRUE(IsInGame());
}

TEST_F(LoginTest, WhereNoServerIsTheWaysToLogInComeBack) {
    network.refuses = true;
    PlayAsGuest();
    Answer("Error_NoInternetConnection");
    EXPECT_TRUE(WaitFor("btnGuestLogin", 20));
    EXPECT_FALSE(Shows("questionText"));
    network.refuses = false;
    PlayAsGuest();
    EXPECT_TRUE(IsInGame());
}

TEST_F(LoginTest, WhoReconnectsBeforeTheLoginIsLoggedIn) {
    network.refuses = true;
    PlayAsGuest();
    ASSERT_TRUE(WaitFor("questionText"));
    network.refuses = false;
    Answer("Error_NoInternetConnection");
    EXPECT_TRUE(IsInGame());
}

// Two hosts may each send the game to the other: then the player says when to go on.
TEST_F(LoginTest, RedirectsInCirclesHaveAnEnd) {
    PlayAsGuest();
    ASSERT_TRUE(IsInGame());
    server.orders.redirectHost = "other";
    server.orders.redirectPort = 7;
    server.orders.status = GatewayStatus::GW_REDIRECT;
    Context().gameRpcService->ExecuteCmd(std::make_shared<PollCommand>());
    ASSERT_TRUE(WaitFor("questionText"));
    const int connections = network.connections;
    client->StepUntil([] { return false; }, 5);
    EXPECT_EQ(network.connections, connections);
    server.orders.status = GatewayStatus::GW_OK;
    Answer("Disconnected_Message");
    EXPECT_TRUE(IsInGame());
}

TEST_F(LoginTest, AServerThatOnlyListensEndsInANewLogin) {
    PlayAsGuest();
    ASSERT_TRUE(IsInGame());
    network.fate = [](const std::string&) { return std::vector<Delivery>(); };
    Context().gameRpcService->ExecuteCmd(std::make_shared<PollCommand>());
    for (int i = 0; i < 3; ++i) {
        ASSERT_TRUE(WaitFor("questionText", 120));
        EXPECT_TRUE(Shows("MainDialog"));
        Answer("Error_NoInternetConnection");
    }
    EXPECT_TRUE(WaitFor("LoginDialog", 120)) << "it is not asked for ever";
    network.fate = {};
    if (WaitFor("questionText", 120)) Answer("Error_NoInternetConnection");
    EXPECT_TRUE(IsInGame());
}

// The server plays by newer rules: they are fetched while the player watches, and the login goes on with them.
TEST_F(LoginTest, ANewerConfigurationComesBeforeTheGame) {
    auto refusal = Refusal(1, false);
    server.orders.refusals[GameRequestType::Sync] = refusal;
    server.orders.header.Ensure().gameConfigInfo.Ensure().version = "2";  // its address leads nowhere
    server.answers[GameRequestType::GetLatestConfig] = [&](const std::string&, PlayerTO&) {
        server.orders.refusals.clear();
        RespGetLatestConfig response;
        response.config = Context().Config().Clone();
        response.config->root->version = "2";
        return protobuf::MessageWriter::ToBytes(response);
    };
    PlayAsGuest();
    ASSERT_TRUE(client->StepUntil([&] { return Shows("MainDialog") || Shows("questionText"); }, 600));
    EXPECT_FALSE(Shows("questionText"));
    EXPECT_TRUE(IsInGame());
    EXPECT_EQ(Context().gameConfigHandler->GetVersion().version, "2");
}

// Texts come while the player plays, and stay over a start.
TEST_F(LoginTest, AnnouncedTextsAreFetchedAndKept) {
    TestServer content;
    TranslationConfiguration table;
    table.version = "7";
    table.languageCode = "en";
    auto text = protobuf::Make<TranslationString>();
    text->id = "Login_Guest";
    text->translation = "Come aboard";
    table.label.Put(text->id, text);
    content.On("/english/config-7.bytes", "200 OK", protobuf::MessageWriter::ToBytes(table));
    ConfigInfo& announced = server.orders.header.Ensure().localisationInfo.Ensure();
    announced.version = "7";
    announced.urlToDownload = content.Url("/english");
    PlayAsGuest();
    ASSERT_TRUE(IsInGame());
    const auto isNew = [] { return Templates::Translate("Login_Guest") == "Come aboard"; };
    EXPECT_TRUE(client->StepUntil(isNew));
    EXPECT_NE(Templates::Translate("Login_Facebook"), "Missing Text") << "the table has only what is new";
    server.orders.header = {};
    client->run.Restart();
    EXPECT_TRUE(isNew());
}

TEST_F(LoginTest, AGameThatIsConnectedIsThereOnOtherDevices) {
    PlayAsGuest();
    ASSERT_TRUE(IsInGame());
    Facebook().answer = ServiceResult::Success;
    Context().facebookService->OpenFacebookLoginDialog({});
    Tap("facebookConnectButton");
    EXPECT_TRUE(client->StepUntil([&] { return !Context().player->coreInfo->linkedFacebookId.empty(); }));
    client->run.Restart();
    Answer("Facebook_FailedToLink");
    EXPECT_FALSE(Shows("facebookReward")) << "it has been paid";
    Tap("btnGuestLogin");
    ASSERT_TRUE(IsInGame()) << "without a warning: the game is safe";
    EXPECT_EQ(client->Player().playerId, "player1");
    for (const char* id : {SecureStorage::GuestKeychainId, SecureStorage::FacebookKeychainId}) {
        Context().secureStorage->DeleteValue(id);
    }
    client->run.Restart();
    Facebook().answer = ServiceResult::Success;
    ASSERT_TRUE(WaitFor("btnFacebookLogin"));
    Tap("btnFacebookLogin");
    ASSERT_TRUE(IsInGame());
    EXPECT_EQ(client->Player().playerId, "player1");
}

TEST_F(LoginTest, TheOtherGameOfAnAccountTakesThisOnesPlace) {
    Facebook().answer = ServiceResult::Success;
    ASSERT_TRUE(WaitFor("btnFacebookLogin"));
    Tap("btnFacebookLogin");
    ASSERT_TRUE(IsInGame());
    EXPECT_EQ(client->Player().playerId, "player1");
    EXPECT_EQ(Context().secureStorage->GetFacebookId(), "stand-in-user");
    EXPECT_TRUE(FacebookService::IsFacebookLinked(*client->Player().coreInfo)) << "nobody is asked to connect again";
    EXPECT_TRUE(WaitFor("FacebookLoginRewardPopup")) << "as the button promises";
    for (const char* id : {SecureStorage::GuestKeychainId, SecureStorage::FacebookKeychainId}) {
        Context().secureStorage->DeleteValue(id);
    }
    client->run.Restart();  // another device, so to speak
    PlayAsGuest();
    ASSERT_TRUE(IsInGame());
    EXPECT_EQ(client->Player().playerId, "player2");

    Facebook().answer = ServiceResult::Success;
    Context().facebookService->OpenFacebookLoginDialog({});
    Tap("facebookConnectButton");
    constexpr int kPlace = 1234;
    Context().leaderboardService->UpdatePlayerPositionBaseOnNewPosition(LeaderboardType::Global, kPlace);
    Answer("Facebook_FacebookAccountAlreadyLinked");
    EXPECT_TRUE(client->StepUntil([&] { return Context().player->playerId == "player1"; }, 60));
    EXPECT_TRUE(IsInGame());
    EXPECT_NE(Context().leaderboardService->GetPlayerPosition(LeaderboardType::Global), kPlace);
}

// The button to connect is in the profile, which closes while the other game comes, however long that takes.
TEST_F(LoginTest, AProfileThatClosesLeavesTheNextPlayerAlone) {
    Facebook().answer = ServiceResult::Success;
    ASSERT_TRUE(WaitFor("btnFacebookLogin"));
    Tap("btnFacebookLogin");
    ASSERT_TRUE(IsInGame());
    for (const double seconds : {0.0, 0.05, 0.2}) {
        PlayAsSomebodyNew();
        Facebook().answer = ServiceResult::Success;
        client->Player().stats.Ensure().gender = "Female";
        Context().rootUI->Open<LocalPlayerProfilePopup>(Action());
        Context().facebookService->OpenFacebookLoginDialog({});
        Tap("facebookConnectButton");
        network.fate = [seconds](const std::string& frame) { return std::vector<Delivery>{{frame, seconds}}; };
        Answer("Facebook_FacebookAccountAlreadyLinked");
        EXPECT_TRUE(client->StepUntil([&] { return Context().player->playerId == "player1"; }, 60)) << seconds;
        EXPECT_TRUE(IsInGame());
        network.fate = {};
        client->StepUntil([] { return false; }, 10);
        EXPECT_EQ(server.Player("player1").stats->gender, "") << seconds;
    }
}

// Somebody else's phone: their game stays theirs, also as a guest's.
TEST_F(LoginTest, AnotherAccountOnTheSameDeviceHasAGameOfItsOwn) {
    PlayAsGuest();
    ASSERT_TRUE(IsInGame());
    server.Player("player1").coreInfo->linkedFacebookId = "somebody";
    const auto logInBy = [&](const char* button) {
        server.orders.refusals[GameRequestType::Login] = Refusal(1, false);
        client->run.Restart();
        Facebook().answer = ServiceResult::Success;
        ASSERT_TRUE(WaitFor("questionText"));
        server.orders.refusals.clear();
        Answer("Disconnected_Message");
        Tap(button);
        if (Shows("guestButton")) Tap("guestButton");
        ASSERT_TRUE(IsInGame());
    };
    logInBy("btnFacebookLogin");
    EXPECT_EQ(client->Player().playerId, "player2");
    logInBy("btnGuestLogin");
    EXPECT_EQ(client->Player().playerId, "player1");
    client->run.Restart();
    Facebook().answer = ServiceResult::Success;
    ASSERT_TRUE(IsInGame());
    EXPECT_EQ(client->Player().playerId, "player1") << "not the game of the other account";
}

TEST_F(LoginTest, WhatWaitsToBeSeenIsNotTheNextPlayers) {
    Context().flagService->SetFlag(FlagService::Flag::SkipTutorial, true);  // a lesson would come before it
    PlayAsGuest();
    ASSERT_TRUE(IsInGame());
    Context().rootUI->Say("in its way");
    auto result = protobuf::Make<ReceivedNotification>();
    result->notificationId = "cup";
    result->notificationType = ReceivedNotificationType::TournamentRewards;
    result->tournamentRewardsNotificationTO.Ensure().rewards.Add(protobuf::Make<CurrencyAmount>("Premium", 50));
    Context().notificationRepository->OnReceived(result);
    auto attack = protobuf::Make<EventInfo>();
    attack->playerInfo.Ensure().playerName = "Red Moira";
    PromptNews(Context(), *attack);
    client->StepUntil([] { return false; }, 1);
    Context().secureStorage->DeleteValue(SecureStorage::GuestKeychainId);
    Context().gameReloader->ReShowLoginPage();
    PlayAsGuest();
    ASSERT_TRUE(IsInGame());
    EXPECT_EQ(client->Player().playerId, "player2");
    EXPECT_FALSE(client->StepUntil([&] { return Shows("TournamentRewardDialog") || Shows("NewsPromptDialog"); }, 10));
}

TEST_F(LoginTest, GiftsAreCreditedOnce) {
    const auto gems = [&] {
        const CurrencyAmount* balance = client->Player().coreInfo->currencies.Find("Premium");
        return balance ? balance->amount : 0;
    };
    const auto gift = [](CurrencyList& list, int amount) {
        CurrencyAmount& one = list.Add();
        one.currencyTemplateId = "Premium";
        one.amount = amount;
    };
    PlayAsGuest();
    ASSERT_TRUE(IsInGame());
    const int64_t before = gems();
    server.answers[GameRequestType::Sync] = [&](const std::string&, PlayerTO& player) {
        RespSync response;
        player.gameData->completedTutorialStage = 7;  // a lesson would come before them
        response.player = player.Clone();
        gift(response.offlineRewards, 3);  // the record has them
        gift(response.crmRewards, 5);      // and not these
        response.crateCleanResult.Ensure().removedCrateAmount = 2;
        return protobuf::MessageWriter::ToBytes(response);
    };
    server.answers[GameRequestType::ClaimCoupon] = [&](const std::string&, PlayerTO&) {
        RespClaimCoupon response;
        gift(response.couponRewards, 7);
        return protobuf::MessageWriter::ToBytes(response);
    };
    client->run.Restart();
    System::SetLaunchLink("tallowbay://open?action=coupon&campaign=ABC");
    ASSERT_TRUE(IsInGame());
    EXPECT_EQ(gems(), before + 12) << "before the player has seen them";
    for (const int64_t shown : {before + 7, before + 12}) {
        ASSERT_TRUE(WaitFor("collectButton"));
        EXPECT_LT(Context().playerCurrencyService->GetShownAmount(*client->Player().coreInfo, "Premium"), shown);
        Tap("collectButton");
        EXPECT_TRUE(client->StepUntil([&] { return !Shows("collectButton"); }, 3));  // the next one lets it fly past
    }
    ASSERT_TRUE(WaitFor("cratesRemovedText"));
    Tap("CratesRemovedPopup/closeButton");
    EXPECT_TRUE(WaitFor("CharacterMessageBubble")) << "who has kept the first ones";
    EXPECT_EQ(gems(), before + 12);
    server.answers.erase(GameRequestType::Sync);  // the coupon could be had again
    Context().gameReloader->ReLoginGame();
    ASSERT_TRUE(IsInGame());
    EXPECT_FALSE(WaitFor("collectButton", 3));
    server.answers[GameRequestType::ProcessInAppPurchase] = [&](const std::string&, PlayerTO&) {
        RespProcessInAppPurchase response;
        response.status = ProcessInAppPurchaseRespStatus::AlreadyProcessed;
        gift(response.currenciesGained, 150);
        return protobuf::MessageWriter::ToBytes(response);
    };
    dynamic_cast<StandInStore&>(*Context().outsideServices->store).answer = ServiceResult::Success;
    Context().purchaser().InitializePurchasing();
    EXPECT_TRUE(client->StepUntil([&] { return Context().purchaser().IsInitialized(); }));
    const int64_t owned = gems();
    Context().purchaser().BuyProductID("com.tallowbay.game.Starter", {});
    EXPECT_TRUE(WaitFor("ConfirmationPopup")) << "the player is told";
    EXPECT_EQ(gems(), owned);
}

// The server has it in its own record as soon as it has told of it.
TEST_F(LoginTest, CompensationIsCreditedOnceThoughACopyOfTheRecordComesBeforeTheMainScreen) {
    PlayAsGuest();
    ASSERT_TRUE(IsInGame());
    const int64_t before = AmountOf(*client->Player().coreInfo, CurrencyType::Premium);
    server.answers[GameRequestType::Sync] = [this](const std::string&, PlayerTO& player) {
        RespSync response;
        response.player = player.Clone();
        response.crmRewards = ListOf(CurrencyType::Premium, 5);
        PlayerCurrencyService().TopUpCurrency(*player.coreInfo, response.crmRewards);
        server.orders.header.Ensure().player = player.Clone();  // with the next answer
        return protobuf::MessageWriter::ToBytes(response);
    };
    server.answers[GameRequestType::ClaimCoupon] = [this](const std::string&, PlayerTO&) {
        server.orders.header = {};
        return protobuf::MessageWriter::ToBytes(RespClaimCoupon());
    };
    client->run.Restart();
    System::SetLaunchLink("tallowbay://open?action=coupon&campaign=ABC");
    ASSERT_TRUE(IsInGame());
    EXPECT_EQ(AmountOf(*client->Player().coreInfo, CurrencyType::Premium), before + 5);
}

TEST_F(LoginTest, ACodeThatTheServerHasNotHeardIsFollowedByTheNextLogin) {
    PlayAsGuest();
    ASSERT_TRUE(IsInGame());
    const int64_t before = AmountOf(*client->Player().coreInfo, CurrencyType::Premium);
    server.answers[GameRequestType::ClaimCoupon] = [](const std::string&, PlayerTO& player) {
        RespClaimCoupon response;
        response.couponRewards = ListOf(CurrencyType::Premium, 700);
        PlayerCurrencyService().TopUpCurrency(*player.coreInfo, response.couponRewards);
        return protobuf::MessageWriter::ToBytes(response);
    };
    bool isAsked = false;
    network.losesRequest = [&isAsked](const std::string& frame) {
        const auto message = protobuf::MessageReader::Read<ReqGatewayMessage>(std::string_view(frame).substr(4));
        const auto request = protobuf::MessageReader::Read<RpcRequest>(message->rpcPayload);
        const bool isClaim = request->requestType == static_cast<int32_t>(GameRequestType::ClaimCoupon);
        isAsked |= isClaim;
        return isClaim;
    };
    client->run.Restart();
    System::SetLaunchLink("tallowbay://open?action=coupon&campaign=ABC");
    ASSERT_TRUE(client->StepUntil([&] { return isAsked; }, 60));
    network.losesRequest = {};
    Context().gameReloader->ReLoginGame();
    ASSERT_TRUE(IsInGame());
    EXPECT_EQ(AmountOf(*client->Player().coreInfo, CurrencyType::Premium), before + 700);
}

TEST_F(LoginTest, ACodeThatEndsTheLoginIsNotFollowedAgain) {
    PlayAsGuest();
    ASSERT_TRUE(IsInGame());
    server.orders.refusals[GameRequestType::ClaimCoupon] = Refusal(1, true);
    client->run.Restart();
    System::SetLaunchLink("tallowbay://open?action=coupon&campaign=ABC");
    for (int messages = 0; messages < 2; ++messages) {  // the code has failed, and the game begins anew
        ASSERT_TRUE(WaitFor("questionText"));
        Tap("btnConfirm");
    }
    EXPECT_TRUE(IsInGame());
}

TEST_F(LoginTest, ACodeFollowedWhilePlayingSaysWhyItPaysNothing) {
    PlayAsGuest();
    ASSERT_TRUE(IsInGame());
    server.answers[GameRequestType::ClaimCoupon] = [](const std::string&, PlayerTO&) {
        RespClaimCoupon response;
        response.status = ClaimCouponStatus::ExpiredCoupon;
        return protobuf::MessageWriter::ToBytes(response);
    };
    System::OnLink()("tallowbay://open?action=coupon&campaign=ABC");
    Answer("ClaimCoupon_ExpiredCouponFailure");
}

// The link with the code may be what brings a player back after a long time.
TEST_F(LoginTest, ACodeFollowedBeforeTheGameIsBackPaysOnce) {
    client->run.SetOwnClock();
    PlayAsGuest();
    ASSERT_TRUE(IsInGame());
    server.answers[GameRequestType::ClaimCoupon] = [](const std::string&, PlayerTO& player) {
        RespClaimCoupon response;
        response.couponRewards = ListOf(CurrencyType::Premium, 700);
        PlayerCurrencyService().TopUpCurrency(*player.coreInfo, response.couponRewards);
        return protobuf::MessageWriter::ToBytes(response);
    };
    enum Moment { BeforeTheQuestion, BeforeTheAnswer, DuringTheLogin };
    for (const Moment moment : {BeforeTheQuestion, BeforeTheAnswer, DuringTheLogin}) {
        const int64_t before = AmountOf(*client->Player().coreInfo, CurrencyType::Premium);
        const auto followAt = [moment](Moment now) {
            if (now == moment) System::OnLink()("tallowbay://open?action=coupon&campaign=ABC");
        };
        client->run.SkipTime(90 * 60);
        followAt(BeforeTheQuestion);
        ASSERT_TRUE(WaitFor("questionText"));
        followAt(BeforeTheAnswer);
        Answer("Session_Expired_ReloadGame_Info");
        followAt(DuringTheLogin);
        ASSERT_TRUE(IsInGame());
        EXPECT_FALSE(WaitFor("questionText", 40)) << "it pays";
        EXPECT_EQ(AmountOf(*client->Player().coreInfo, CurrencyType::Premium), before + 700);
    }
}

TEST_F(LoginTest, ACodeAndALinkedAccountPayThoughTheLineIsLostForLongBeforeTheAnswer) {
    client->run.SetOwnClock();
    PlayAsGuest();
    ASSERT_TRUE(IsInGame());
    int claims = 0;
    server.answers[GameRequestType::ClaimCoupon] = [&claims](const std::string&, PlayerTO&) {
        ++claims;
        RespClaimCoupon response;
        response.couponRewards = ListOf(CurrencyType::Premium, 700);
        return protobuf::MessageWriter::ToBytes(response);
    };
    Facebook().answer = ServiceResult::Success;
    const auto wait = [this](double seconds) { client->StepUntil([] { return false; }, seconds); };
    const auto gained = [&](auto ask) {
        wait(3);
        const int64_t before = AmountOf(*client->Player().coreInfo, CurrencyType::Premium);
        network.fate = [](const std::string&) { return std::vector<Delivery>(); };
        ask();
        wait(3);
        network.fate = {};
        network.refuses = true;
        network.BreakAll();
        wait(45);
        ask();  // once more, as it says
        wait(1);
        network.refuses = false;
        wait(5);
        return AmountOf(*client->Player().coreInfo, CurrencyType::Premium) - before;
    };
    EXPECT_EQ(gained([] { System::OnLink()("tallowbay://open?action=coupon&campaign=ABC"); }), 700);
    EXPECT_EQ(claims, 1);
    const auto link = [this] {
        Context().rootUI->StartRoutine(Context().facebookService->LinkWithFacebookAndWaitForFriends({}));
    };
    EXPECT_GT(gained(link), 0) << "its gift";
    EXPECT_EQ(client->Player().coreInfo->linkedFacebookId, "stand-in-user");
}

TEST_F(LoginTest, CardsThatWereBeingTakenWaitAgain) {
    PlayAsGuest();
    ASSERT_TRUE(IsInGame());
    const auto& gifts = Context().friendsService->SocialGiftNotifications();
    server.Tell("player1", [](OfflineGame& game) { return GenerateSocialGiftNotification(game, true); });
    ASSERT_TRUE(client->Ask(std::make_shared<PollCommand>()));
    ASSERT_EQ(gifts.size(), 1u);
    network.refuses = true;
    network.BreakAll();
    EXPECT_FALSE(GiftActions::ClaimCards(Context(), std::string(gifts[0].id), {}).empty());
    EXPECT_TRUE(gifts.empty());
    network.refuses = false;
    Context().gameReloader->ReLoginGame();
    ASSERT_TRUE(IsInGame());
    EXPECT_EQ(gifts.size(), 1u);
}

TEST_F(LoginTest, APurchaseThatGotStuckComesWithTheNextLogin) {
    PlayAsGuest();
    ASSERT_TRUE(IsInGame());
    const auto open = [&] {
        Context().purchaser().InitializePurchasing();
        EXPECT_TRUE(client->StepUntil([&] { return Context().purchaser().IsInitialized(); }));
    };
    dynamic_cast<StandInStore&>(*Context().outsideServices->store).answer = ServiceResult::Success;
    open();
    network.losesRequest = [](const std::string&) { return true; };
    Context().purchaser().BuyProductID("com.tallowbay.game.Starter", {});
    client->StepUntil([] { return false; }, 5);
    EXPECT_EQ(client->Player().stats->totalUSDSpent, 0);
    network.losesRequest = {};
    client->run.Restart();
    ASSERT_TRUE(IsInGame());
    open();
    EXPECT_TRUE(client->StepUntil([&] { return client->Player().stats->totalUSDSpent > 0; }));
    EXPECT_FALSE(Shows("LoadingDialog"));
}

// If the server were asked about it while one record replaces the other, the gems would be missing in both.
TEST_F(LoginTest, APurchaseThatIsPaidDuringALoginComesAfterIt) {
    PlayAsGuest();
    ASSERT_TRUE(IsInGame());
    auto& store = dynamic_cast<StandInStore&>(*Context().outsideServices->store);
    store.answer = ServiceResult::Success;
    Context().purchaser().InitializePurchasing();
    ASSERT_TRUE(client->StepUntil([&] { return Context().purchaser().IsInitialized(); }));
    network.fate = [](const std::string& frame) { return std::vector<Delivery>{{frame, 3}}; };
    store.answerAfterSeconds = 1;
    Context().purchaser().BuyProductID("com.tallowbay.game.Starter", {});
    Context().gameReloader->ReLoginGame();
    ASSERT_TRUE(IsInGame());
    EXPECT_TRUE(client->StepUntil([&] { return client->Player().stats->totalUSDSpent > 0; }));
}

TEST_F(LoginTest, AVideoThatEndsDuringALoginPaysAfterIt) {
    PlayAsGuest();
    ASSERT_TRUE(IsInGame());
    auto& adverts = dynamic_cast<StandInAdverts&>(*Context().outsideServices->adverts);
    adverts.answer = ServiceResult::Success;
    adverts.Load(Advert::Rewarded, {});
    client->StepUntil([] { return false; }, 1);
    const auto spins = [](const PlayerTO& player) { return AmountOf(*player.coreInfo, CurrencyType::Spins); };
    const int64_t before = spins(client->Player());
    network.fate = [](const std::string& frame) { return std::vector<Delivery>{{frame, 3}}; };
    adverts.answerAfterSeconds = 2;
    Context().videoRewardsService->OnVideoRewardClicked("adSpins", {});
    Context().gameReloader->ReLoginGame();
    ASSERT_TRUE(IsInGame());
    network.fate = {};
    client->StepUntil([] { return false; }, 5);
    ASSERT_TRUE(client->Ask(std::make_shared<PollCommand>()));
    EXPECT_GT(spins(client->Player()), before);
    EXPECT_EQ(spins(client->Player()), spins(server.Player("player1")));
}

// If the server took a part of it, that would spend what was never earned, and put two things into one cell of the
// board.
TEST_F(LoginTest, WhatWasDoneHereWhileSomebodyPlayedOnAnotherDeviceIsLeftOut) {
    using protobuf::MessageReader, protobuf::MessageWriter;
    PlayAsGuest();
    ASSERT_TRUE(IsInGame());
    ASSERT_TRUE(client->Ask(std::make_shared<PollCommand>()));
    network.refuses = true;
    network.BreakAll();
    constexpr int kDone = 25;  // more than one request tells
    for (int i = 1; i <= kDone; ++i) {
        TutorialProgress::CompleteTutorialFlag(*client->Player().gameData, "here" + std::to_string(i),
                                               client->Service());
    }
    const auto askElsewhere = [&](RpcRequest& request) {
        ReqHeaders header;
        header.deviceId = "another";
        request.rpcHeader = MessageWriter::ToBytes(header);
        ReqGatewayMessage message;
        message.rpcPayload = MessageWriter::ToBytes(request);
        const GameServer::Answer answer = server.Handle(MessageWriter::ToBytes(message));
        return MessageReader::Read<RpcResponse>(MessageReader::Read<RespGatewayMessage>(answer.payload)->rpcPayload);
    };
    RpcRequest login, play;
    ReqLogin account;
    account.guestUUID = Context().secureStorage->GetGuestUserId();
    login.requestType = static_cast<int32_t>(GameRequestType::Login);
    login.requestBody = MessageWriter::ToBytes(account);
    login.timestamp = 1;
    play.authenticationTicket = MessageReader::Read<RespLogin>(askElsewhere(login)->responseBody)->ticket;
    play.requestType = static_cast<int32_t>(GameRequestType::Poll);
    CompleteTutorialFlagAuditChange there;
    there.audit.tutorialStageName = "there";
    there.auditHeaders.Ensure().seq = server.Player("player1").coreInfo->auditSeq;
    UntoldAudits::Write(there, play.auditChanges.Add());
    askElsewhere(play);

    network.refuses = false;
    Answer("Error_DeviceLoggedOut");
    ASSERT_TRUE(IsInGame());
    Answer("OutOfSync_MessageFormat");
    for (const PlayerTO* record : {&client->Player(), &server.Player("player1")}) {
        EXPECT_TRUE(PlayerService::HasCompletedTutorialFlag(*record->gameData, "there"));
        EXPECT_FALSE(PlayerService::HasCompletedTutorialFlag(*record->gameData, "here" + std::to_string(kDone)));
    }
    TutorialProgress::CompleteTutorialFlag(*client->Player().gameData, "next", client->Service());
    ASSERT_TRUE(client->Ask(std::make_shared<PollCommand>()));
    EXPECT_TRUE(PlayerService::HasCompletedTutorialFlag(*server.Player("player1").gameData, "next"));
}

// Or whoever has played on another device meanwhile would read that moves were undone, though nobody made any here.
TEST_F(LoginTest, NothingIsDoneOnTheBoardWhileItWaitsForWhoeverComesBack) {
    server.BeginAs(DeviceFiles::Read(SOURCE_FOLDER "/tests/plays/players/waiting-crates.json").value());
    PlayAsGuest();
    ASSERT_TRUE(IsInGame());
    client->StepUntil([] { return false; }, 10);
    const int64_t done = Context().auditSeq;
    client->run.SetOwnClock();
    client->run.SkipTime(8 * 3600);
    ASSERT_TRUE(WaitFor("questionText"));
    client->StepUntil([] { return false; }, 5);
    EXPECT_EQ(Context().auditSeq, done);
    Answer("Session_Expired_ReloadGame_Info");
    ASSERT_TRUE(IsInGame());
    client->StepUntil([] { return false; }, 5);
    for (const MergeItemTO& item : std::as_const(*client->Player().gameData).mergeItems) {
        EXPECT_EQ(item.bubbleStartTime, 0);
        EXPECT_TRUE(!item.useNeedCooldown || item.useCooldownStartTime != 0) << "the new login sees to it";
    }
}

TEST_F(LoginTest, WhoHasErasedAConnectedGameMayConnectWithAnotherAccount) {
    PlayAsGuest();
    ASSERT_TRUE(IsInGame());
    server.Player("player1").coreInfo->linkedFacebookId = "somebody";
    client->run.Restart();
    ASSERT_TRUE(IsInGame());
    Context().gameReloader->EraseGame();
    Facebook().answer = ServiceResult::Success;
    ASSERT_TRUE(WaitFor("btnFacebookLogin"));
    Tap("btnFacebookLogin");
    ASSERT_TRUE(IsInGame());
    EXPECT_EQ(client->Player().playerId, "player2");
    Context().gameReloader->EraseGame();
    Facebook().answer = ServiceResult::Cancelled;
    ASSERT_TRUE(WaitFor("btnFacebookLogin"));
    Tap("btnFacebookLogin");
    EXPECT_FALSE(client->StepUntil([&] { return Shows("MainDialog"); }, 5)) << "nobody was asked for the account";
}

TEST_F(LoginTest, AnErasedGameStaysAway) {
    PlayAsGuest();
    ASSERT_TRUE(IsInGame());
    Context().gameReloader->EraseGame();
    EXPECT_FALSE(WaitFor("questionText")) << "nobody is logged out any more";
    ASSERT_TRUE(WaitFor("btnLanguage"));
    Tap("btnLanguage");
    Tap("LanguagePopupElement#2");
    client->StepUntil([] { return false; }, 5);
    EXPECT_FALSE(Shows("MainDialog"));
    EXPECT_TRUE(Shows("btnGuestLogin"));
}

// The game goes on by itself meanwhile, and the connection is there.
TEST_F(LoginTest, WhoThinksAboutHowToLogInIsNotToldThatTheyAreLoggedOut) {
    PlayAsGuest();
    ASSERT_TRUE(IsInGame());
    Context().gameReloader->EraseGame();
    Facebook().answer = ServiceResult::Cancelled;
    ASSERT_TRUE(WaitFor("btnFacebookLogin"));
    Tap("btnFacebookLogin");
    EXPECT_FALSE(WaitFor("questionText", 60));
    PlayAsGuest();
    EXPECT_TRUE(IsInGame());
}

TEST_F(LoginTest, AnotherLanguageIsToldToTheServerAndStays) {
    ASSERT_TRUE(WaitFor("btnLanguage"));
    Tap("btnLanguage");
    Tap("LanguagePopupElement#2");
    PlayAsGuest();
    ASSERT_TRUE(IsInGame());
    EXPECT_EQ(Context().localisation->GetLanguage(), Language::German);
    EXPECT_TRUE(client->StepUntil([&] { return server.Player("player1").coreInfo->language == Language::German; }));
    client->run.Restart();
    ASSERT_TRUE(IsInGame());
    EXPECT_EQ(Context().localisation->GetLanguage(), Language::German);
}

}  // namespace
