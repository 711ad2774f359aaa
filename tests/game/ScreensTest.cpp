#include <gtest/gtest.h>

#include <cctype>
#include <filesystem>
#include <fstream>
#include <sstream>

#include "app/GlobalContext.h"
#include "app/LocalisationRepository.h"
#include "codec/Codec.h"
#include "config/GameConfig.h"
#include "devtools/Flaws.h"
#include "devtools/GameFolder.h"
#include "devtools/GameRun.h"
#include "devtools/Look.h"
#include "devtools/LookSamples.h"
#include "engine/device/DeviceFiles.h"
#include "engine/device/Log.h"
#include "engine/device/Resources.h"
#include "engine/device/System.h"
#include "engine/motion/Calm.h"
#include "engine/template/Templates.h"
#include "engine/ui/Widgets.h"
#include "schema/land_progress.h"
#include "schema/lands.h"
#include "schema/player.h"
#include "ui/MainDialog.h"
#include "ui/RootUI.h"

namespace {

namespace fs = std::filesystem;

std::vector<std::string> Languages() {
    std::vector<std::string> names;
    for (const auto& entry : fs::directory_iterator(SOURCE_FOLDER "/content/texts")) {
        names.push_back(entry.path().stem().string());
    }
    std::sort(names.begin(), names.end());
    return names;
}

bool IsNoScreen(const std::string& path) {
    return path == "UI/FirstScene";  // the game itself
}

class ScreensTest : public testing::TestWithParam<std::string> {
protected:
    explicit ScreensTest(bool pictures = false)
        : run({.assetsFolder = ASSETS_FOLDER,
               .dataFolder = folder.path,
               .width = 270,
               .height = 480,
               .pictures = pictures,
               .seed = 3}) {
        listener = Log::AddListener([this](Log::Level level, std::string_view text) {
            if (level == Log::Error) ADD_FAILURE() << shown << ": " << text;
        });
    }
    ~ScreensTest() override { Log::RemoveListener(listener); }
    void ExpectNoFlaws(bool onLastLand);
    std::string shown;
    const GameFolder folder{"screens"};
    GameRun run;
    int listener;
};

// Every template opens on its sample data, with the texts of every language, and has no flaw that can be measured.
void ScreensTest::ExpectNoFlaws(bool onLastLand) {
    // Before the main screen takes its texts.
    run.Context().localisation.Create(*protobuf::Parse<Language>(GetParam()));
    ASSERT_EQ(OpenScreen(run, "UI/MainDialog"), "");
    Object& layer = run.Context().rootUI->DialogLayer();
    for (const std::string& path : Templates::Paths()) {
        if (IsNoScreen(path)) continue;
        shown = path;
        if (onLastLand) {
            const GameConfig& config = run.Context().Config();
            run.Context().player->coreInfo->landProgress->landNumber = config.GetSortedLandTemplates().back()->order;
        }
        EXPECT_EQ(OpenScreen(run, path), "") << path;
        run.Advance(1);
        Object& screen = *layer.Children().back();
        for (const Vec2 pixels : {Vec2{1440, 1920}, Vec2{1080, 2400}, Vec2{1080, 1920}}) {  // tablets, long phones
            run.GetApp().GetScene().SetScreen(pixels);
            const bool hasNotch = pixels.y == 2400 && !path.starts_with("Samples/");
            System::SetScreenEdges(hasNotch ? Insets{.top = 22, .bottom = 14} : Insets{});
            for (const std::string& flaw : FindFlaws(screen)) {
                ADD_FAILURE() << path << " in " << GetParam() << " on " << pixels.x << "x" << pixels.y << ": " << flaw;
            }
        }
        // All that it brought: the pages of the main screen are looked at, too.
        while (layer.Children().size() > 1) layer.Children().back()->Destroy();
        run.Advance(0.1);
    }
}
TEST_P(ScreensTest, OpenWithoutFlaws) {
    ExpectNoFlaws(false);
}
TEST_P(ScreensTest, HaveRoomForTheAmountsOfTheLastLand) {
    ExpectNoFlaws(true);
}
INSTANTIATE_TEST_SUITE_P(Languages, ScreensTest, testing::ValuesIn(Languages()),
                         [](const auto& info) { return info.param; });

struct PictureOfScreensTest : ScreensTest {
    PictureOfScreensTest() : ScreensTest(true) {}
    std::string Picture() {
        run.GetApp().SavePicture(folder.path + "/picture.png");
        return *DeviceFiles::Read(folder.path + "/picture.png");
    }
};

// All that open alone. A test takes some of them, so that they run side by side.
constexpr size_t kTogether = 32;
std::vector<std::string> Screens() {
    std::vector<std::string> screens;
    const fs::path root = SOURCE_FOLDER "/content/ui";
    for (const auto& entry : fs::recursive_directory_iterator(root)) {
        const std::string path = entry.path().lexically_relative(root).replace_extension().string();
        if (entry.path().extension() != ".ui" || path.starts_with("theme") || IsNoScreen(path)) continue;
        if (path.starts_with("TokenDispensers/")) continue;  // nothing is seen before the first token flies
        if (path == "UI/DevelopersConsole") continue;        // nothing before its key is pressed
        if (path != "UI/MainDialog" && !path.starts_with("UI/Pages/")) screens.push_back(path);  // it and its parts
    }
    // Those with the same pictures beside each other: reading these takes longest.
    const auto subject = [](const std::string& path) {
        const std::string name = fs::path(path).filename().string();
        return std::pair(name.starts_with("Land") ? name.substr(4) : name, path);
    };
    std::sort(screens.begin(), screens.end(),
              [&](const std::string& a, const std::string& b) { return subject(a) < subject(b); });
    return screens;
}
std::vector<std::string> FirstOfSome() {
    std::vector<std::string> first;
    const std::vector<std::string> all = Screens();
    for (size_t i = 0; i < all.size(); i += kTogether) first.push_back(all[i]);
    return first;
}

TEST_P(PictureOfScreensTest, AreSeenWhenTheyOpen) {
    ASSERT_EQ(OpenScreen(run, "UI/MainDialog"), "");
    Object& layer = run.Context().rootUI->DialogLayer();
    layer.Children().back()->Add<Group>()->alpha = 0.001f;  // nothing is seen of it, but it is there
    const std::string empty = Picture();
    const std::vector<std::string> all = Screens();
    const auto from = std::find(all.begin(), all.end(), GetParam());
    for (auto path = from; path != all.end() && path < from + kTogether; ++path) {
        shown = *path;
        EXPECT_EQ(OpenScreen(run, *path), "") << *path;
        bool isSeen = false;  // some are gone after a second
        for (int look = 0; look < 2 && !isSeen; ++look) {
            run.Advance(0.5);
            isSeen = Picture() != empty;
        }
        EXPECT_TRUE(isSeen) << *path << " shows nothing";
        if (layer.Children().size() > 1) layer.Children().back()->Destroy();  // some go by themselves
        run.Advance(0.1);
    }
}
INSTANTIATE_TEST_SUITE_P(From, PictureOfScreensTest, testing::ValuesIn(FirstOfSome()), [](const auto& info) {
    std::string name = info.param;
    std::replace_if(
        name.begin(), name.end(), [](unsigned char c) { return !std::isalnum(c); }, '_');
    return name;
});

// Or a phone that is left on a table would draw until its battery is empty (engine/motion/Calm.h).
TEST(Screens, ComeToRestWhenNobodyIsThere) {
    const GameFolder folder("resting");
    GameRun run({.assetsFolder = ASSETS_FOLDER, .dataFolder = folder.path, .seed = 3});
    ASSERT_EQ(OpenScreen(run, "UI/MainDialog"), "");
    Object& layer = run.Context().rootUI->DialogLayer();
    for (const std::string& path : Screens()) {
        EXPECT_EQ(OpenScreen(run, path), "");
        constexpr double kStep = 0.1, kLongest = 60;
        double seconds = 0;
        for (; seconds < kLongest && Calm::Pace() > 0; seconds += kStep) run.GetApp().Step(kStep);
        EXPECT_LT(seconds, kLongest) << path << " never does";
        while (layer.Children().size() > 1) layer.Children().back()->Destroy();
        run.Advance(0.1);
    }
}

// A new login may come while a wave has yet to cover what is left: it would lie above the next game for good.
TEST(Screens, WhatIsLeavingIsGoneAfterANewLogin) {
    const GameFolder folder("leaving");
    GameRun run({.assetsFolder = ASSETS_FOLDER, .dataFolder = folder.path, .seed = 3});
    ASSERT_EQ(OpenScreen(run, "UI/MainDialog"), "");
    ASSERT_EQ(OpenScreen(run, "UI/MapDialog/WorldMapDialog_1"), "");  // from which the first one was opened
    RootUI& rootUI = *run.Context().rootUI;
    for (const char* path : {"UI/SpecialLandViewDialog", "UI/Wheel/WheelDialog",
                             "UI/MetaGame/EasterBunnyMetaGameDialog", "PlatformGame/PlatformGameDialog_Christmas"}) {
        EXPECT_EQ(OpenScreen(run, path), "");
        run.Advance(1);
        rootUI.DialogLayer().Children().back()->Get<UIDialog>()->Close();
        run.Advance(0.1);
        rootUI.CloseAll();
        run.Advance(2);
        EXPECT_TRUE(rootUI.DialogLayer().Children().empty()) << path;
        rootUI.ShowMainDialog();
    }
}

// One of them would be shown and the other never, whichever was linked first.
TEST(Samples, TwoForOneScreenAreNamed) {
    GameRun run({.assetsFolder = ASSETS_FOLDER, .dataFolder = testing::TempDir(), .seed = 3});
    for (int i = 0; i < 2; ++i) RegisterLookSample("UI/FirstScene", [](GlobalContext&, const std::string&) {});
    EXPECT_EQ(OpenScreen(run, "UI/FirstScene"), "two LOOK_SAMPLEs are for UI/FirstScene");
}

// Templates with words and lines lost, doubled or moved: each is refused with a message, or it is whole.
TEST(Templates, SurviveAnyDamage) {
    App app({.assetsFolder = ASSETS_FOLDER, .dataFolder = testing::TempDir(), .seed = 1});
    uint32_t seed = 7;
    const auto random = [&seed](size_t below) {
        seed = seed * 1664525 + 1013904223;
        return static_cast<size_t>(seed >> 8) % below;
    };
    const std::vector<std::string> paths = Templates::Paths();
    int refused = 0;
    for (int round = 0; round < 1000; ++round) {
        std::string text = *Resources::Read("ui/" + paths[random(paths.size())] + ".ui");
        for (size_t cuts = 1 + random(3); cuts > 0; --cuts) {
            const size_t from = random(text.size()), length = std::min(1 + random(30), text.size() - from);
            const std::string piece = text.substr(from, length);
            if (random(3) > 0) text.erase(from, length);
            if (random(3) > 0) text.insert(random(text.size() + 1), piece);
            if (text.empty()) text = " ";
        }
        std::vector<std::string> mistakes;
        const auto built = Templates::Build("damaged", text, mistakes);
        refused += !built;
        ASSERT_EQ(built == nullptr, !mistakes.empty()) << text;
    }
    EXPECT_GT(refused, 100);
    Templates::Clear();  // or the next game would miss the texts of these
}

// What the theme names must be used by a template, a text or the code, or it only stands in the way.
TEST(Theme, HasNothingThatNobodyUses) {
    std::string everything;
    std::set<std::string> kinds;  // of the templates' elements: `label: text+TextWarper` has two
    for (const char* folder : {"/content/ui", "/content/texts", "/src"}) {
        for (const auto& entry : fs::recursive_directory_iterator(std::string(SOURCE_FOLDER) + folder)) {
            if (!entry.is_regular_file()) continue;
            std::stringstream text;
            text << std::ifstream(entry.path()).rdbuf();
            everything += text.str();
            if (entry.path().extension() != ".ui") continue;
            for (std::string line, word; std::getline(text, line);) {
                std::istringstream words(line);
                if (words >> word && word.ends_with(':')) words >> word;
                std::istringstream parts(word);
                while (std::getline(parts, word, '+')) kinds.insert(word);
            }
        }
    }
    const auto uses = [&](const std::string& name) {
        const auto isLetter = [](char c) { return std::isalnum(static_cast<unsigned char>(c)) || c == '_'; };
        int count = 0;
        for (size_t at = 0; (at = everything.find(name, at)) != everything.npos; at += name.size()) {
            count += !isLetter(everything[at - 1]) && !isLetter(everything[at + name.size()]);
        }
        return count;
    };
    std::stringstream theme;
    theme << std::ifstream(SOURCE_FOLDER "/content/ui/theme.ui").rdbuf();
    for (const auto& file : fs::directory_iterator(SOURCE_FOLDER "/content/ui/theme")) {
        theme << std::ifstream(file.path()).rdbuf();
    }
    size_t entries = 0;
    for (std::string line; std::getline(theme, line);) {
        std::istringstream words(line);
        std::string kind, name;
        words >> kind >> name;
        if (kind != "part" && kind != "textstyle" && kind != "effect") continue;
        ++entries;
        EXPECT_TRUE(kind == "part" ? kinds.contains(name) : uses(name) > 1)
            << kind << " " << name << " is used by nobody";
    }
    EXPECT_GT(entries, 20u);
}

}  // namespace
