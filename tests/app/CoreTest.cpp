#include <gtest/gtest.h>

#include <chrono>
#include <filesystem>
#include <thread>

#include "app/DeviceRecords.h"
#include "app/EnvBuildConfig.h"
#include "app/ExitFiles.h"
#include "app/GlobalContext.h"
#include "app/LocalPlayerDataStore.h"
#include "app/LocalisationRepository.h"
#include "codec/Codec.h"
#include "config/GameConfig.h"
#include "devtools/GameRun.h"
#include "engine/device/DeviceFiles.h"
#include "engine/device/Log.h"
#include "engine/device/Time.h"
#include "engine/template/Templates.h"
#include "model/PlayerCurrencyService.h"
#include "net/AuditChange.h"
#include "net/NotificationRepository.h"
#include "offline/Logins.h"
#include "schema/audit_types.h"
#include "schema/config.h"
#include "schema/currency.h"
#include "schema/currency_types.h"
#include "schema/device_files.h"
#include "schema/model_types.h"
#include "schema/player_audits.h"
#include "schema/progress.h"
#include "services/StandIns.h"
#include "start/MockGameRpcService.h"
#include "tests/device/TestServer.h"
#include "ui/UIService.h"

namespace {

constexpr int64_t kMinute = 60'000;

// The whole game without pictures, in a folder of its own and by a clock set by hand.
class CoreTest : public testing::Test {
protected:
    CoreTest() {
        folder = testing::TempDir() + "core-XXXXXX";
        folder = mkdtemp(folder.data());
        Time::SetDeviceClock([this] { return clockMs; });
        listener = Log::AddListener([this](Log::Level level, std::string_view text) {
            if (level == Log::Error && text != expectedError) ADD_FAILURE() << text;
        });
    }
    ~CoreTest() override {
        run.reset();
        Log::RemoveListener(listener);
        Time::SetDeviceClock({});
        std::filesystem::remove_all(folder);
    }

    GlobalContext& Start() {
        run.reset();
        run = std::make_unique<GameRun>(AppSettings{.assetsFolder = ASSETS_FOLDER, .dataFolder = folder, .seed = 1});
        return run->Context();
    }
    GlobalContext& LogIn() {
        Start();
        EXPECT_TRUE(run->WaitFor("btnMockLogin"));
        run->Advance(0.5);
        EXPECT_EQ(run->Tap("btnMockLogin"), "");
        EXPECT_TRUE(run->WaitFor("MainDialog"));
        run->Advance(0.5);
        return run->Context();
    }
    Scene& GetScene() { return run->GetApp().GetScene(); }
    void Leave() {
        GetScene().FocusChanged(false);
        GetScene().PauseChanged(true);
    }
    void ComeBack() {
        GetScene().FocusChanged(true);
        GetScene().PauseChanged(false);
        run->Advance(0.1);
    }
    std::string File(const std::string& name) const { return folder + "/" + name; }

    std::string folder, expectedError;
    int64_t clockMs = 1'750'000'000'000;
    std::unique_ptr<GameRun> run;
    int listener = 0;
};

TEST_F(CoreTest, ARecordIsInstalledAskedSpentFromAndReported) {
    GlobalContext& context = Start();
    ASSERT_NE(context.Config().GetCurrencyById("Energy"), nullptr);
    EXPECT_EQ(context.localisation->GetCurrencyName(CurrencyType::Energy, 2),
              context.localisation->GetCurrencyName("Energy", 2));
    const CurrencyTemplate& energy = *context.Config().GetCurrencyById("Energy");
    EXPECT_TRUE(context.uiService->LoadSpriteFromSheet("CommonUI", energy.iconName.str())) << energy.iconName.str();

    Shared<PlayerTO> player = NewPlayer(context.Config(), clockMs);
    player->coreInfo->auditSeq = 41;
    context.StartMockGameNet();
    bool isReady = false;
    context.SetPlayerAndInitComponents(player, Unowned([&] { isReady = true; }));
    run->Advance(0.1);
    EXPECT_TRUE(isReady);
    PlayerCurrencyService& balances = *context.playerCurrencyService;
    balances.TopUpCurrency(*player->coreInfo, CurrencyType::Energy, 5);
    const int64_t before = balances.GetTotalAvailableCurrencyAmount(*player->coreInfo, CurrencyType::Energy);
    EXPECT_EQ(balances.ConsumeCurrency(*player->coreInfo, CurrencyType::Energy, 5).balanceAfterConsumed, before - 5);

    const auto change = std::make_shared<AuditChange<SaveLanguageAudit, GameAuditChangeType::SaveLanguage>>();
    context.gameRpcService->QueueAuditChange(change);
    EXPECT_EQ(change->auditSeq, 41);
    EXPECT_EQ(context.auditSeq, 42);
}

TEST_F(CoreTest, AnOldGameServiceTakesNothingFromItsSuccessor) {
    GlobalContext& context = Start();
    context.StartMockGameNet();
    const Ref<GameRpcService> first = context.gameRpcService;
    GameRpcService& gone = *first;
    context.StartMockGameNet();
    context.UnbindGameRpcService(gone);
    EXPECT_FALSE(first);
    ASSERT_TRUE(context.gameRpcService);
    run->Advance(0.1);
    int services = 0;
    const Snapshot<Object> children = context.object->Children();
    for (const Ref<Object>& child : children) services += child->name == "GameNet";
    EXPECT_EQ(services, 1);
    context.ShutdownGame();
    EXPECT_FALSE(context.gameRpcService);
    run->Advance(0.1);
}

// The server repeats what it has told in later answers.
TEST_F(CoreTest, ANotificationReachesTheLatestListenerOfItsKindOnce) {
    GlobalContext& context = Start();
    ASSERT_TRUE(run->WaitFor("btnMockLogin"));
    NotificationRepository& repository = *context.notificationRepository;
    EXPECT_EQ(repository.GetReceiveListenersCount(), 6);
    std::string heard;
    repository.AddReceiveListener(ReceivedNotificationType::Raid,
                                  Unowned([&](const ReceivedNotification&) { heard += "old"; }));
    repository.AddReceiveListener(ReceivedNotificationType::Raid, Unowned([&](const ReceivedNotification& raid) {
                                      heard += raid.notificationId.str();
                                  }));
    const auto receive = [&](ReceivedNotificationType type, const char* id) {
        auto notification = protobuf::Make<ReceivedNotification>();
        notification->notificationType = type;
        notification->notificationId = id;
        repository.OnReceived(notification);
    };
    receive(ReceivedNotificationType::Raid, "a");
    receive(ReceivedNotificationType::Raid, "a");
    receive(ReceivedNotificationType::GiftCard, "b");
    EXPECT_EQ(heard, "a");
    EXPECT_EQ(repository.GetNumNotifications(ReceivedNotificationType::GiftCard), 1);
}

TEST_F(CoreTest, LeavingWritesWhatTheDeviceRemembers) {
    Start();
    ASSERT_TRUE(run->WaitFor("LoginDialog"));
    Leave();
    GetScene().Quit();
    EXPECT_FALSE(DeviceFiles::Exists(File("exitTime.bytes"))) << "nobody has logged in";

    GlobalContext& context = LogIn();
    auto offer = protobuf::Make<BundleInfoTO>();
    offer->iapId = "starter";
    offer->availableUntilTime = clockMs + kMinute;
    offer->lastShowUpTime = clockMs;
    context.player->gameData->bundles.Put("starter", offer);
    context.localPlayerDataStore->AddNewPets({"fox"});
    Leave();
    EXPECT_EQ(DeviceFiles::Read(File("exitTime.bytes"))->size(), 8U);
    EXPECT_EQ(ExitFiles::ReadExitTime(), clockMs);
    EXPECT_TRUE(LocalPlayerDataStore().HasPetData("fox"));

    offer->lastShowUpTime = offer->availableUntilTime = 0;  // as the server knows it
    ExitFiles::RestoreLocalBundleInfos(*context.player);
    EXPECT_EQ(offer->lastShowUpTime, clockMs);
    EXPECT_EQ(offer->availableUntilTime, clockMs + kMinute);
    Shared<PlayerTO> other = context.player->Clone();
    other->playerId = "other";
    other->gameData->bundles.Clear();
    ExitFiles::RestoreLocalBundleInfos(*other);
    EXPECT_TRUE(other->gameData->bundles.empty()) << "they were offered to somebody else";
    LocalPlayerData& seen = *context.localPlayerDataStore->localData;
    seen.albumData.Ensure("fish", &LocalAlbumData::cardSetId);
    seen.newsSeenMs = 5;
    seen.chosenBet = 20;
    context.localPlayerDataStore->SetPlayer("other");
    EXPECT_EQ(protobuf::ToJson(*context.localPlayerDataStore->localData), R"({"playerId": "other"})");
    context.localPlayerDataStore->SetPlayer(context.player->playerId);
    EXPECT_TRUE(context.localPlayerDataStore->HasPetData("fox")) << "who comes back";

    context.player->gameData->bundles.Clear();
    clockMs += 5;
    GetScene().Quit();
    EXPECT_EQ(ExitFiles::ReadExitTime(), clockMs);
    EXPECT_TRUE(DeviceRecords::Read<LocalBundleInfoFile>("localBundleInfo.bytes")->localBundleInfos.empty());
}

TEST_F(CoreTest, AfterALongAbsenceTheGameStartsAnew) {
    GlobalContext& context = LogIn();
    const auto isAsked = [&](int afterMinutes, const std::function<void()>& passTime) {
        const_cast<GameConfig&>(context.Config()).root->reloadAfterClientPauseMins = afterMinutes;
        run->PressKey("Up");
        passTime();
        run->PressKey("Up");
        return run->WaitFor("ConfirmationPopup", 0.5);
    };
    const auto lock = [&](int64_t timeMs) {
        return [&, timeMs] {
            Leave();
            clockMs += timeMs;
            ComeBack();
        };
    };
    const auto playFor = [&](int minutes, bool isThere) {
        return [&, minutes, isThere] {
            for (int minute = 0; minute < minutes; ++minute) {
                clockMs += kMinute;
                isThere ? void(run->PressKey("Up")) : run->Advance(0.02);
            }
        };
    };
    const auto sleep = [&] { clockMs += 31 * kMinute; };  // a computer's lid was closed, which tells nobody
    EXPECT_FALSE(isAsked(0, lock(1000 * kMinute)));
    EXPECT_FALSE(isAsked(40'000, lock(40'000 * kMinute))) << "beyond 32 bits of milliseconds";
    EXPECT_FALSE(isAsked(30, lock(30 * kMinute)));
    EXPECT_FALSE(isAsked(30, playFor(31, true)));

    const std::pair<const char*, std::function<void()>> absences[] = {
        {"locked", lock(30 * kMinute + 1)}, {"asleep", sleep}, {"left open", playFor(31, false)}};
    for (const auto& [what, absence] : absences) {
        EXPECT_TRUE(isAsked(30, absence)) << what;
        run->Advance(0.5);
        EXPECT_EQ(run->TextOf(*run->Find("questionText")),
                  context.localisation->GetTranslation("Session_Expired_ReloadGame_Info"));
        EXPECT_EQ(run->Tap("btnConfirm"), "");
        ASSERT_TRUE(run->WaitFor("LoginDialog"));
        EXPECT_TRUE(run->WaitUntilGone("MainDialog"));
        EXPECT_TRUE(run->WaitFor("MainDialog"));
        EXPECT_TRUE(run->WaitUntilGone("LoginDialog"));
    }
}

TEST_F(CoreTest, DamagedDeviceFilesStopNoStart) {
    const char* const files[] = {"localPlayerData.bytes", "localBundleInfo.bytes", "exitTime.bytes",
                                 "mockplayer.bytes",      "preferences.json",      "dev/config.json"};
    std::filesystem::create_directories(File("dev"));
    DeviceFiles::SetFolder(folder);
    for (const char* name : files) DeviceFiles::Write(File(name), "\x0a\xff\xff");
    EXPECT_EQ(ExitFiles::ReadExitTime(), 0);
    GlobalContext& context = LogIn();
    EXPECT_EQ(context.localPlayerDataStore->GetNewPetCount(), 0);
    ExitFiles::RestoreLocalBundleInfos(*context.player);
    Leave();
    for (const char* name : {"localPlayerData.bytes", "localBundleInfo.bytes"}) {
        EXPECT_NE(DeviceFiles::Read(File(name)), "\x0a\xff\xff") << name << " is written anew";
    }
    using std::filesystem::perms;
    run->Advance(0.1);
    EXPECT_EQ(std::filesystem::status(File("preferences.json")).permissions(), perms::owner_read | perms::owner_write);
}

TEST_F(CoreTest, OnlyTheFirstStartIsAnInstall) {
    const auto reported = [&](bool devMode) {
        GlobalContext& context = Start();
        context.buildConfig->devMode = devMode;
        run->Advance(0.1);
        std::vector<std::string> events;
        for (const std::string& told : dynamic_cast<StandIn&>(*context.outsideServices->attribution).Told()) {
            if (told.starts_with("Report ")) events.push_back(told.substr(7, told.find(' ', 7) - 7));
        }
        return events;
    };
    EXPECT_EQ(reported(false), (std::vector<std::string>{"Af_App_Install", "Af_App_launch", "Af_App_Open"}));
    EXPECT_EQ(reported(false), (std::vector<std::string>{"Af_App_Open"}));
    EXPECT_EQ(reported(true), (std::vector<std::string>{}));
}

TEST_F(CoreTest, AnInvitationTellsWhoHasSentIt) {
    const struct {
        const char *json, *inviter;
    } rows[] = {{R"({"af_status": "Non-organic", "af_sub1": "P123"})", "P123"},
                {R"({"af_sub1": 5})", ""},
                {R"({"af_sub2": "P123"})", ""},
                {"<html>", ""}};
    for (const auto& row : rows) {
        GlobalContext& context = Start();
        dynamic_cast<StandInAttribution&>(*context.outsideServices->attribution).conversionJson = row.json;
        run->Advance(0.1);
        EXPECT_EQ(context.inviterPlayerId, row.inviter) << row.json;
    }
}

TEST_F(CoreTest, KindsOfBuild) {
    const GlobalContext& context = Start();
    const struct {
        bool devMode;
        const char* envName;
        bool isProduction, isStage, isDebug;
    } cases[] = {
        {false, "stage", true, false, false}, {false, "prod", true, false, false}, {true, "stage", false, true, false},
        {true, "Stage", false, false, true},  {true, "dev", false, false, true},
    };
    for (const auto& one : cases) {
        context.buildConfig->devMode = one.devMode;
        context.buildConfig->envName = one.envName;
        EXPECT_EQ(context.IsProduction(), one.isProduction) << one.envName;
        EXPECT_EQ(context.IsStage(), one.isStage) << one.envName;
        EXPECT_EQ(context.IsDebug(), one.isDebug) << one.envName;
        EXPECT_EQ(context.IsNonDebug(), !one.isDebug) << one.envName;
    }
}

TEST_F(CoreTest, WorkFromOtherThreadsComesOneAFrame) {
    GlobalContext& context = Start();
    run->Advance(0.1);
    std::string order;
    std::thread([&] {
        for (const char letter : {'a', 'b', 'c'}) context.AddNewMainThreadAction([&order, letter] { order += letter; });
    }).join();
    for (const char* expected : {"a", "ab", "abc", "abc"}) {
        run->GetApp().Step(0.01);
        EXPECT_EQ(order, expected);
    }
}

TEST_F(CoreTest, TheRemoteLogHearsOfPlayersNotOfDevelopers) {
    std::mutex lock;
    std::vector<std::string> posts;  // outlives the server, which writes here
    TestServer server;
    const auto listen = [&](const std::string& path) {
        server.On(path, [&, path](const std::string& request, const TestServer::Send& send) {
            std::lock_guard guard(lock);
            posts.push_back(path + " " + request.substr(request.rfind("\r\n") + 2));
            send("HTTP/1.1 200 OK\r\nContent-Length: 0\r\nConnection: close\r\n\r\n");
        });
    };
    listen("/all");
    listen("/stage");
    GlobalContext& context = LogIn();
    context.buildConfig->services.remoteLog = server.Url("/all");
    context.buildConfig->services.remoteLogStage = server.Url("/stage");
    const auto next = [&] {
        for (int i = 0; i < 500; ++i) {
            run->GetApp().Step(0.001);
            std::lock_guard guard(lock);
            if (!posts.empty()) return std::exchange(posts, {}).front();
            std::this_thread::sleep_for(std::chrono::milliseconds(2));
        }
        return std::string("none");
    };
    context.LogOnLoggly("RELOAD", "debug builds keep this to themselves");
    const_cast<GameConfig&>(context.Config()).root->debugLogglyOnDevBuild = true;
    context.LogOnLogglyProdAndDev("Network", "a & b");
    const std::string post = next();
    EXPECT_TRUE(post.starts_with("/all UserID=Mock&VERSION=")) << post;
    EXPECT_NE(post.find("&TYPE=Network&Message=a%20%26%20b&Device_Model="), post.npos) << post;
    context.buildConfig->envName = "stage";
    context.LogOnLoggly("RELOAD", "x");
    EXPECT_TRUE(next().starts_with("/stage ")) << post;
    expectedError = "a screen failed: no picture";
    for (int i = 0; i < 2; ++i) RunGuarded("a screen", nullptr, [] { throw std::runtime_error("no picture"); });
    EXPECT_NE(next().find("&TYPE=Failure&Message=a%20screen%20failed%3A%20no%20picture&"), post.npos);
    EXPECT_EQ(next(), "none") << "once";
}

TEST_F(CoreTest, ANewPlayerBeginsAsTheConfigurationSays) {
    GlobalContext& context = Start();
    InitPlayerConfig& start = *const_cast<GameConfig&>(context.Config()).root->newPlayerConfig;
    start.initialCurrencies = ListOf(CurrencyType::Energy, 7);
    start.initialQuestIds = {"first"};
    start.initialMergeItems.clear();
    const Shared<PlayerTO> player = NewPlayer(context.Config(), clockMs);
    EXPECT_EQ(AmountOf(*player->coreInfo, CurrencyType::Energy), 7);
    EXPECT_EQ(player->gameData->activeQuests, protobuf::List<protobuf::Str>{"first"});
    EXPECT_TRUE(player->gameData->mergeItems.empty());
    EXPECT_EQ(player->stats->installTime, clockMs);
}

}  // namespace
