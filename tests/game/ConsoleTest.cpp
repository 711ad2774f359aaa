// The developers' console.
#include "app/EnvBuildConfig.h"
#include "devtools/console/ConsoleLog.h"
#include "devtools/console/DebugConsole.h"
#include "engine/ui/Keyboard.h"
#include "engine/ui/Pointer.h"
#include "schema/currency_types.h"
#include "schema/tribe.h"
#include "tests/game/OfflineGame.h"
#include "ui/MainDialog.h"
#include "ui/RootUI.h"
#include "ui/main/MainMenu.h"

namespace {

std::string TextOf(const ConsoleMenu::Node& node) {
    std::string text = node.name;
    if (!node.IsFolder()) return text;
    text += "(";
    for (size_t i = 0; i < node.children.size(); ++i) text += (i > 0 ? " " : "") + TextOf(*node.children[i]);
    return text + ")";
}

TEST(ConsoleMenu, PathsMakeATree) {
    const struct {
        std::vector<const char*> steps;  // "-" in front: removes it
        const char* tree;
    } rows[] = {
        {{"B/x", "A/y", "B/z"}, "(B(x z) A(y))"},  // in the order in which they came
        {{" A / x ", "A/x"}, "(A(x))"},
        {{"A/x", "A/x/y"}, "(A(x(y)))"},        // an entry becomes a folder
        {{"A/x/y", "A/x/z", "A/x"}, "(A(x))"},  // and a folder an entry
        {{"A/x/y", "B", "-A/x/y"}, "(B)"},      // empty folders go
        {{"A/x", "A/y", "-A/x", "-A/q"}, "(A(y))"},
        {{"//", "A//x/"}, "(A(x))"},
    };
    for (const auto& row : rows) {
        ConsoleMenu menu;
        for (const char* step : row.steps) *step == '-' ? menu.Remove(step + 1) : menu.Add(step, {});
        EXPECT_EQ(TextOf(*menu.Find("")), row.tree);
    }
}

TEST(ConsoleMenu, TheLastOneHasThePath) {
    ConsoleMenu menu;
    std::string done;
    const auto note = [&](const char* what) { return Unowned([&done, what] { done += what; }); };
    menu.Add("A/x", note("old"));
    menu.Add("A/x", note("new"));
    menu.Find("A / x")->action();
    EXPECT_EQ(done, "new");
    menu.Add("A/x/y", note("below"));
    menu.Find("A/x")->action();  // a folder does nothing
    EXPECT_EQ(done, "new");
    EXPECT_EQ(menu.Find("A/q"), nullptr);
    menu.Add("Currency/Add Gems", {});
    menu.Add("Currency/Add Coins", {});
    EXPECT_EQ(menu.Search("add CUR g"), std::vector<std::string>{"Currency/Add Gems"});
}

class ConsoleTest : public OfflineGameTest {
protected:
    DebugConsole& Console() { return *DebugConsole::Find(run.GetApp().GetScene().Root()); }
    static std::vector<std::string> Logged() {
        std::vector<std::string> texts;
        for (const auto& line : ConsoleLog::Instance().Lines()) texts.push_back(line.text);
        return texts;
    }
};

TEST(ConsoleLogTest, ErrorsComeWithTheirCalls) {
    ConsoleLog::Instance().Clear();
    DeviceConsoleLogger().Write({.level = LogLine::Error, .channel = "net", .objects = {"broken", "7"}});
    const std::vector<ConsoleLog::Line> lines = ConsoleLog::Instance().Lines();
    ASSERT_EQ(lines.size(), 3u);
    EXPECT_EQ(lines[0].text, "broken 7");
    EXPECT_EQ(lines[1].text, "Stack Trace:");
    EXPECT_NE(lines[2].text.find("testing::UnitTest::Run"), std::string::npos) << lines[2].text;
    for (const auto& line : lines) EXPECT_EQ(line.channel, "net");
}

TEST_F(ConsoleTest, TheGamesLinesComeOnceAndTheEnginesToo) {
    ConsoleLog::Instance().Clear();
    GameLogger::Warn("a warning");
    GameLogger::Info("two", 2);
    Log::Write(Log::Warning, "the engine's own");
    EXPECT_EQ(Logged(), (std::vector<std::string>{"a warning", "two 2", "the engine's own"}));
}

TEST_F(ConsoleTest, PlayersHaveNone) {
    const struct {
        bool devMode;
        const char* environment;
        bool hasConsole;
    } rows[] = {{true, "dev", true}, {false, "dev", false}, {true, "stage", false}, {false, "prod", false}};
    for (const auto& row : rows) {
        run.Restart();
        run.Context().buildConfig->devMode = row.devMode;
        run.Context().buildConfig->envName = row.environment;
        run.Advance(1);
        run.PressKey("Tab");
        run.Advance(0.1);
        EXPECT_EQ(DebugConsole::Find(run.GetApp().GetScene().Root()) != nullptr, row.hasConsole) << row.environment;
        EXPECT_EQ(run.Find("entryList") != nullptr, row.hasConsole) << row.environment;
    }
}

TEST_F(ConsoleTest, TellsWhyAnEntryDoesNothing) {
    run.Advance(0.1);
    EXPECT_EQ(Console().Run("Currency/Add Candy"), "log in first");
    LogIn();
    run.Advance(2);  // the entries of the configuration come
    EXPECT_EQ(Console().Run("Time/+1d"), "only a game server can do this");
    EXPECT_EQ(Console().Run("Remove Selected Item"), "no item is selected");
    EXPECT_EQ(Console().Run("Tribe/Add XP Level"), "the player has no tribe");
    expectedError = "are we in a tribe?";
    EXPECT_EQ(Console().Run("Tribe/Add 10 Points"), "nobody can do that now");
    EXPECT_EQ(Console().Run("Tribe/Create Mock Tribe Info"), "");
    EXPECT_EQ(Console().Run("Tribe/Add XP Level"), "");
    EXPECT_EQ(Player().tribeInfos.Find("Mock Tribe")->tribeBasicInfo->xpLevel, 2);
    Console().JumpLand(10);  // there tribes are open
    EXPECT_EQ(Console().Run("Tribe/Add 10 Points"), "");
    run.Advance(1);
    EXPECT_EQ(Player().tribeInfos.Find("Mock Tribe")->tribeWishTreeTO->progressivePoints, 60);
}

TEST_F(ConsoleTest, NothingBreaksBeforeTheLogin) {
    run.Advance(0.1);
    for (const std::string& path : Console().Menu().Search("")) Console().Run(path);
    Console().Run("Flags/Skip Intro");  // or the story comes first
    LogIn();
}

TEST_F(ConsoleTest, AFewLettersAndEnterRunAnEntry) {
    LogIn();
    run.Advance(2);
    const int64_t gems = Balance(CurrencyType::Premium);
    run.PressKey("Tab");
    run.Advance(0.1);
    Keyboard::Type("add gems");
    run.PressKey("Enter");
    run.Advance(0.1);
    const int64_t gained = Balance(CurrencyType::Premium) - gems;
    EXPECT_GT(gained, 0);
    run.PressKey("Tab");  // also while somebody types
    run.Advance(0.1);
    EXPECT_EQ(run.Find("entryList"), nullptr);
    run.PressKey("Tab");
    run.Advance(0.1);
    run.PressKey("Enter");  // the same again
    run.Advance(0.1);
    EXPECT_EQ(Balance(CurrencyType::Premium), gems + 2 * gained);
}

TEST_F(ConsoleTest, OpensByThreeFingersThatPressNothing) {
    LogIn();
    const Vec2 button = run.Find("openMenuButton")->WorldRect().Center();
    for (int finger = 1; finger <= 3; ++finger) run.GetApp().Pointer().Down(finger, button);
    run.Advance(0.3);
    EXPECT_EQ(run.Find("entryList"), nullptr) << "they may have touched by accident";
    run.Advance(0.5);
    EXPECT_NE(run.Find("entryList"), nullptr);
    for (int finger = 1; finger <= 3; ++finger) run.GetApp().Pointer().Up(finger, button);
    run.Advance(1);
    EXPECT_FALSE(run.Context().rootUI->GetMainDialog()->mainMenu().isOpen());
}

TEST_F(ConsoleTest, ShowsTheFirstErrorsForAWhile) {
    LogIn();
    const auto fail = [this](const char* text) {
        DeviceConsoleLogger().Write({.level = LogLine::Error, .objects = {text}});
        run.Advance(0.1);
    };
    const auto shown = [this] {
        Object* toast = run.Find("toastText");
        return toast ? run.TextOf(*toast) : "";
    };
    fail("nobody wants to know");
    EXPECT_EQ(shown(), "");
    DeviceConsoleLogger::ShowToastOnError = true;
    fail("one");
    fail("two");
    EXPECT_EQ(shown(), "one");
    run.Advance(9);
    EXPECT_EQ(shown(), "");
    DeviceConsoleLogger::ShowToastOnError = false;
    DeviceConsoleLogger::ShowConsoleOnError = true;
    fail("three");
    EXPECT_NE(run.Find("lineList"), nullptr);
    run.Tap("ConsoleScreen/closeButton");
    fail("four");
    EXPECT_EQ(run.Find("lineList"), nullptr) << "it opens once";
}

TEST_F(ConsoleTest, WhatIsTakenIsNeverMoreThanThereIs) {
    LogIn();
    const int64_t coins = Balance(CurrencyType::Standard);
    Console().AddCurrency(-coins - 5, CurrencyType::Standard);
    EXPECT_EQ(Balance(CurrencyType::Standard), 0);
    Console().AddCurrency(7, CurrencyType::Energy);
    Console().Run("Currency/Remove Energy");
    EXPECT_EQ(Balance(CurrencyType::Energy), 1);
    Console().Run("Currency/Remove Energy");
    EXPECT_EQ(Balance(CurrencyType::Energy), 1);
    EXPECT_NE(Console().Run("Currency"), "") << "a folder";
}

}  // namespace
