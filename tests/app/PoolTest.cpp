#include <atomic>

#include "app/Pools.h"
#include "app/StaticLoggly.h"
#include "engine/device/Resources.h"
#include "engine/scene/Scene.h"
#include "engine/template/Templates.h"
#include "tests/device/DeviceTest.h"
#include "tests/device/TestServer.h"

namespace {

class PoolTest : public DeviceTest {
protected:
    PoolTest() {
        DeviceFiles::CreateFolder(folder + "/ui/UI");
        DeviceFiles::CreateFolder(folder + "/sounds/music");
        DeviceFiles::CreateFolder(folder + "/art");
        Resources::SetFolder(folder);
    }
    ~PoolTest() override {
        Templates::Clear();
        Sounds::Close();
        Sprites::LoadIndex("nowhere");
        Resources::SetFolder(ASSETS_FOLDER);
    }
    void Write(const std::string& file, const std::string& text) const {
        DeviceFiles::Write(folder + "/" + file, text);
        Background::Finish();  // the game reads its own files from the disk, so it must be there by now
    }
};

TEST_F(PoolTest, ATemplateThatWasMissingOrWrongComesWhenItIsLoadedAnew) {
    Write("ui/UI/Wrong.ui", "row gap=wide\n");
    Templates::Load("ui");
    PrefabPool pool;
    for (const char* path : {"UI/Wrong", "UI/Late"}) {
        SCOPED_TRACE(path);
        EXPECT_EQ(pool.LoadOrRefreshPrefab(path), nullptr);
        Write("ui/" + std::string(path) + ".ui", "row gap=2\n");
        EXPECT_EQ(pool.LoadPrefab(path), nullptr) << "it is not looked for each time";
        const Object* found = pool.LoadOrRefreshPrefab(path);
        ASSERT_NE(found, nullptr);
        EXPECT_EQ(pool.LoadPrefab(path), found);
        EXPECT_EQ(pool.LoadOrRefreshPrefab(path), found) << "screens were made from it";
    }
    EXPECT_EQ(errors.size(), 2U) << "the mistake, at both attempts";
    errors.clear();
}

TEST_F(PoolTest, ATemplateLoadedWithoutHasteComesInALaterFrameOnce) {
    Write("ui/UI/Large.ui", "row gap=2\n");
    Templates::Load("ui");
    const PrefabPool pool;
    RoutineOwner runner;
    std::vector<const Object*> loaded;
    const auto load = [&](const char* path) {
        runner.StartRoutine(
            pool.LoadAsyncPrefab(path, Unowned([&](const Object* prefab) { loaded.push_back(prefab); })));
    };
    load("UI/Large");
    load("UI/Large");
    load("UI/None");
    EXPECT_EQ(loaded, std::vector<const Object*>{nullptr});
    Frame();
    const Object* large = pool.LoadPrefab("UI/Large");
    ASSERT_NE(large, nullptr);
    load("UI/Large");
    EXPECT_EQ(loaded, (std::vector<const Object*>{nullptr, large, large, large}));
}

TEST_F(PoolTest, SheetsOfBundlesStayUntilTheyAreLetGo) {
    Write("art/sheets.txt", "page Harbour 0 8 8\nsprite Harbour boat 0 0 0 4 4 1\nsprite Harbour crab 0 4 0 4 4 1\n");
    Sprites::LoadIndex("art");
    SpritesheetPool pool;
    const Sprite boat = Sprites::Find("Harbour", "boat"), crab = Sprites::Find("Harbour", "crab");
    ASSERT_TRUE(boat);
    for (const char* none : {"", "Island"}) {
        pool.LoadSpritesheet(none);
        EXPECT_FALSE(pool.HasLoadedSheet(none));
    }
    pool.AddSprites("Island", {{"palm", crab}});
    pool.AddSprites("Island", {{"palm", boat}});
    EXPECT_EQ(pool.GetSprite("Island", "palm"), crab) << "the first stays";
    pool.AddSprites("Harbour", {{"boat", crab}});
    EXPECT_EQ(pool.GetSprite("Harbour", "boat"), crab);
    EXPECT_EQ(pool.GetSprite("Harbour", "crab"), crab) << "what the bundle lacks";
    pool.ReloadSpriteSheet("Harbour");
    EXPECT_EQ(pool.GetSprite("Harbour", "boat"), boat) << "as the build has it";
    EXPECT_FALSE(pool.GetSprite("Harbour", "whale"));
    pool.RefreshCache({"Harbour"});
    EXPECT_TRUE(pool.HasLoadedSheet("Harbour"));
    EXPECT_FALSE(pool.GetSprite("Island", "palm"));
    pool.ClearSpritesheetPool();
    EXPECT_FALSE(pool.HasLoadedSheet("Harbour"));
}

TEST_F(PoolTest, ClipsOfAFolderAreKnownByTheirNamesUntilTheyAreLetGo) {
    Write("sounds/music/land.ogg", "");
    Sounds::Open("sounds", true);
    AudioClipPool pool;
    EXPECT_FALSE(pool.GetAudioClip("land"));
    EXPECT_FALSE(pool.GetAudioClip(""));
    pool.RefreshCache({"music"});
    EXPECT_EQ(pool.GetAudioClip("land").Data(), Sounds::Find("music/land").Data());
    pool.UnloadAudio("land");
    EXPECT_FALSE(pool.GetAudioClip("land"));
    EXPECT_TRUE(pool.GetAudioClip("music/land"));
}

TEST_F(PoolTest, ASceneWithoutTheServiceContextCanReport) {
    std::atomic<int> posts = 0;
    std::string body;  // outlives the server, which writes here
    TestServer server;
    server.On("/log", [&](const std::string& request, const TestServer::Send& send) {
        body = request.substr(request.rfind("\r\n") + 2);
        send("HTTP/1.1 200 OK\r\nContent-Length: 0\r\nConnection: close\r\n\r\n");
        ++posts;
    });
    Write("envBuildConfig.json",
          R"({"netConfig": {}, "rpcServiceConfig": {}, "services": {"remoteLog": ")" + server.Url("/log") + "\"}}");
    StaticLoggly::LogOnLoggly("LOGIN", "nobody listens yet");
    Scene scene;
    scene.Root().Add<StaticLoggly>();
    StaticLoggly::LogOnLoggly("LOGIN", "a&b");
    ASSERT_TRUE(StepUntil([&] { return posts == 1; }));
    EXPECT_TRUE(body.starts_with("VERSION=")) << body;
    EXPECT_NE(body.find("&TYPE=LOGIN&Message=a%26b&Device_Model="), body.npos) << body;
}

}  // namespace
