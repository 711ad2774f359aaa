#include "codec/Codec.h"
#include "codec/Registry.h"
#include "config/GameConfigHandler.h"
#include "engine/device/Resources.h"
#include "engine/device/Time.h"
#include "engine/scene/Scene.h"
#include "schema/board.h"
#include "schema/currency.h"
#include "schema/event_games.h"
#include "schema/headers.h"
#include "schema/lands.h"
#include "schema/reminders.h"
#include "schema/schedule.h"
#include "schema/slot.h"
#include "tests/config/Patches.h"
#include "tests/device/DeviceTest.h"
#include "tests/device/TestServer.h"

namespace {

using Holder = std::shared_ptr<GameConfigHolder>;

// The least that can be played.
Shared<GameConfig> Playable(const std::string& version) {
    auto config = protobuf::Make<GameConfig>();
    config->root.Ensure().version = version;
    config->root->imageHostRootUrl = "made for " + version + std::string(1000, '.');
    config->root->mergeBoardConfig.Ensure().width = 7;
    config->root->mergeBoardConfig->height = 9;
    config->root->reelSymbols.push_back("Coin");
    auto symbol = protobuf::Make<SlotSymbolTemplate>();
    symbol->id = "Coin";
    config->slotSymbols.Put(symbol->id, symbol);
    auto land = protobuf::Make<LandTemplate>();
    land->order = 1;
    config->lands.Put(land->order, land);
    return config;
}
std::string Document(const std::string& version) {
    return protobuf::MessageWriter::ToBytes(*Playable(version));
}

// The build has version 50. Each test has a content server whose answers it writes down.
class LoaderTest : public DeviceTest {
protected:
    LoaderTest() : cache(folder + "/dev/") { BuildIn(Document("50")); }
    ~LoaderTest() override { Resources::SetFolder(ASSETS_FOLDER); }

    void BuildIn(const std::string& bytes) const {
        DeviceFiles::CreateFolder(folder + "/assets");
        DeviceFiles::Write(folder + "/assets/config.bytes", bytes);
        Background::Finish();  // the game reads its own files from the disk, so it must be there by now
        Resources::SetFolder(folder + "/assets");
    }
    void Cache(int version, const std::string& bytes, const std::string& index = {}) const {
        const std::string path = cache + std::to_string(version) + "v-config.bytes";
        DeviceFiles::CreateFolder(cache);
        DeviceFiles::Write(path, bytes);
        DeviceFiles::Write(
            cache + "configVersions.json",
            index.empty() ? "{\"40\":\"nowhere\",\"" + std::to_string(version) + "\":\"" + path + "\"}" : index);
    }
    std::string VersionAtStart() const { return GameConfigHandler(cache).GetVersion().version; }

    Shared<ConfigInfo> Info(const std::string& version) const {
        auto info = protobuf::Make<ConfigInfo>();
        info->version = version;
        info->urlToDownload = server.Url("/content");
        return info;
    }
    void Announce(GameConfigHandler& handler, const std::string& version) {
        bool isOver = false;
        runner.StartRoutine(handler.OnNewConfigReceived(Info(version), Unowned([&] { isOver = true; })));
        EXPECT_TRUE(StepUntil([&] { return isOver; }));
        EXPECT_FALSE(handler.isConfigVersionUpdating());
    }

    const std::string cache;
    TestServer server;
    RoutineOwner runner;
};

TEST_F(LoaderTest, StartsWithTheNewestDocumentThatCanBeRead) {
    const std::string good = Document("55");
    EXPECT_EQ(VersionAtStart(), "50");
    Cache(55, good);
    EXPECT_EQ(VersionAtStart(), "55");
    Cache(45, Document("45"));
    EXPECT_EQ(VersionAtStart(), "50");

    const std::string noRoot = protobuf::MessageWriter::ToBytes(*protobuf::Make<GameConfig>());
    for (const std::string& bytes :
         {good.substr(0, good.size() / 2), std::string("\xff\xff\xff"), Document("54"), noRoot}) {
        Cache(55, bytes);
        EXPECT_EQ(VersionAtStart(), "50");
        EXPECT_FALSE(DeviceFiles::Exists(cache + "55v-config.bytes"));  // set aside
    }
    for (const char* index : {"{\"55\":", "[55]", "{\"55\":7}", "{\"x\":\"y\"}", "{\"55\":\"nowhere\"}", ""}) {
        Cache(55, good, index[0] ? index : " ");
        EXPECT_EQ(VersionAtStart(), "50") << index;
    }
}

// A server's mistake would reach everybody at once.
TEST_F(LoaderTest, WhatNobodyCanPlayWithIsRefusedWhole) {
    const auto pay = [](GameConfig& config, const char* currency) {
        auto result = protobuf::Make<ResultWeighting>();
        result->id = "result";
        result->reward = protobuf::Make<CurrencyAmount>(std::string_view(currency), 5);
        config.slotWeightings.Put("result", result);
    };
    const auto runUntil = [](GameConfig& config, const char* date) {
        auto ground = protobuf::Make<MergeBoardBackgroundConfig>();
        ground->id = "snow";
        ground->schedule.Ensure().endTime = date;
        config.mergeBoardBackgrounds.Put(ground->id, ground);
    };
    const struct {
        const char* name;
        std::function<void(GameConfig&)> change;
        bool isTaken = false;
    } rows[] = {
        {"as it is", [](GameConfig&) {}, true},
        {"no cells", [](GameConfig& config) { config.root->mergeBoardConfig->height = 0; }},
        {"no board", [](GameConfig& config) { config.root->mergeBoardConfig = {}; }},
        {"no symbols", [](GameConfig& config) { config.root->reelSymbols.clear(); }},
        {"an unknown symbol", [](GameConfig& config) { config.root->reelSymbols.push_back("Bell"); }},
        {"no lands", [](GameConfig& config) { config.lands = {}; }},
        {"an unknown currency", [&](GameConfig& config) { pay(config, "Pearls"); }, true},  // costs one prize, not all
        {"a date", [&](GameConfig& config) { runUntil(config, "31/12/2030 23:59:59"); }, true},
        {"another form", [&](GameConfig& config) { runUntil(config, "2030-12-31"); }},
    };
    for (const auto& row : rows) {
        SCOPED_TRACE(row.name);
        Shared<GameConfig> document = Playable("51");
        row.change(*document);
        server.On("/content/config-51.bytes", "200 OK", protobuf::MessageWriter::ToBytes(*document));
        GameConfigHandler handler(cache);
        Announce(handler, "51");
        EXPECT_EQ(handler.GetVersion().num, row.isTaken ? 51 : 50);
        DeviceFiles::Delete(cache);
    }
}

// The game makes packets and reminders one by one, so a huge count would hang it.
TEST_F(LoaderTest, AHugeCountIsCutDown) {
    protobuf::RegisterPolymorphicMessages();
    Shared<GameConfig> document = Playable("50");
    auto packets = protobuf::Make<PickShufflePacketMetaGameTemplate>();
    packets->id = "packets";
    packets->amountOfPacket = std::numeric_limits<int32_t>::max();
    document->metaGames.Put(packets->id, packets);
    auto reminders = protobuf::Make<NotificationSchedule>();
    reminders->typeId = "Standard";
    reminders->numberOfNotificationsToQueueAtOnce = std::numeric_limits<int32_t>::max();
    document->notificationSchedules.Put(reminders->typeId, reminders);
    BuildIn(protobuf::MessageWriter::ToBytes(*document));
    const GameConfigHandler handler(cache);
    const MetaGameTemplate* read = handler.Config().metaGames.Find("packets");
    EXPECT_LT(dynamic_cast<const PickShufflePacketMetaGameTemplate&>(*read).amountOfPacket, 1000);
    EXPECT_LT(handler.Config().notificationSchedules.Find("Standard")->numberOfNotificationsToQueueAtOnce, 1000);
}

TEST_F(LoaderTest, WithoutItsOwnDocumentTheBuildNeedsACachedOne) {
    BuildIn("damaged");
    EXPECT_THROW(VersionAtStart(), FatalError);
    Cache(60, Document("60"));
    EXPECT_EQ(VersionAtStart(), "60");
}

TEST_F(LoaderTest, ComesUpToDateByAPatchOrWhole) {
    const struct {
        std::string announced, path, answer;
    } cases[] = {
        {"52.beta", "/content/diffs/diff-50-52.beta.bytes", MakePatch(Document("50"), Document("52.beta"))},
        {"53", "/content/config-53.bytes", Document("53")},
    };
    for (const auto& update : cases) {
        SCOPED_TRACE(update.announced);
        server.On(update.path, "200 OK", update.answer);
        GameConfigHandler handler(cache);
        const GameConfig& before = handler.Config();
        int completed = 0;
        handler.onLoadingComplete.Add(Unowned([&] { ++completed; }));
        Announce(handler, update.announced);
        EXPECT_EQ(protobuf::MessageWriter::ToBytes(handler.Config()), Document(update.announced));
        EXPECT_EQ(completed, 1);
        EXPECT_EQ(before.root->version, "50");  // screens may still hold parts of it
        EXPECT_EQ(VersionAtStart(), update.announced);
        DeviceFiles::Delete(cache);
    }
}

TEST_F(LoaderTest, AWrongPatchCostsAWholeDownload) {
    server.On("/content/config-51.bytes", "200 OK", Document("51"));
    const std::string old = Document("50");
    for (const std::string& patch :
         {MakePatch(old, Document("52")), MakePatch(old, "damaged"), std::string("<html>")}) {
        server.On("/content/diffs/diff-50-51.bytes", "200 OK", patch);
        GameConfigHandler handler(cache);
        Announce(handler, "51");
        EXPECT_EQ(handler.GetVersion().num, 51);
        DeviceFiles::Delete(cache);
    }
}

TEST_F(LoaderTest, WhatIsNotTheVersionAnnouncedIsRefused) {
    const std::string good = Document("60");
    const struct {
        const char *what, *status;
        std::string body;
    } cases[] = {
        {"an error with a document", "500 Internal Server Error", good},
        {"an error page", "200 OK", "<html>gone</html>"},
        {"nothing", "200 OK", ""},
        {"half", "200 OK", good.substr(0, good.size() / 2)},
        {"another version", "200 OK", Document("61")},
        {"an older version", "200 OK", Document("49")},
    };
    for (const auto& refused : cases) {
        SCOPED_TRACE(refused.what);
        server.On("/content/config-60.bytes", refused.status, refused.body);
        GameConfigHandler handler(cache);
        const GameConfig* before = &handler.Config();
        handler.onLoadingComplete.Add(Unowned([] { ADD_FAILURE() << "nothing was completed"; }));
        Announce(handler, "60");
        EXPECT_EQ(&handler.Config(), before);
        EXPECT_EQ(VersionAtStart(), "50");
    }
}

TEST_F(LoaderTest, TheGameServerIsAskedLast) {
    Holder asked;
    const auto ask = Callback<Holder>::Unowned([&](Holder holder) { asked = std::move(holder); });
    const auto begin = [&](GameConfigHandler& handler) {
        asked = nullptr;
        runner.StartRoutine(handler.OnNewConfigReceived(Info("60"), {}));
        EXPECT_TRUE(StepUntil([&] { return asked != nullptr; }));
    };
    const auto end = [&](GameConfigHandler& handler) {
        EXPECT_TRUE(StepUntil([&] { return !handler.isConfigVersionUpdating(); }));
        return handler.GetVersion().num;
    };
    {
        GameConfigHandler refused(cache, ask), silent(cache, ask);
        begin(refused);
        asked->hasFailed = true;
        EXPECT_EQ(end(refused), 50);

        begin(silent);
        Routines::BeginFrame(29);
        Frame();
        EXPECT_TRUE(silent.isConfigVersionUpdating());
        Routines::BeginFrame(1.2);
        EXPECT_EQ(end(silent), 50);
    }
    GameConfigHandler answered(cache, ask);
    begin(answered);
    asked->config = protobuf::MessageReader::Read<GameConfig>(Document("60"));
    EXPECT_EQ(end(answered), 60);
    EXPECT_EQ(VersionAtStart(), "60");
}

// The login waits for the download.
TEST_F(LoaderTest, ADownloadWithoutAnEndIsGivenUp) {
    std::atomic<bool> isHeld = false;
    server.On("/content/config-60.bytes", [&](auto&, const auto& send) {
        isHeld = true;
        send("HTTP/1.1 200 OK\r\n\r\n");
        while (send("x")) std::this_thread::sleep_for(std::chrono::milliseconds(1));
    });
    GameConfigHandler handler(cache);
    runner.StartRoutine(handler.OnNewConfigReceived(Info("60"), {}));
    EXPECT_TRUE(StepUntil([&] { return isHeld.load(); }));
    Routines::BeginFrame(61);
    EXPECT_TRUE(StepUntil([&] { return !handler.isConfigVersionUpdating(); }));
}

// The cache's folder also holds translations.
TEST_F(LoaderTest, AnOlderVersionIsTakenButNotCached) {
    Cache(55, Document("55"));
    DeviceFiles::Write(cache + "localisation", "Hallo");
    server.On("/content/config-48.bytes", "200 OK", Document("48"));
    server.On("/content/config-60.bytes", "200 OK", Document("60"));
    GameConfigHandler handler(cache);
    Announce(handler, "48");
    EXPECT_EQ(handler.GetVersion().num, 48);
    Announce(handler, "60");
    EXPECT_EQ(handler.GetVersion().num, 60);
    EXPECT_EQ(DeviceFiles::List(cache), std::vector<std::string>{"localisation"});
    EXPECT_EQ(VersionAtStart(), "50");
}

// Every answer of the server repeats its announcement.
TEST_F(LoaderTest, ManyAnnouncementsMakeOneDownload) {
    std::atomic<int> downloads = 0;
    std::string answer = "damaged";
    server.On("/content/config-60.bytes", [&](auto&, const auto& send) {
        ++downloads;
        send("HTTP/1.1 200 OK\r\nContent-Length: " + std::to_string(answer.size()) + "\r\n\r\n" + answer);
    });
    GameConfigHandler handler(cache);
    int told = 0, started = 0;
    handler.onLoadingStart.Add(Unowned([&] { ++started; }));
    const auto announce = [&](Action whenOver) {
        runner.StartRoutine(handler.OnNewConfigReceived(Info("60"), whenOver));
    };
    for (int i = 0; i < 5; ++i) announce(Unowned([&] { ++told; }));
    EXPECT_TRUE(StepUntil([&] { return told == 5; }));
    EXPECT_EQ(downloads, 1);

    announce({});
    EXPECT_FALSE(handler.isConfigVersionUpdating());  // not again so soon
    Time::Advance(61);
    answer = Document("60");
    announce({});
    EXPECT_TRUE(StepUntil([&] { return handler.GetVersion().num == 60 && !handler.isConfigVersionUpdating(); }));
    announce(Unowned([&] { ++told; }));  // nothing to do
    EXPECT_EQ(downloads, 2);
    EXPECT_EQ(told, 5);
    EXPECT_EQ(started, 7);  // the makers count announcements, but not each answer while a broken version waits
}

TEST_F(LoaderTest, TwoVersionsComeOneAfterTheOtherEvenWhenOneIsStopped) {
    std::atomic<bool> isHeld = false;
    server.On("/content/config-60.bytes", [&](auto&, const auto& send) {
        isHeld = true;
        send("HTTP/1.1 200 OK\r\n\r\n");
        while (send("x")) std::this_thread::sleep_for(std::chrono::milliseconds(1));
    });
    server.On("/content/config-61.bytes", "200 OK", Document("61"));
    GameConfigHandler handler(cache);
    const RoutineHandle first = runner.StartRoutine(handler.OnNewConfigReceived(Info("60"), {}));
    runner.StartRoutine(handler.OnNewConfigReceived(Info("61"), {}));
    EXPECT_TRUE(StepUntil([&] { return isHeld.load(); }));
    EXPECT_EQ(handler.GetVersion().num, 50);
    first.Stop();
    EXPECT_TRUE(StepUntil([&] { return handler.GetVersion().num == 61 && !handler.isConfigVersionUpdating(); }));
}

}  // namespace
