// What breaks stays alone: a step of the login, a page, an event, a greeting or an entry of the menu that throws costs
// itself only. The player gets into the game and plays on.
#include "events/base/MetaGameProgressDisplayManager.h"
#include "game/board/MetaGameManager.h"
#include "game/board/items/MergeItemService.h"
#include "model/MetaGameService.h"
#include "schema/schedule.h"
#include "tests/game/OfflineGame.h"
#include "ui/DialogQueue.h"
#include "ui/MainDialog.h"
#include "ui/RootUI.h"
#include "ui/main/Greetings.h"
#include "ui/main/MenuEntry.h"

namespace {

constexpr const char* kBroken = "broken for a test";
bool isGreetingBroken = false;
int greetedAfterwards = 0;

void GreetBadly(GlobalContext&) {
    if (isGreetingBroken) throw std::runtime_error(kBroken);
}
void GreetWell(GlobalContext&) {
    ++greetedAfterwards;
}
GREETING(1, GreetBadly)
GREETING(2, GreetWell)

// An entry without a place in the menu's template.
bool isRegattaOn = false;
MENU_ENTRY(regattaButton, {.label = "MainMenu_Map",
                           .count = [](GlobalContext&) -> int { throw std::runtime_error(kBroken); },
                           .open = [](GlobalContext&) {},
                           .isOffered = [](const GlobalContext&) { return isRegattaOn; },
                           .icon = "map"})

class AloneTest : public OfflineGameTest {
protected:
    AloneTest() { expectedError = kBroken; }

    MainDialog& Main() { return *run.Context().rootUI->GetMainDialog(); }
    void ExpectPlayable(std::vector<MainDialogPageType> pages = {MainDialogPageType::Merge, MainDialogPageType::Land,
                                                                 MainDialogPageType::Shop,
                                                                 MainDialogPageType::SlotMachine}) {
        EXPECT_TRUE(run.WaitUntilGone("LoginDialog"));
        for (const MainDialogPageType page : pages) {
            SCOPED_TRACE(static_cast<int>(page));
            Main().SetPage(page);
            run.Advance(2);
            EXPECT_EQ(Main().CurrentPageType(), page);
            EXPECT_TRUE(Main().GetCurrentPage()->IsPageActive());
        }
        EXPECT_EQ(run.Tap("openMenuButton"), "");
        run.Advance(0.5);
        EXPECT_EQ(run.Tap("closeMenuButton"), "");
        EXPECT_GT(expectedErrors, 0) << "nothing was broken";
    }
};

TEST_F(AloneTest, AGreeting) {
    isGreetingBroken = true;
    greetedAfterwards = 0;
    LogIn();
    isGreetingBroken = false;
    EXPECT_EQ(greetedAfterwards, 1);
    ExpectPlayable();
}

TEST_F(AloneTest, AStepOfTheLogin) {
    ASSERT_TRUE(run.WaitFor("btnMockLogin"));
    const auto raised = std::make_shared<int>(0);  // first by the main screen itself, then by what wants to open there
    run.Context().dialogQueue->onDialogShown.Add(Callback<bool>::Unowned([raised](bool) {
        if (++*raised == 2) throw std::runtime_error(kBroken);
    }));
    LogIn();
    ExpectPlayable();
}

TEST_F(AloneTest, APage) {
    ASSERT_TRUE(run.WaitFor("btnMockLogin"));
    run.Context().mergeItemService->onItemsUncovered.Add(
        Callback<const MergeItemService::UncoveredItems&>::Unowned([hasBroken = false](const auto&) mutable {
            if (!std::exchange(hasBroken, true)) throw std::runtime_error(kBroken);
        }));
    LogIn();
    EXPECT_FALSE(Main().GetPage(MainDialogPageType::Merge));
    EXPECT_FALSE(Main().SetPage(MainDialogPageType::Merge));
    ExpectPlayable({MainDialogPageType::Shop, MainDialogPageType::Land, MainDialogPageType::SlotMachine});
    EXPECT_EQ(expectedErrors, 1);
}

TEST_F(AloneTest, AnEvent) {
    LogIn();
    Player().coreInfo->timeStartMetaGames = 1;
    Server().SaveSoon();
    run.Advance(0.1);
    const auto running = [this] {
        return MetaGameService::GetInProgressMetaGames(Player(), run.Context().Config(),
                                                       run.Context().serverTime->NowMs());
    };
    const std::vector<std::string> before = running();
    ASSERT_GT(before.size(), 1u);
    run.Restart();
    ASSERT_TRUE(run.WaitFor("btnMockLogin"));
    auto& config = const_cast<GameConfig&>(run.Context().Config());
    config.metaGames.Find(before[0])->schedule.Ensure().startTime = kBroken;
    LogIn();
    EXPECT_EQ(running().size(), before.size() - 1);
    const MetaGameProgressDisplayManager& buttons = MetaGameManager::Of(run.Context())->displayManager();
    EXPECT_FALSE(buttons.GetMetaGameButton(before[0]));
    EXPECT_TRUE(buttons.GetMetaGameButton(before[1]));
    ExpectPlayable();
    EXPECT_EQ(expectedErrors, 1) << "told once";
}

TEST_F(AloneTest, AnEntryOfTheMenu) {
    isRegattaOn = true;
    LogIn();
    isRegattaOn = false;
    ExpectPlayable();
    EXPECT_EQ(expectedErrors, 1) << "told once";
    run.Advance(0.5);
    EXPECT_EQ(run.Tap("openMenuButton"), "");
    run.Advance(0.5);
    EXPECT_FALSE(run.Find("regattaButton"));
    EXPECT_TRUE(run.Find("friendsButton"));
}

TEST_F(AloneTest, WhoHearsOfANewRecord) {
    ASSERT_TRUE(run.WaitFor("btnMockLogin"));
    const auto heard = std::make_shared<int>(0);
    run.Context().onRecordReplaced.Add(Callback<bool>::Unowned([](bool) { throw std::runtime_error(kBroken); }));
    run.Context().onRecordReplaced.Add(Callback<bool>::Unowned([heard](bool) { ++*heard; }));
    LogIn();
    EXPECT_GT(*heard, 0);
    ExpectPlayable();
}

TEST_F(AloneTest, APageThatIsEntered) {
    LogIn();
    Main().GetPage(MainDialogPageType::Shop)->onPageActivated.Add(Action::Unowned([] {
        throw std::runtime_error(kBroken);
    }));
    ExpectPlayable();
    ExpectPlayable();
    EXPECT_EQ(expectedErrors, 1) << "told once, however often the player comes by";
}

}  // namespace
