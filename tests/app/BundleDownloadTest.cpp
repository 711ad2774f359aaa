#include <gtest/gtest.h>

#include <chrono>
#include <filesystem>
#include <future>
#include <thread>

#include "app/AssetBundles.h"
#include "app/CoroutineRepository.h"
#include "app/GlobalContext.h"
#include "config/GameConfig.h"
#include "devtools/GameRun.h"
#include "engine/device/DeviceFiles.h"
#include "engine/device/Log.h"
#include "engine/device/System.h"
#include "engine/device/Threads.h"
#include "engine/resources/AssetBundle.h"
#include "engine/resources/BundleFile.h"
#include "engine/template/Templates.h"
#include "schema/config.h"
#include "schema/control.h"
#include "schema/lands.h"
#include "start/AssetBundleDownload.h"
#include "tests/device/TestServer.h"

namespace {

// The login dialog, and a content server on this machine.
class BundleDownloadTest : public testing::Test {
protected:
    BundleDownloadTest()
        : folder(testing::TempDir() + "bundles" + std::to_string(getpid()) +
                 testing::UnitTest::GetInstance()->current_test_info()->name()),
          run({.assetsFolder = ASSETS_FOLDER, .dataFolder = folder, .seed = 1}) {
        listener = Log::AddListener([](Log::Level level, std::string_view text) {
            if (level == Log::Error) ADD_FAILURE() << text;
        });
        Configure({});
    }
    ~BundleDownloadTest() override {
        Log::RemoveListener(listener);
        Background::Finish();  // it writes there
        std::filesystem::remove_all(folder);
    }

    GameConfig& Config() { return const_cast<GameConfig&>(run.Context().Config()); }
    void Configure(const std::vector<std::string>& bundles) {
        ASSERT_TRUE(run.WaitFor("btnMockLogin"));
        AssetBundleConfig& settings = Config().root->assetBundleConfig.Ensure();
        settings.assetBundleCdnAddress = server.Url("/{0}/{1}_{2}");
        settings.folderName = "Resources";
        Config().assetBundleInfos.Clear();
        for (const std::string& id : bundles) Offer(id, 1, 9);
    }
    AssetBundleInfo& Offer(const std::string& id, int minLevel, int maxLevel) {
        auto info = protobuf::Make<AssetBundleInfo>();
        info->bundleId = id;
        info->version = 3;
        info->minLevel = minLevel;
        info->maxLevel = maxLevel;
        info->sizeAndroid = 2'000'000;
        Config().assetBundleInfos.Put(id, info);
        return *info;
    }

    static Routine Watch(Ref<GlobalContext> context, bool* isOver) {
        co_await AssetBundleDownload::UpdateAssetBundles_Routine(context);
        *isOver = true;
    }
    void StartUpdate() {
        isOver = false;
        run.Context().coroutineRepository->StartRoutine(Watch(&run.Context(), &isOver));
    }
    template <class Test>
    bool StepUntil(Test holds, double seconds = 10) {  // bytes take their time
        const auto end = std::chrono::steady_clock::now() + std::chrono::duration<double>(seconds);
        while (!holds() && std::chrono::steady_clock::now() < end) {
            run.GetApp().Step(1.0 / 60);
            std::this_thread::sleep_for(std::chrono::microseconds(200));
        }
        return holds();
    }
    bool Update() {
        StartUpdate();
        return StepUntil([this] { return isOver; });
    }
    std::string FileOf(const std::string& id) { return DeviceFiles::Read(folder + "/Resources/" + id).value_or(""); }

    const std::string folder, bundle = MakeBundle({{"Land.txt", std::string(20'000, 'x')}});
    TestServer server;
    GameRun run;
    bool isOver = false;
    int listener = 0;
};

TEST_F(BundleDownloadTest, ShowsItsProgressAndSurvivesAKill) {
    std::promise<void> killed;
    const std::shared_future<void> isKilled = killed.get_future();  // on a busy machine the game asks twice
    server.On("/android/lands1_3", "200 OK", bundle);
    server.On("/android/lands2_3", [&, isKilled](const std::string&, const TestServer::Send& send) {
        send("HTTP/1.1 200 OK\r\nContent-Length: " + std::to_string(bundle.size()) + "\r\n\r\n");
        send(bundle.substr(0, bundle.size() / 2));
        isKilled.wait();
    });
    Configure({"lands1", "lands2"});
    StartUpdate();
    const auto told = [&] { return run.TextOf(*run.Find("loadingBarLabel")); };
    EXPECT_TRUE(StepUntil([&] { return told() == "Loading 75% (3.00 of 4.00 MB)"; })) << told();
    EXPECT_TRUE(StepUntil([&] { return FileOf("lands1") == bundle; }));
    run.Advance(0.1);
    run.Restart();
    killed.set_value();
    EXPECT_EQ(FileOf("lands2"), "");

    server.On("/android/lands1_3", "404 Not Found", "");  // it is here
    server.On("/android/lands2_3", "200 OK", bundle);
    Configure({"lands1", "lands2"});
    ASSERT_TRUE(Update());
    EXPECT_EQ(FileOf("lands2"), bundle);
    run.Restart();
    Configure({"lands1", "lands2"});
    EXPECT_TRUE(AssetBundleHelper::FindBundlesToUpdate(run.Context()).empty());
    DeviceFiles::Delete(folder + "/Resources/lands1");
    EXPECT_EQ(AssetBundleHelper::FindBundlesToUpdate(run.Context()).size(), 1u) << "its file is gone";
}

TEST_F(BundleDownloadTest, TriesAgainWhateverGoesWrong) {
    std::promise<void> end;
    const std::shared_future<void> ended = end.get_future();
    std::string damaged = bundle;
    damaged[bundle.size() / 2] ^= 4;
    const auto answer = [](const std::string& status, const std::string& body, size_t length) {
        return "HTTP/1.1 " + status + "\r\nContent-Length: " + std::to_string(length) + "\r\n\r\n" + body;
    };
    const std::string first = bundle.substr(0, 5000);
    const struct {
        const char* trouble;
        std::string answer;
        bool stalls;
    } rows[] = {{"refused", answer("500 Error", "no", 2), false},
                {"damaged", answer("200 OK", damaged, damaged.size()), false},
                {"another file", answer("200 OK", "<html>", 6), false},
                {"breaks off", answer("200 OK", first, bundle.size()), false},
                {"stalls", answer("200 OK", first, bundle.size()), true}};
    for (const auto& row : rows) {
        SCOPED_TRACE(row.trouble);
        std::atomic<int> requests = 0;
        server.On("/android/lands_3", [&, ended](const std::string&, const TestServer::Send& send) {
            if (++requests > 1) return void(send(answer("200 OK", bundle, bundle.size())));
            send(row.answer);
            if (row.stalls) ended.wait();
        });
        Configure({"lands"});
        EXPECT_TRUE(Update());
        EXPECT_EQ(requests, 2);
        EXPECT_EQ(FileOf("lands"), bundle);
        DeviceFiles::Delete(folder + "/Resources/lands");
    }
    end.set_value();
}

TEST_F(BundleDownloadTest, WhatCannotBeHadIsToldAndEndsTheGame) {
    std::atomic<int> requests = 0;
    server.On("/android/lands_3", [&](const std::string&, const TestServer::Send& send) {
        ++requests;
        send("HTTP/1.1 404 Not Found\r\nContent-Length: 0\r\n\r\n");
    });
    Configure({"lands"});
    StartUpdate();
    ASSERT_TRUE(StepUntil([&] { return run.Find("ConfirmationPopup") != nullptr; }));
    EXPECT_EQ(requests, 3);
    EXPECT_EQ(run.TextOf(*run.Find("questionText")), Templates::Translate("Login_AssetBundleDownloadFailed"));
    run.Advance(0.5);
    EXPECT_EQ(run.Tap("btnConfirm"), "");
    EXPECT_TRUE(System::HasQuit());
    EXPECT_FALSE(isOver) << "no login goes on without its lands";
}

TEST_F(BundleDownloadTest, ALandHasTheLastBundleThatCoversIt) {
    Offer("lands1", 1, 10);
    Offer("lands2", 10, 20);
    Offer("SpecialLands", 1, 99);
    const auto bundleOf = [&](int order, bool isSpecial) {
        auto land = protobuf::Make<LandTemplate>();
        land->order = order;
        const AssetBundleInfo* info = AssetBundleHelper::FindAssetBundleForLand(Config(), *land, isSpecial);
        return info ? info->bundleId.str() : "";
    };
    EXPECT_EQ(bundleOf(9, false), "lands1");
    EXPECT_EQ(bundleOf(10, false), "lands2");
    EXPECT_EQ(bundleOf(21, false), "");
    EXPECT_EQ(bundleOf(21, true), "SpecialLands");
}

// Cards have pictures from the first day on, and those of a download once it is newer and as long as it can be read.
TEST_F(BundleDownloadTest, TheGameBringsItsCardsAlong) {
    const auto hasSprite = [&](const char* name) {
        const Ref<AssetBundle> cards = AssetBundleHelper::GetAssetBundle("cardsets", run.Context());
        const bool has = cards && cards->LoadSheet("CardSet1").contains(name);
        AssetBundleHelper::UnloadAll();
        return has;
    };
    Offer("cardsets", 0, 0).version = 1;
    EXPECT_TRUE(AssetBundleHelper::FindBundlesToUpdate(run.Context()).empty());
    EXPECT_TRUE(hasSprite("CS1_1_1star"));

    const std::string list = "page CardSet1 0 9 9\nsprite CardSet1 newer 0 0 0 9 9 1\n";
    server.On("/android/cardsets_3", "200 OK", MakeBundle({{"CardSet1.txt", list}, {"CardSet1-0.png", "x"}}));
    Offer("cardsets", 0, 0);
    ASSERT_TRUE(Update());
    EXPECT_TRUE(hasSprite("newer"));

    DeviceFiles::Write(folder + "/Resources/cardsets", "damaged");
    Background::Finish();
    Log::RemoveListener(listener);  // it is an error, but no screen is empty for it
    EXPECT_TRUE(hasSprite("CS1_1_1star"));
    EXPECT_EQ(AssetBundleHelper::FindBundlesToUpdate(run.Context()).size(), 1u) << "it comes again";
}

// What a downloaded document says never leads out of the bundles' folder.
TEST_F(BundleDownloadTest, NoNameLeadsElsewhere) {
    for (const char* id : {"../localPlayerData.bytes", "a/b", "..", "", "a\\b"}) {
        Configure({id});
        EXPECT_TRUE(AssetBundleHelper::FindBundlesToUpdate(run.Context()).empty()) << id;
        EXPECT_FALSE(AssetBundleHelper::GetAssetBundle(id, run.Context())) << id;
    }
    for (const char* name : {"", "..", "/tmp", "a/../.."}) {
        Config().root->assetBundleConfig->folderName = name;
        EXPECT_EQ(AssetBundleHelper::GetAssetBundlePath(Config(), "lands"), folder + "/Resources/lands") << name;
    }
}

}  // namespace
