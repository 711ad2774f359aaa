// The client's connection to the game server, by what goes over the wire and when.
#include <arpa/inet.h>
#include <gtest/gtest.h>
#include <sys/resource.h>

#include <cstdlib>
#include <random>

#include "app/LocalisationRepository.h"
#include "app/ServerTime.h"
#include "config/GameConfigHandler.h"
#include "engine/device/System.h"
#include "engine/device/Time.h"
#include "engine/scene/Scene.h"
#include "game/board/items/MergeItemService.h"
#include "game/cards/CardCache.h"
#include "model/PlayerCurrencyService.h"
#include "model/PlayerService.h"
#include "net/NetworkHelper.h"
#include "net/NotificationRepository.h"
#include "net/PullingRepository.h"
#include "schema/audit_types.h"
#include "schema/board.h"
#include "schema/currency_types.h"
#include "schema/friends.h"
#include "schema/items.h"
#include "schema/land_progress.h"
#include "schema/shop.h"
#include "schema/shop_requests.h"
#include "schema/social_requests.h"
#include "schema/spin.h"
#include "schema/tribe_requests.h"
#include "services/StandIns.h"
#include "social/base/FriendsService.h"
#include "tests/net/NetClient.h"
#include "tutorial/TutorialProgress.h"

namespace {

using protobuf::Make;
using protobuf::MessageReader;
using protobuf::MessageWriter;
using AskTribe = GameServiceCommand<ReqGetTribeUpdate, RespGetTribeUpdate, GameRequestType::GetTribeUpdate>;

class BackendTest : public testing::Test {
protected:
    struct Sent {
        double time;
        Shared<ReqGatewayMessage> message;
        Shared<RpcRequest> request;
    };
    BackendTest() {
        client.network = &network;
        server.answers[GameRequestType::GetTribeUpdate] = [](const std::string&, PlayerTO&) {
            return MessageWriter::ToBytes(RespGetTribeUpdate());
        };
        network.losesRequest = [this](const std::string& frame) {
            Sent one{Routines::Now()};
            one.message = MessageReader::Read<ReqGatewayMessage>(std::string_view(frame).substr(4));
            one.request = MessageReader::Read<RpcRequest>(one.message->rpcPayload);
            sent.push_back(one);
            return false;
        };
        EXPECT_TRUE(client.Start());
        login = sent.front();
        sent.clear();
        start = Routines::Now();
    }

    void Advance(double seconds) {
        client.StepUntil([] { return false; }, seconds, 0.05);
    }
    void Act(int times = 1) {
        for (int i = 0; i < times; ++i) {
            TutorialProgress::CompleteTutorialFlag(*client.Player().gameData, "act" + std::to_string(++acts),
                                                   client.Service());
        }
    }
    std::string Times() const {  // of the requests, in whole seconds
        std::string times;
        for (const Sent& one : sent) times += std::to_string(static_cast<int>(one.time - start)) + " ";
        return times;
    }
    void SetClockByFrames() {  // until the test ends it
        const double zero = static_cast<double>(Time::DeviceUtcMs()) - Routines::Now() * 1000;
        Time::SetDeviceClock([zero] { return static_cast<int64_t>(zero + Routines::Now() * 1000); });
    }
    bool Asks() { return client.run.Find("questionText") != nullptr; }
    std::shared_ptr<AskTribe> Ask(const char* tribe = "t") {
        const auto command = std::make_shared<AskTribe>();
        command->request.tribeId = tribe;
        client.Service().ExecuteCmd(command);
        return command;
    }

    NetClient client{testing::UnitTest::GetInstance()->current_test_info()->name()};
    GameServer server;
    LocalNetwork network{server};
    std::vector<Sent> sent;
    Sent login;
    double start = 0;
    int acts = 0;
};

TEST_F(BackendTest, ARequestSaysWhoAsksAndWhatWasDoneBefore) {
    client.Context().auditSeq = client.Service().UpdateAuditsSeq(41);
    Act(3);
    const auto command = Ask("mine");
    client.Context().pullingRepository->SetPlayerNotification(false);  // changes the next request, not this one
    Advance(1);
    ASSERT_EQ(sent.size(), 1u);
    const GatewayRequestHeader& gateway = *sent[0].message->header;
    const RpcRequest& request = *sent[0].request;
    EXPECT_EQ(gateway.tokenid, std::to_string(request.id));
    EXPECT_EQ(gateway.authentication, client.Context().ticketService->ticket);
    const std::string json = protobuf::ToJson(gateway);
    EXPECT_NE(json.find(R"("service": "gameservice")"), json.npos) << json;
    EXPECT_NE(json.find(R"("platform": "IOS")"), json.npos) << json;
    for (const char* absent : {"shard", "userId"}) EXPECT_EQ(json.find(absent), json.npos) << json;
    EXPECT_EQ(login.message->header->service, "identityservice");
    EXPECT_TRUE(login.message->header->authentication.IsNull());
    EXPECT_EQ(login.request->id, 1);
    ASSERT_EQ(request.auditChanges.size(), 3u);
    for (int i = 0; i < 3; ++i) {
        const AuditChangeRequest& audit = request.auditChanges[static_cast<size_t>(i)];
        EXPECT_EQ(audit.id, i);
        EXPECT_EQ(MessageReader::Read<AuditHeaders>(audit.header)->seq, 41 + i);
    }
    const auto header = MessageReader::Read<ReqHeaders>(request.rpcHeader);
    EXPECT_TRUE(header->pullingFlags->pullPlayerNotification);
    EXPECT_EQ(header->gameConfigVersion, client.Context().gameConfigHandler->GetVersion().version);
    EXPECT_EQ(header->deviceId, System::DeviceId());
    EXPECT_EQ(MessageReader::Read<ReqGetTribeUpdate>(request.requestBody)->tribeId, "mine");
}

// Requests that come later wait behind it. The server has heard it each time, and does it once.
TEST_F(BackendTest, SilenceIsAskedAgainAndThenThePlayerIs) {
    network.fate = [](const std::string&) { return std::vector<Delivery>(); };
    const auto command = Ask("first"), next = Ask("next");
    Advance(19);
    EXPECT_EQ(Times(), "0 5 10 15 ");
    EXPECT_FALSE(Asks());
    EXPECT_GT(sent[1].request->id, sent[0].request->id);
    Advance(2);
    EXPECT_TRUE(Asks());
    EXPECT_FALSE(command->IsOver());
    network.fate = {};
    client.run.Tap("btnConfirm");
    Advance(1);
    EXPECT_TRUE(command->response && next->response);
    EXPECT_EQ(server.repeats, 5);
}

TEST_F(BackendTest, AConnectionThatIsGoneWithoutAWordIsReplaced) {
    network.fate = [this, first = network.connections](const std::string& frame) {
        return network.connections == first ? std::vector<Delivery>() : std::vector<Delivery>{{frame}};
    };
    const auto command = Ask();
    Advance(25);
    EXPECT_TRUE(command->response);
    EXPECT_EQ(Times(), "0 5 10 15 ");
    EXPECT_FALSE(Asks()) << "there is nothing that the player could do better";
}

TEST_F(BackendTest, ASlowLineIsNotTakenForOneThatIsGone) {
    constexpr double kLate = 16;
    network.fate = [](const std::string& frame) { return std::vector<Delivery>{{frame, kLate}}; };
    const auto first = Ask();
    Advance(30);
    client.run.Tap("btnConfirm");  // the line was fast until now, so the game asks whether to try again
    Advance(kLate + 1);
    EXPECT_TRUE(first->response);
    const auto next = Ask("next");
    Advance(2 * kLate + 1);  // it waits behind a request for news
    EXPECT_TRUE(next->response);
    EXPECT_FALSE(Asks());
}

// Also if the player leaves the game for a moment again and again.
TEST_F(BackendTest, WhatIsDoneOnASlowLineGoesWithTheNextRequest) {
    constexpr double kLate = 12;
    network.fate = [](const std::string& frame) { return std::vector<Delivery>{{frame, kLate}}; };
    for (int i = 0; i < 30; ++i) {
        Act();
        client.run.GetApp().GetScene().PauseChanged(true);
        client.run.GetApp().GetScene().PauseChanged(false);
        Advance(2);
    }
    const auto command = Ask();
    Advance(3 * kLate + 1);
    EXPECT_TRUE(command->response) << "others wait before it";
}

// With late answers whoever spins would wait half a minute for rankings that nobody looks at.
TEST_F(BackendTest, WhatThePlayerDoesGoesBeforeRankings) {
    network.fate = [](const std::string& frame) { return std::vector<Delivery>{{frame, 2}}; };
    Ask("under way");
    for (int i = 0; i < 3; ++i) {
        Act(8);
        client.Service().ExecuteCmd(std::make_shared<GetLeaderboardCommand>());
    }
    Act(8);
    Ask("asked last");
    Advance(20);
    std::string types;
    size_t audits = 0;
    for (const Sent& one : sent) {
        types += std::to_string(one.request->requestType) + " ";
        EXPECT_LE(one.request->auditChanges.size(), 10u);
        audits += one.request->auditChanges.size();
    }
    EXPECT_EQ(types, "37 1 1 1 37 11 11 11 ");
    EXPECT_EQ(audits, 32u);
}

// Whoever spins while a ranking is on its way does not wait for it. The ranking comes later.
TEST_F(BackendTest, ARankingOnItsWayStopsNobody) {
    network.fate = [](const std::string& frame) { return std::vector<Delivery>{{frame, 4}}; };
    const auto ranking = std::make_shared<GetLeaderboardCommand>();
    client.Service().ExecuteCmd(ranking);
    Advance(1);
    const auto command = Ask();
    Advance(4.5);
    EXPECT_TRUE(command->response);
    EXPECT_FALSE(ranking->IsOver());
    Advance(5);
    EXPECT_TRUE(ranking->response);
}

// A request is sent twice, and something happens in between: only the second answer tells of it.
TEST_F(BackendTest, NewsAreHeardFromLateAnswers) {
    int heard = 0;
    client.Context().notificationRepository->AddReceiveListener(
        ReceivedNotificationType::SocialGift, Unowned([&heard](const ReceivedNotification&) { ++heard; }));
    network.fate = [](const std::string& frame) { return std::vector<Delivery>{{frame, 6}}; };
    const auto command = Ask();
    Advance(1);
    server.Tell(server.LastPlayerId(), [](OfflineGame& game) { return GenerateSocialGiftNotification(game, true); });
    Advance(5.5);
    EXPECT_TRUE(command->response);
    EXPECT_EQ(heard, 0);
    Advance(6);
    EXPECT_EQ(heard, 1);
}

TEST_F(BackendTest, NewsAreHeardAfterARefusal) {
    int heard = 0;
    client.Context().notificationRepository->AddReceiveListener(
        ReceivedNotificationType::SocialGift, Unowned([&heard](const ReceivedNotification&) { ++heard; }));
    server.Tell(server.LastPlayerId(), [](OfflineGame& game) { return GenerateSocialGiftNotification(game, true); });
    server.answers[GameRequestType::GetTribeUpdate] = [](const std::string&, PlayerTO&) -> std::string {
        throw RequestRefused("no");
    };
    Ask();
    Advance(1);
    EXPECT_EQ(heard, 0);
    server.answers.clear();
    Ask();
    Advance(1);
    EXPECT_EQ(heard, 1);
}

// After a login the game asks for a dozen rankings, and nobody should lose what they build meanwhile.
TEST_F(BackendTest, RankingsTellWhatWasDoneSinceTheyWereAskedFor) {
    network.fate = [](const std::string& frame) { return std::vector<Delivery>{{frame, 2}}; };
    for (int i = 0; i < 4; ++i) client.Service().ExecuteCmd(std::make_shared<GetLeaderboardCommand>());
    Act(12);
    Advance(5);
    std::string audits;
    for (const Sent& one : sent) audits += std::to_string(one.request->auditChanges.size()) + " ";
    EXPECT_EQ(audits, "0 10 2 ");
}

// Requests that wait for their turn are answered as well. The next quick answer sets the game's clock right.
TEST_F(BackendTest, AServerThatIsAlwaysLateIsHeard) {
    SetClockByFrames();
    client.Context().serverTime.Create();
    double delay = 7;
    network.fate = [&](const std::string& frame) { return std::vector<Delivery>{{frame, delay}}; };
    const auto first = Ask("first"), second = Ask("second");
    Advance(15);
    EXPECT_TRUE(first->response && second->response);
    EXPECT_FALSE(Asks());
    delay = 0.25;
    Ask();
    Advance(1);
    EXPECT_NEAR(static_cast<double>(client.Context().serverTime->NowMs() - Time::DeviceUtcMs()), 0, 500);
    Time::SetDeviceClock({});
}

// Else events would seem to be over while they run, and the game would pay what the server has not.
TEST_F(BackendTest, ADeviceClockThatIsSetBackTakesNoTimeBack) {
    const int64_t deviceMs = Time::DeviceUtcMs();
    Time::SetDeviceClock([deviceMs] { return deviceMs; });
    Advance(1);
    const int64_t before = client.Context().serverTime->NowMs();
    Ask();
    client.Step();  // the answer is heard in the next frame, before all else
    for (const int64_t days : {8, 16}) {
        Time::SetDeviceClock([=] { return deviceMs - days * DayMS; });
        Advance(1);
        EXPECT_NEAR(static_cast<double>(client.Context().serverTime->NowMs() - before), 0, 500) << days;
    }
    Time::SetDeviceClock({});
}

// The client sends its login again meanwhile, and the ticket of the first answer must stay valid.
TEST_F(BackendTest, ALateLoginIsOne) {
    network.fate = [](const std::string& frame) { return std::vector<Delivery>{{frame, 6}}; };
    ASSERT_TRUE(client.Start());
    const auto command = Ask();
    Advance(15);
    EXPECT_TRUE(command->response);
    EXPECT_GT(server.repeats, 0);
}

TEST_F(BackendTest, AnIdleClientTellsWhatWasDone) {
    Act(25);
    Advance(4);
    EXPECT_EQ(Times(), "");
    Advance(3);
    std::string audits;
    for (const Sent& one : sent) audits += std::to_string(one.request->auditChanges.size()) + " ";
    EXPECT_EQ(audits, "10 10 5 ");
    sent.clear();
    Advance(30);
    EXPECT_TRUE(sent.empty()) << "there is nothing to tell";
    client.Service().SwitchOnSilentMode();
    Act();
    Advance(60);
    EXPECT_TRUE(sent.empty()) << "before the login is over";
}

TEST_F(BackendTest, WithoutInternetThePlayerMayTryThreeTimes) {
    System::SetOnline(false);
    const auto command = Ask();
    for (int attempt = 1; attempt <= 3; ++attempt) {
        Advance(1);
        ASSERT_TRUE(Asks()) << attempt;
        EXPECT_TRUE(client.run.TextOf(*client.run.Find("questionText")).ends_with("(1)"));
        client.run.Tap("btnConfirm");
        Advance(4);
        EXPECT_TRUE(client.run.Find("LoadingDialog"));
        Advance(2);
    }
    EXPECT_TRUE(client.run.Find("LoginDialog"));
}

// A request counts for the moment in which it was made, as an event may have ended since.
TEST_F(BackendTest, AllThatWasAskedWithoutInternetIsAnsweredAfterwards) {
    SetClockByFrames();
    for (int loss = 1; loss <= 4; ++loss) {  // more than the attempts that each of them has
        System::SetOnline(false);
        sent.clear();
        const int64_t askedMs = client.Context().serverTime->NowMs();
        const auto first = Ask(), second = Ask();
        Advance(1);
        System::SetOnline(true);
        client.run.Tap("btnConfirm");
        Advance(2);
        EXPECT_TRUE(first->response) << loss;
        EXPECT_TRUE(second->response) << loss;
        EXPECT_EQ(MessageReader::Read<ReqHeaders>(sent.at(0).request->rpcHeader)->time, askedMs);
    }
    Time::SetDeviceClock({});
}

TEST_F(BackendTest, ADropIsMendedSilentlyForThreeMinutes) {
    network.refuses = true;
    network.BreakAll();
    SetClockByFrames();
    Advance(1);
    network.connections = 0;
    Advance(170);
    EXPECT_GT(network.connections, 150);
    EXPECT_LT(network.connections, 175) << "about one attempt a second";
    EXPECT_FALSE(Asks());
    Advance(15);
    EXPECT_TRUE(Asks());
    Time::SetDeviceClock({});
}

// The server's copy of the record brings what others did; the client's own part only when it was out of step.
TEST_F(BackendTest, ACopyOfTheRecordReplacesWhatItShould) {
    Shared<RespHeaders> header = Make<RespHeaders>();
    header->player = client.Player().Clone();
    header->player->coreInfo->landProgress->landNumber = 7;
    header->player->gameData->completedTutorialFlags.push_back("server's");
    header->player->gameData->playerSettings = {};  // nobody has changed them
    header->player->social->friends.emplace_back("one who was removed");
    for (const char* id : {"a", "b", "a"}) {
        auto& notification = header->notifications.Add();
        notification.notificationId = id;
        notification.notificationType = ReceivedNotificationType::Raid;
    }
    int raids = 0;
    client.Context().notificationRepository->AddReceiveListener(ReceivedNotificationType::Raid,
                                                                Unowned([&](const ReceivedNotification&) { ++raids; }));
    server.orders.header = header;
    Ask();
    Act();  // the copy does not know of this
    client.Context().friendsService->SendMessage("moira", "Ahoy!");
    Advance(1);
    EXPECT_EQ(client.Player().coreInfo->landProgress->landNumber, 1);
    EXPECT_TRUE(client.Player().social->friends.empty());
    Ask();
    MergeItemService& board = *client.Context().mergeItemService;
    const auto isOpen = [](const MergeItemTO& item) { return item.mergeItemStatus == MergeItemStatus::Open; };
    board.DropItem(board.FindItem(isOpen), *board.GetFirstEmptyPosition());  // nor of this
    Advance(1);
    EXPECT_EQ(client.Player().coreInfo->landProgress->landNumber, 1);
    Ask();
    Advance(1);
    EXPECT_EQ(client.Player().coreInfo->landProgress->landNumber, 7);
    EXPECT_EQ(client.Player().gameData->completedTutorialFlags[0], "act1");
    EXPECT_FALSE(Asks());
    header->unappliedChanges.push_back("Merge");
    Ask();
    Advance(1);
    EXPECT_EQ(client.Player().gameData->completedTutorialFlags[0], "server's");
    EXPECT_TRUE(client.Player().gameData->playerSettings->musicOn);
    ASSERT_TRUE(Asks());
    EXPECT_NE(client.run.TextOf(*client.run.Find("questionText")).find("merge board"), std::string::npos);
    EXPECT_EQ(raids, 2);
}

// One has a body that cannot be read, the other a number far beyond the next one.
TEST_F(BackendTest, AnAuditThatCannotBeTakenKeepsNobodyOut) {
    for (const int64_t ahead : {std::numeric_limits<int64_t>::max() / 2, int64_t{0}}) {
        AuditHeaders numbers;
        numbers.seq = client.Context().auditSeq + ahead;
        RpcRequest request;
        request.authenticationTicket = client.Context().ticketService->ticket;
        request.requestType = static_cast<int32_t>(GameRequestType::Poll);
        AuditChangeRequest& audit = request.auditChanges.Add();
        audit.header = MessageWriter::ToBytes(numbers);
        audit.auditType = static_cast<int32_t>(GameAuditChangeType::CompleteQuest);
        audit.body = "\xFF";
        ReqGatewayMessage message;
        message.rpcPayload = MessageWriter::ToBytes(request);
        server.Handle(MessageWriter::ToBytes(message));
    }
    const auto command = Ask();
    Advance(1);
    EXPECT_TRUE(command->response);
}

// Every screen needs the land.
TEST_F(BackendTest, ACopyWithoutALandLeavesThePlayerWhereTheyAre) {
    Shared<RespHeaders> header = Make<RespHeaders>();
    header->player = client.Player().Clone();
    header->player->coreInfo->landProgress = nullptr;
    server.orders.header = header;
    Ask();
    Advance(1);
    EXPECT_EQ(client.Player().coreInfo->landProgress->landNumber, 1);
}

// Both keep something of the record. The copy may come with an answer or with a refusal.
TEST_F(BackendTest, TheAlbumAndTheBoardFollowACopyOfTheRecord) {
    const char* const card = "CS1_2_1star";
    Shared<RespHeaders> header = Make<RespHeaders>();
    server.orders.header = header;
    for (const int64_t copies : {1, 2}) {
        header->player = client.Player().Clone();
        PlayerCurrencyService().TopUpCurrency(header->player->coreInfo->lessUsedCurrencies, card, 1);
        if (copies == 2) server.orders.refusals[GameRequestType::GetTribeUpdate] = Make<RpcError>();
        Ask();
        Advance(1);
        EXPECT_EQ(client.Context().cardCache->GetCopies(card), copies);
        const auto& items = client.Player().gameData->mergeItems;
        EXPECT_FALSE(items.empty());
        for (size_t i = 0; i < items.size(); ++i) {
            EXPECT_EQ(client.Context().mergeItemService->GetMergeItem(*items.At(i)->position), items.At(i));
        }
    }
}

TEST_F(BackendTest, ARefusalIsTold) {
    const struct {
        int code;
        const char* message;
        bool reload;
        const char *told, *button;
    } rows[] = {{1, "no", false, "", ""},
                {40010, "old", true, "InvalidClientVersion_Message", "Standard_OK"},
                {50001, "The harbour burns", true, "The harbour burns", "OK_ReloadGame"},
                {50001, "", true, "Something went wrong. Let's start again. Error #50001", "OK_ReloadGame"},
                {40013, "any", true, "Error_DeviceLoggedOut", "OK_ReloadGame"}};
    std::string opened;
    System::SetOpener([&](const std::string& address) { return opened = address, true; });
    client.Context().buildConfig->services.storePage = "https://store.example/tallowbay";
    for (const auto& row : rows) {
        SCOPED_TRACE(row.code);
        Shared<RpcError> error = Make<RpcError>();
        error->code = row.code;
        error->message = row.message;
        error->reload = row.reload;
        server.orders.refusals[GameRequestType::GetTribeUpdate] = error;
        const auto command = Ask(), next = Ask("next");
        Advance(1);
        EXPECT_EQ(command->errorCode, row.code);
        ASSERT_EQ(Asks(), *row.told != 0);
        if (!Asks()) continue;
        const std::string text = client.run.TextOf(*client.run.Find("questionText"));
        std::string told;
        if (!client.Context().localisation->TryGetTranslation(row.told, told)) told = row.told;
        EXPECT_EQ(text, told);
        EXPECT_EQ(client.run.TextOf(*client.run.Find("btnConfirm")),
                  client.Context().localisation->GetTranslation(row.button));
        server.orders.refusals.clear();
        client.run.Tap("btnConfirm");
        Advance(1);
        EXPECT_FALSE(Asks()) << "once is enough";
        ASSERT_TRUE(client.Start());
    }
    EXPECT_EQ(opened, "https://store.example/tallowbay");
    System::SetOpener({});
}

TEST_F(BackendTest, HowFarTheNetworkIsGetsReported) {
    client.Context().buildConfig->devMode = false;
    auto& analytics = dynamic_cast<StandIn&>(*client.Context().outsideServices->eventAnalytics);
    System::SetOnline(false);
    client.Context().object->Add<NetworkHelper>()->Init(client.Context());
    Advance(11);
    const auto& told = analytics.Told();
    const auto isLag = [](const std::string& one) { return one.starts_with("Track delay_happen ping=-2"); };
    EXPECT_EQ(std::count_if(told.begin(), told.end(), isLag), 3);
}

// Whatever the bytes, the client goes on. By hand, with sanitizers, more of them: DAMAGES=100000.
TEST_F(BackendTest, DamagedAnswersHarmNobody) {
    const char* wanted = std::getenv("DAMAGES");
    const int damages = wanted ? std::atoi(wanted) : 300;
    std::mt19937 random(3);
    const auto below = [&](size_t end) { return std::uniform_int_distribution<size_t>(0, end - 1)(random); };
    Shared<RespHeaders> header = Make<RespHeaders>();
    header->player = client.Player().Clone();
    header->notifications.Add().notificationId = "n";
    server.orders.header = header;
    server.orders.newVersion = Make<VersionInfoTO>();
    network.fate = [&](const std::string& frame) {
        std::string damaged = frame;
        for (size_t i = below(4) + 1; i > 0; --i) damaged[below(damaged.size())] = static_cast<char>(below(256));
        if (below(4) == 0) damaged.resize(below(damaged.size()) + 1);
        return std::vector<Delivery>{{damaged}};
    };
    for (int i = 0; i < damages; ++i) {
        server.orders.compresses = below(2) == 0;
        if (!client.Service().IsConnected() || below(50) == 0) client.Connect();
        Act();
        Ask();
        Advance(0.2);
    }
    network.fate = {};
    server.orders = {};
    for (int i = 0; i < 5 && Asks(); ++i) client.run.Tap("btnConfirm");
    EXPECT_TRUE(client.Start());
}

TEST_F(BackendTest, AnotherPlayerInheritsNothing) {
    for (const bool isSame : {true, false}) {
        System::SetOnline(false);
        Act();
        Ask("remembered");
        System::SetOnline(true);
        if (!isSame) client.Context().secureStorage->DeleteValue(SecureStorage::GuestKeychainId);
        // As after a reload: on the same service.
        client.Service().StartService({});
        ASSERT_TRUE(client.StepUntil([&] { return client.Service().IsConnected(); }));
        ASSERT_TRUE(client.LogIn() && client.Sync());
        EXPECT_EQ(client.Player().playerId, isSame ? "player1" : "player2");
        EXPECT_EQ(client.Player().gameData->completedTutorialFlags.size(), isSame ? 1u : 0u);
    }
    sent.clear();
    System::SetOnline(false);
    Ask("own");
    Advance(1);
    System::SetOnline(true);
    client.run.Tap("btnConfirm");
    Advance(2);
    ASSERT_EQ(sent.size(), 1u);
    EXPECT_EQ(MessageReader::Read<ReqGetTribeUpdate>(sent[0].request->requestBody)->tribeId, "own");
}

// The player goes on in a tunnel, and closes the game there.
TEST_F(BackendTest, WhatWasDoneWithoutAConnectionOutlastsTheGame) {
    network.refuses = true;
    network.BreakAll();
    Act(12);
    Advance(30);
    Act();
    Advance(0.1);
    client.run.Restart();
    network.refuses = false;
    ASSERT_TRUE(client.Start());
    EXPECT_EQ(client.Player().gameData->completedTutorialFlags.size(), 13u);
    client.run.Restart();
    ASSERT_TRUE(client.Start());
    EXPECT_EQ(client.Player().gameData->completedTutorialFlags.size(), 13u) << "each once";
}

TEST_F(BackendTest, WhatWasDoneWithoutAConnectionWaitsWhileAnotherPlaysHere) {
    struct {
        std::string guest;
        size_t done = 0;
    } players[2];
    players[0].guest = client.Context().secureStorage->GetGuestUserId();
    for (int turn = 0; turn < 8; ++turn) {
        auto& [guest, done] = players[turn % 2];
        const bool isKilled = turn % 3 == 0;
        if (isKilled) client.run.Restart();
        network.refuses = false;
        isKilled ? void(client.Connect()) : client.Service().StartService({});
        ASSERT_TRUE(client.StepUntil([&] { return client.Service().IsConnected(); }));
        ASSERT_TRUE(client.LogIn(guest) && client.Sync());
        guest = client.Context().secureStorage->GetGuestUserId();
        EXPECT_EQ(client.Player().playerId, "player" + std::to_string(turn % 2 + 1));
        EXPECT_EQ(client.Player().gameData->completedTutorialFlags.size(), done) << turn;
        network.refuses = true;
        network.BreakAll();
        Act(12);
        done += 12;
        Advance(0.1);
    }
    GameServer anotherWorld;  // where somebody new has the id of the first
    network.server = &anotherWorld;
    network.refuses = false;
    client.run.Restart();
    ASSERT_TRUE(client.Start() && client.Ask(std::make_shared<PollCommand>()));
    EXPECT_EQ(client.Player().playerId, "player1");
    EXPECT_TRUE(anotherWorld.Player("player1").gameData->completedTutorialFlags.empty());
}

TEST_F(BackendTest, AServerThatStartsAgainKnowsItsPlayers) {
    const std::string folder = client.folder.path + "/server";
    auto lasting = std::make_unique<GameServer>(folder);
    network.server = lasting.get();
    ASSERT_TRUE(client.Start());
    Act();
    const auto buy = [this] {
        const auto purchase = std::make_shared<ProcessInAppPurchaseCommand>();
        purchase->request.bundleProductId = "com.tallowbay.game.Starter";
        purchase->request.receipt.Ensure().TransactionID = "1";
        EXPECT_TRUE(client.Ask(purchase));
        return purchase->response->status;
    };
    EXPECT_EQ(buy(), ProcessInAppPurchaseRespStatus::NoError);
    network.BreakAll();
    lasting = std::make_unique<GameServer>(folder);
    network.server = lasting.get();
    Act();
    ASSERT_TRUE(client.Ask(std::make_shared<PollCommand>()));
    EXPECT_EQ(lasting->Player("player1").gameData->completedTutorialFlags.size(), 2u);
    EXPECT_EQ(buy(), ProcessInAppPurchaseRespStatus::AlreadyProcessed) << "a store sends it until it is confirmed";

    const auto spin = std::make_shared<SpinCommand>();
    spin->request.numOfSpins = 1;
    const int64_t spins = AmountOf(*lasting->Player("player1").coreInfo, CurrencyType::Spins);
    network.fate = [](const std::string&) { return std::vector<Delivery>(); };
    client.Context().gameRpcService->ExecuteCmd(spin);
    Advance(1);
    EXPECT_EQ(AmountOf(*lasting->Player("player1").coreInfo, CurrencyType::Spins), spins - 1);
    network.BreakAll();
    network.fate = {};
    lasting = std::make_unique<GameServer>(folder);
    network.server = lasting.get();
    EXPECT_TRUE(client.StepUntil([&] { return spin->IsOver(); }));
    EXPECT_EQ(lasting->repeats, 1) << "what it has answered is not done again";
    network.server = &server;
}

TEST_F(BackendTest, HelpThatWasTakenInIsNotToldByAServerThatStartsAgain) {
    const std::string folder = client.folder.path + "/server";
    auto lasting = std::make_unique<GameServer>(folder);
    network.server = lasting.get();
    ASSERT_TRUE(client.Start());
    const auto crates = [this] { return client.Player().gameData->crateHolder.size(); };
    lasting->Tell("player1",
                  [](OfflineGame& game) { return GenerateTribeHelpNotification(game, TribeChatType::LottoRequest); });
    ASSERT_TRUE(client.Ask(std::make_shared<PollCommand>()));
    network.refuses = true;
    network.BreakAll();
    ASSERT_TRUE(client.StepUntil([&] { return crates() == 1; }, 20));
    Advance(0.1);
    network.refuses = false;
    lasting = std::make_unique<GameServer>(folder);
    network.server = lasting.get();
    client.run.Restart();
    ASSERT_TRUE(client.Start());
    Advance(5);
    EXPECT_EQ(crates(), 1u);
    network.server = &server;
}

TEST(BackendOverTcp, LogsInAndActs) {
    NetClient client("tcp");
    GameServer server;
    const TcpServer tcp(server);
    client.Context().buildConfig->netConfig.port = tcp.Port();
    ASSERT_TRUE(client.Start());
    TutorialProgress::CompleteTutorialFlag(*client.Player().gameData, "Build", client.Service());
    EXPECT_TRUE(client.Ask(std::make_shared<PollCommand>()));
    EXPECT_EQ(server.Player("player1").gameData->completedTutorialFlags.size(), 1u);
}

// The client sends its request again meanwhile, and the server must not take that for a second one.
TEST(BackendOverTcp, ALateAnswerCountsOnce) {
    NetClient client("late");
    GameServer server;
    TcpServer tcp(server);
    client.Context().buildConfig->netConfig.port = tcp.Port();
    ASSERT_TRUE(client.Start());
    int asked = 0;
    server.answers[GameRequestType::GetTribeUpdate] = [&asked](const std::string&, PlayerTO&) {
        ++asked;
        return MessageWriter::ToBytes(RespGetTribeUpdate());
    };
    tcp.delaySeconds = 1.3;
    const auto question = std::make_shared<AskTribe>();
    question->waitTime = 1;
    EXPECT_TRUE(client.Ask(question));
    EXPECT_EQ(server.repeats, 1);
    EXPECT_EQ(asked, 1);
}

// More clients come and go than may be connected at once.
TEST(BackendOverTcp, WhoIsGoneTakesNoRoom) {
    NetClient client("crowd");
    GameServer server;
    const TcpServer tcp(server);
    sockaddr_in address{};
    address.sin_family = AF_INET;
    address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    address.sin_port = htons(static_cast<uint16_t>(tcp.Port()));
    rlimit files{};
    getrlimit(RLIMIT_NOFILE, &files);
    const rlimit few{200, files.rlim_max};
    setrlimit(RLIMIT_NOFILE, &few);
    for (int i = 0; i < 400; ++i) {
        const int visitor = socket(AF_INET, SOCK_STREAM, 0);
        EXPECT_EQ(connect(visitor, reinterpret_cast<sockaddr*>(&address), sizeof address), 0);
        close(visitor);
    }
    setrlimit(RLIMIT_NOFILE, &files);
    client.Context().buildConfig->netConfig.port = tcp.Port();
    EXPECT_TRUE(client.Start());
}

TEST(BackendOverTcp, WhoLeavesAtOnceLosesNothing) {
    std::optional<NetClient> client("leaving");
    GameServer server;
    const TcpServer tcp(server);
    client->Context().buildConfig->netConfig.port = tcp.Port();
    ASSERT_TRUE(client->Start());
    TutorialProgress::CompleteTutorialFlag(*client->Player().gameData, "Build", client->Service());
    const int before = server.requests;
    client->run.GetApp().GetScene().Quit();
    client.reset();
    for (int i = 0; i < 10'000 && server.requests == before; ++i) {
        std::this_thread::sleep_for(std::chrono::microseconds(500));
    }
    EXPECT_EQ(server.Player("player1").gameData->completedTutorialFlags.size(), 1u);
}

}  // namespace
