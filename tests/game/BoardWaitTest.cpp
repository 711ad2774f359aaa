// Waiting times on the merge board: crates open one after the other, generators rest, bubbles pop. The game's own
// content has no such generators yet.
#include "app/GameReloader.h"
#include "config/GameConfigHandler.h"
#include "engine/ui/Widgets.h"
#include "game/board/view/MergeItemCooldownDisplay.h"
#include "game/board/view/MergeItemGenerator.h"
#include "model/PlayerCurrencyService.h"
#include "schema/config_types.h"
#include "schema/currency_types.h"
#include "start/MockGameRpcService.h"
#include "tests/game/BoardRun.h"

namespace {

class BoardWaitTest : public BoardRun {
protected:
    BoardWaitTest() {
        run.SetOwnClock();
        Shared<GameConfig> config = run.Context().Config().Clone();
        for (const auto& [crate, seconds] : {std::pair{"crate-1", 60}, std::pair{"crate-2", 300}}) {
            config->itemLevels.Find(crate)->useCooldownSeconds = seconds;
            config->itemLevels.Find(crate)->applyDynamicCooldown = false;
        }
        GeneratorTemplate& stall = *config->generators.Find("fishstall-1");
        stall.cooldownLengthMins = 2;
        stall.maxCapacity = 4;
        config->itemLevels.Find("fishstall-1")->costToRemoveCooldown =
            config->itemLevels.Find("crate-1")->costToRemoveCooldown;
        run.Context().gameConfigHandler->Use(config);
    }
    std::string Waiting(int cells) {  // "1" counts down, "-" does not, "." is empty
        std::string text;
        for (int i = 0; i < cells; ++i) {
            const MergeGridItemViewBase* view = CellAt(i).mergeItemView();
            const auto* ring = view ? view->object->GetInChildren<MergeItemCooldownDisplay>(true) : nullptr;
            text += !ring ? "." : ring->isActive() ? "1" : "-";
        }
        return text;
    }
    void Tap(int cell) {
        TapCell(cell, 1);
        run.Advance(0.3);
    }
};

TEST_F(BoardWaitTest, CratesTakeTurns) {
    Lay("crate-1 crate-1 crate-1");
    EXPECT_EQ(Waiting(3), "1--");
    Tap(1), Tap(1);
    EXPECT_EQ(Shown(4), "crate-1 crate-1 crate-1 .") << "it has to wait for the first";
    run.Advance(61);
    EXPECT_EQ(Waiting(3), "-1-");
    // A crate that leaves the board while it counts down keeps no other waiting.
    MergeGridItemViewBase& second = *CellAt(1).mergeItemView();
    run.Context().mergeItemService->RemoveMergeItem(second.mergeItemTO());
    grid->DestroyItem(second);
    EXPECT_EQ(Waiting(3), "-.1");
    Tap(0), Tap(0);
    EXPECT_EQ(Shown(8), ". . crate-1 . . . . coins-1") << "the first is open, empty and gone";
}

TEST_F(BoardWaitTest, WhoBeginsAnewOpensTheFirstCrateForNothing) {
    Lay("crate-1");
    MergeItemService& items = *run.Context().mergeItemService;
    EXPECT_EQ(items.TryRemoveMergeItemCooldown(items.GetMergeItem({0, 0})), PayResult::Done);
    EXPECT_FALSE(items.CanRemoveMergeItemCooldownForFree());
    run.Context().gameReloader->EraseGame();
    EXPECT_TRUE(run.WaitFor("btnMockLogin"));
    run.Advance(0.5);
    run.Tap("btnMockLogin");
    EXPECT_TRUE(run.WaitFor("MainDialog"));
    EXPECT_TRUE(items.CanRemoveMergeItemCooldownForFree());
}

// The merged crate waits for its own time, and the others go on waiting for it.
TEST_F(BoardWaitTest, TwoCratesThatMergeKeepTheirTurn) {
    for (const auto& [from, to] : {std::pair{1, 0}, std::pair{0, 1}}) {  // the first is the one that counts down
        Lay("crate-1 crate-1 crate-1");
        run.Advance(30);
        Fingers().Down(0, MiddleOf(from));
        Fingers().Move(0, MiddleOf(to));
        Frame();
        Fingers().Up(0, MiddleOf(to));
        run.Advance(0.1);
        EXPECT_EQ(Waiting(3), to == 0 ? "1.-" : ".1-");
        EXPECT_EQ(run.TextOf(*CellAt(to).mergeItemView()->object->Find("timeText")), "5m 00s");
    }
}

// Items of events that are over: nobody waits for them, neither before nor after the player has tapped.
TEST_F(BoardWaitTest, ACrateThatHoldsNothingTheGameKnowsGoes) {
    PlayerGameDataTO& gameData = *run.Context().player->gameData;
    for (const char* held : {"", "gone-1"}) {
        SCOPED_TRACE(held);
        Lay("crate-1 b-1 b-2 b-3");
        gameData.mergeItems[0].useNeedCooldown = false;
        auto& outputs = gameData.mergeItems[0].generatorInfo->generatorOutputs;
        outputs.clear();
        if (*held) outputs.Add().groupIdAndLevelList.emplace_back(held);
        run.Context().mergeItemService->RefreshMergeItemGrid();
        Tap(0), Tap(0);
        run.Advance(2);
        EXPECT_EQ(Shown(4), ". b-1 b-2 b-3");
        ExpectAllAtHome();
    }
}

TEST_F(BoardWaitTest, TheBarFollowsWhatBecomesOfTheSelectedCrate) {
    Lay("crate-1");
    grid->SelectMergeItem(CellAt(0).mergeItemView()->mergeItemTO());
    run.Advance(0.3);
    EXPECT_TRUE(run.Find("unlockButton"));
    run.Advance(61);
    EXPECT_FALSE(run.Find("unlockButton"));
    EXPECT_TRUE(run.Find("infoModeButton"));
}

// Each tap brings one item, but two taps within a frame count as one. A finger that stays brings more until it goes.
TEST_F(BoardWaitTest, AGeneratorGivesByTheTapAndToAFingerThatStays) {
    Lay("spawn1-4");
    const auto items = [&] { return grid->allMergeItemViews().size() - 1; };
    Tap(0);
    TapCell(0, 2);
    run.Advance(0.3);
    EXPECT_EQ(items(), 1u);
    Fingers().Down(0, MiddleOf(0));
    run.Advance(0.7);
    EXPECT_EQ(items(), 1u);
    run.Advance(0.8);  // the finger then leaves between two items
    const size_t held = items();
    EXPECT_GE(held, 4u);
    Fingers().Up(0, MiddleOf(0));
    run.Advance(1);
    EXPECT_EQ(items(), held);
}

TEST_F(BoardWaitTest, AGeneratorRestsOnceAllIsOut) {
    Lay("fishstall-1");
    Tap(0);
    for (int i = 0; i < 4; ++i) Tap(0);
    EXPECT_EQ(grid->allMergeItemViews().size(), 5u);
    EXPECT_EQ(Waiting(1), "1");
    Tap(0);
    EXPECT_EQ(grid->allMergeItemViews().size(), 5u);
    grid->SelectMergeItem(CellAt(0).mergeItemView()->mergeItemTO());
    run.Advance(0.3);
    EXPECT_EQ(run.Tap("unlockButton"), "") << "the first time costs nothing";
    run.Advance(0.1);
    EXPECT_EQ(Waiting(1), "-");
    run.Advance(2);
    for (int i = 0; i < 5; ++i) Tap(0);
    EXPECT_EQ(grid->allMergeItemViews().size(), 9u);
    EXPECT_EQ(Waiting(1), "1");
    run.Advance(122);
    EXPECT_EQ(Waiting(1), "-");
    Tap(0), Tap(0);
    EXPECT_GT(grid->allMergeItemViews().size(), 9u);
}

TEST_F(BoardWaitTest, ABubbleTurnsIntoSomethingSmallOrIsBoughtFree) {
    Lay("b-4 b-4");
    MergeItemService& board = *run.Context().mergeItemService;
    for (int i = 0; i < 2; ++i)
        ASSERT_TRUE(board.TrySpawnBubbleMergeItem(CellAt(i).mergeItemView()->mergeItemTO(), "b-4"));
    run.Advance(0.5);
    const auto bubbles = [&] {
        return std::count_if(grid->allMergeItemViews().begin(), grid->allMergeItemViews().end(),
                             [](const auto& view) { return view->mergeItemTO()->bubbleStartTime != 0; });
    };
    ASSERT_EQ(bubbles(), 2);
    EXPECT_EQ(grid->TryRemoveCooldownOrBubble(*grid->allMergeItemViews().back()), PayResult::Done);
    run.Advance(1);
    EXPECT_EQ(bubbles(), 1);
    const auto left = std::find_if(grid->allMergeItemViews().begin(), grid->allMergeItemViews().end(),
                                   [](const auto& view) { return view->mergeItemTO()->bubbleStartTime != 0; });
    grid->SelectMergeItem((*left)->mergeItemTO());
    run.Advance(0.1);
    const std::string remaining = run.TextOf(*run.Find("selectedItemText"));
    run.Advance(2);
    EXPECT_NE(run.TextOf(*run.Find("selectedItemText")), remaining);
    run.Advance(130);
    EXPECT_EQ(bubbles(), 0);
    const auto& views = grid->allMergeItemViews();
    EXPECT_EQ(std::count_if(views.begin(), views.end(),
                            [](const auto& view) { return view->mergeItemTO()->groupId == "coins"; }),
              1);
    ExpectAllAtHome();
}

// Crates open, generators rest and bubbles pop under the fingers.
TEST_F(BoardWaitTest, TwoFingersDisturbNothingThatWaits) {
    run.Context().playerCurrencyService->TopUpCurrency(*run.Context().player->coreInfo, CurrencyType::Energy, 1000);
    for (int round = 0; round < 12 && !HasFailure(); ++round) {
        SCOPED_TRACE(round);
        Lay("crate-1 crate-1 b-4 b-4 fishstall-1 . . "
            "spawn1-4 . b-4 b-4 crate-1 chest-1 . "
            ". . . . spawn1-4 fishstall-1 b-3");
        for (const int cell : {2, 9}) {
            run.Context().mergeItemService->TrySpawnBubbleMergeItem(CellAt(cell).mergeItemView()->mergeItemTO(), "b-4");
        }
        for (int part = 0; part < 4; ++part) {
            TouchAnywhere();
            run.Advance(Random::Float(0, 45));
        }
        run.Advance(150);
        ExpectAllAtHome();
    }
}

// Who taps on gets what is left; then the generator says that there is nothing, and goes on once there is.
TEST_F(BoardWaitTest, AServerThatRefusesOnlyHoldsBackWhatItHasNotDrawn) {
    Lay("spawn1-4");
    auto& server = dynamic_cast<MockGameRpcService&>(*run.Context().gameRpcService);
    run.Advance(2);
    server.trouble.refuses = true;
    Tap(0);
    const size_t drawn =
        std::as_const(*CellAt(0).mergeItemView()->mergeItemTO()).generatorInfo->generatorOutputs.size();
    for (size_t tap = 0; tap < drawn + 3; ++tap) Tap(0);
    run.Advance(2);
    EXPECT_EQ(grid->allMergeItemViews().size(), drawn + 1);
    server.trouble.refuses = false;
    Tap(0);
    run.Advance(2);
    EXPECT_EQ(grid->allMergeItemViews().size(), drawn + 2) << "the tap is kept until the answer has come";
    ExpectAllAtHome();
}

}  // namespace
