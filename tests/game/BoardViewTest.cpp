// The merge board under the player's fingers.
#include "tests/game/BoardRun.h"
#include "tests/game/Hearing.h"

#include "engine/scene/Scene.h"
#include "engine/template/Templates.h"
#include "engine/ui/Widgets.h"
#include "events/base/TokenDispenser.h"
#include "game/board/view/MergeGridColorer.h"
#include "game/board/view/MergeSuggestionAnimator.h"
#include "start/MockGameRpcService.h"

namespace {

using BoardViewTest = BoardRun;

TEST_F(BoardViewTest, AnItemIsUnderTheFingerInTheSameFrame) {
    Lay("b-1 b-3");
    const Ref<Object> item = CellAt(0).mergeItemView()->object;
    Fingers().Down(0, MiddleOf(0));
    Frame();
    for (const float part : {0.3f, 0.8f, 0.1f}) {
        const Vec2 finger = MiddleOf(0) + (MiddleOf(30) - MiddleOf(0)) * part;
        Fingers().Move(0, finger);
        Frame();
        EXPECT_NEAR(item->WorldPosition().x, finger.x, 0.5f);
        EXPECT_NEAR(item->WorldPosition().y, finger.y, 0.5f);
    }
    Fingers().Up(0, MiddleOf(0));
}

// An item is dragged from cell 0 to another place. The board shows what has become of it in the frame of the drop.
TEST_F(BoardViewTest, ADropShowsWhatCameOfItAtOnce) {
    struct Row {
        const char *name, *board;
        float x, y;  // in cells from the first one
        const char* after;
    };
    for (const Row& row : {Row{"merges", "b-1 b-1", 1, 0, ". b-2"},
                           {"moves", "b-1 .", 1, 0, ". b-1"},
                           {"changes places", "b-1 b-2", 1, 0, "b-2 b-1"},
                           {"frees its twin", "b-1 b-1!", 1, 0, ". b-2"},
                           {"is refused by another that is locked", "b-1 b-2!", 1, 0, "b-1 b-2"},
                           {"is refused by sand", "b-1 b-1~", 1, 0, "b-1 b-1"},
                           {"hardly moves", "b-1 b-1", 0.25f, 0, "b-1 b-1"},
                           {"leans over to its twin", "b-1 b-1", 0.35f, 0, ". b-2"},
                           {"goes beside the board", "b-1 b-1", -2, 0, "b-1 b-1"},
                           {"becomes a generator", "spawn1-3 spawn1-3", 1, 0, ". spawn1-4"}}) {
        SCOPED_TRACE(row.name);
        Lay(row.board);
        const Vec2 cell = MiddleOf(8) - MiddleOf(0), target = MiddleOf(0) + Vec2{cell.x * row.x, cell.y * row.y};
        Fingers().Down(0, MiddleOf(0));
        Fingers().Move(0, MiddleOf(0) + Vec2{0, 60});
        Fingers().Move(0, target);
        Frame();
        Fingers().Up(0, target);
        EXPECT_EQ(Shown(2), row.after);
        run.Advance(1);
        ExpectAllAtHome();
    }
}

TEST_F(BoardViewTest, AMergeIsHeard) {
    run.Context().player->gameData->playerSettings->musicOn = false;
    Lay("b-1 b-1");
    Fingers().Down(0, MiddleOf(0));
    Fingers().Move(0, MiddleOf(1));
    run.Advance(1);
    IsHeard(5);  // what was before
    EXPECT_FALSE(IsHeard(0.1));
    Fingers().Up(0, MiddleOf(1));
    EXPECT_TRUE(IsHeard(0.1));
}

TEST_F(BoardViewTest, TheCellsFillTheBoardOnAnyScreen) {
    Lay("b-1");
    grid->SelectMergeItem(run.Context().player->gameData->mergeItems.At(0));
    for (const Vec2 screen : {Vec2{1080, 2400}, Vec2{1440, 1920}, Vec2{1080, 1920}}) {
        run.GetApp().GetScene().SetScreen(screen);
        const Rect board = grid->object->WorldRect(), first = CellAt(0).object->WorldRect(),
                   last = CellAt(62).object->WorldRect();
        const float left = first.min.x - board.min.x, right = board.max.x - last.max.x;
        EXPECT_NEAR(left, right, 2) << screen.x << "x" << screen.y;
        EXPECT_GT(last.min.y, board.min.y);
        EXPECT_NEAR(run.Find("selectedItemIndicator")->WorldRect().Center().y, first.Center().y, 1);
    }
}

TEST_F(BoardViewTest, AMergeUncoversWhatLiesBesideIt) {
    const auto dropOnNext = [this](int from) {
        Fingers().Down(0, MiddleOf(from));
        Fingers().Move(0, MiddleOf(from + 1));
        Frame();
        Fingers().Up(0, MiddleOf(from + 1));
        Frame();
    };
    Lay("b-1 b-1 b-2~");
    EXPECT_FALSE(CellAt(2).ItemViewParent().IsActive());
    dropOnNext(0);
    run.Advance(0.3);
    dropOnNext(1);
    EXPECT_EQ(Shown(3), ". b-2 b-2") << "the sand is still flying";
    run.Advance(1);
    EXPECT_TRUE(CellAt(2).ItemViewParent().IsActive());
    EXPECT_EQ(CellAt(2).mergeItemView()->mergeItemTO()->mergeItemStatus, MergeItemStatus::Locked);
    ExpectAllAtHome();
    dropOnNext(1);
    EXPECT_EQ(Shown(3), ". . b-3");
}

// On the page that is shown they open at once. Whoever comes back to it later sees stars fly there first.
TEST_F(BoardViewTest, StarsOpenTheCellsThatWaitForThem) {
    MergeItemService& board = *run.Context().mergeItemService;
    MainDialog& main = *run.Context().rootUI->GetMainDialog();
    for (const bool isAway : {false, true}) {
        Lay("b-1 b-3^ spawn1-4^");
        if (isAway) main.SetPageImmediate(MainDialogPageType::Land);
        run.Advance(1);
        board.onItemsUncovered(board.UncoverItemsByStars());
        run.Advance(2);
        EXPECT_EQ(CellAt(1).ItemViewParent().IsActive(), !isAway);
        main.SetPageImmediate(MainDialogPageType::Merge);
        run.Advance(1.5);
        EXPECT_EQ(CellAt(1).ItemViewParent().IsActive(), !isAway) << "the star is on its way";
        run.Advance(2);
        EXPECT_TRUE(CellAt(1).ItemViewParent().IsActive() && CellAt(2).ItemViewParent().IsActive());
        EXPECT_EQ(CellAt(2).mergeItemView()->mergeItemTO()->mergeItemStatus, MergeItemStatus::Open);
    }
}

// Who does nothing is shown two that merge, again and again, until nobody seems to be there any more; whoever takes one
// in hand has it at once.
TEST_F(BoardViewTest, TwoThatMergeLeanTowardsEachOther) {
    Lay("b-1 b-2 b-3 b-1! b-4");
    const auto leaning = [&] {
        std::string cells;
        for (int i = 0; i < 5; ++i) {
            if (CellAt(i).mergeItemView()->object->GetInChildren<MergeSuggestionAnimator>()->IsAnimating())
                cells += std::to_string(i);
        }
        return cells;
    };
    run.Advance(4.5);
    EXPECT_EQ(leaning(), "");
    run.Advance(1);
    EXPECT_EQ(leaning(), "03");
    run.Advance(60);
    for (int i = 0; i < 40 && leaning().empty(); ++i) run.Advance(0.1);
    EXPECT_EQ(leaning(), "03");
    Fingers().Down(0, MiddleOf(0));
    Fingers().Move(0, MiddleOf(9));
    Frame();
    EXPECT_EQ(leaning(), "");
    run.Advance(10);
    EXPECT_EQ(leaning(), "") << "it is still in the hand";
    Fingers().Move(0, MiddleOf(0));
    Fingers().Up(0, MiddleOf(0));
    run.Advance(6);
    EXPECT_EQ(leaning(), "03");
    run.Advance(180);
    for (int i = 0; i < 60; ++i, run.Advance(0.1)) ASSERT_EQ(leaning(), "") << "nobody has been there for minutes";
}

TEST_F(BoardViewTest, TokensFlyOneAfterTheOther) {
    std::vector<std::string> mistakes;
    const auto built = Templates::Build("tokens", R"(TokenDispenser
  tokenAnimatorParent: box
  tokenTemplate: template
    IconPositionAnimator+flight
)",
                                        mistakes);
    ASSERT_TRUE(mistakes.empty()) << mistakes[0];
    auto& dispenser = *Instantiate<TokenDispenser>(*built, &run.Context().rootUI->DialogLayer());
    dispenser.Init(MiddleOf(30), {});
    for (const int worth : {7, 0}) {
        int arrived = 0, finished = 0;
        dispenser.PlayDispenseAnimation(MiddleOf(1), worth, Unowned([&] { ++arrived; }), Unowned([&] { ++finished; }));
        EXPECT_EQ(finished, worth == 0);
        run.Advance(0.55);
        EXPECT_EQ(arrived, std::min(worth, 1));
        run.Advance(2);
        EXPECT_EQ(arrived, worth);
        EXPECT_EQ(finished, 1);
    }
}

TEST_F(BoardViewTest, WhatAUsedItemBringsComesFromItsCell) {
    Lay(". . . energy-1");
    Vec2 from;
    const auto note = [&](const MergeGridItemViewBase& item, CurrencyType) {
        from = item.object->WorldRect().Center();
    };
    grid->onItemGainedCurrency.Add({grid, note});
    TapCell(3, 2);
    run.Advance(0.5);
    EXPECT_EQ(Shown(4), ". . . .");
    EXPECT_NEAR(from.x, MiddleOf(3).x, 1);
    EXPECT_NEAR(from.y, MiddleOf(3).y, 1);
}

// The chest has just been moved, and the server must hear of that first. If it refuses to open the chest, that shuts
// again.
TEST_F(BoardViewTest, AChestOpensWhereItStands) {
    auto& server = dynamic_cast<MockGameRpcService&>(*run.Context().gameRpcService);
    for (const bool refuses : {true, false}) {
        SCOPED_TRACE(refuses);
        Lay("chest-1 .");
        server.trouble.refuses = refuses;
        const int64_t heard = run.Context().auditSeq;
        EXPECT_EQ(run.Drag("Cell 0, 0", "Cell 1, 0"), "");
        run.Advance(0.5);
        TapCell(1, 4);
        run.Advance(0.5);
        EXPECT_EQ(run.Context().auditSeq, heard + 1);
        ASSERT_TRUE(run.WaitFor(refuses ? "ConfirmationPopup" : "ChestDialog/finishButton", 15));
        EXPECT_EQ(Shown(2), refuses ? ". chest-1" : ". .");
        if (refuses) run.Tap("btnConfirm");
        run.Advance(1);
    }
}
TEST_F(BoardViewTest, WhatIsStuckInTheDirtCannotBeUsed) {
    Lay("energy-1! mysBox-1! chest-1!");
    for (int cell = 0; cell < 3; ++cell) {
        TapCell(cell, 2);
        run.Advance(2);
        EXPECT_TRUE(run.Context().rootUI->IsMainDialogTop()) << cell;
    }
    EXPECT_EQ(Shown(3), "energy-1 mysBox-1 chest-1");
}
TEST_F(BoardViewTest, AChestIsGoneWithWhatItHolds) {
    Lay("chest-1 .");
    dynamic_cast<MockGameRpcService&>(*run.Context().gameRpcService).trouble.responseSeconds = 30;
    TapCell(0, 2);
    ASSERT_TRUE(run.WaitFor("ConfirmationPopup", 28)) << "nobody waits any longer";
    EXPECT_EQ(Shown(2), "chest-1 .");
    run.Tap("btnConfirm");
    run.Advance(8);
    EXPECT_EQ(Shown(2), ". .");
}

TEST_F(BoardViewTest, TwoFingersNeverLeaveAnItemFloating) {
    Lay("b-1 b-1 b-2 b-2! b-1 tools-1 tools-1 "
        "b-3 b-3 . . tools-2 tools-1 b-1~ "
        "coins-1 coins-1 b-1 b-1 . . gems-1 "
        "spawn1-3 spawn1-2 b-1 . b-1! b-2 b-2 "
        "tools-3 tools-3 b-2 energy-1 energy-1 . . "
        "b-1 b-1 b-1 b-1 tools-1 tools-1 b-2~");
    for (int round = 0; round < 12 && !HasFailure(); ++round) {
        SCOPED_TRACE(round);
        TouchAnywhere();
        run.Advance(1.5);
        ExpectAllAtHome();
    }
    EXPECT_LT(grid->allMergeItemViews().size(), 39u) << "nothing was merged";
}

// What a set of colours makes of two neighbouring cells and the ground; without usable ones the board has its own.
TEST_F(BoardViewTest, ColoursThatAreNoneFallBackInPairs) {
    MergeGridColorer& colorer = grid->GridColorer();
    const auto at = [&](int x) { return colorer.GetCellBackgroundImage(x, 0).GetColor(); };
    const Color red{1, 0, 0}, green{0, 1, 0}, blue{0, 0, 1};
    colorer.SetColorFromHexValues({"#ff0000", "#00ff00", "#0000ff", "#ffff00"});
    EXPECT_EQ(at(0), red);
    EXPECT_EQ(at(1), green);
    colorer.GetCellBackgroundImage(1, 0).SetColor(blue);  // somebody marks it
    colorer.SetColorFromHexValues({"#ff0000", "#ffffff", "#0000ff", "#ffff00"});
    EXPECT_NE(at(0), red) << "both are the board's own when one is white";
    EXPECT_EQ(at(1), blue);
    colorer.RestoreOriginalColor(1, 0);
    EXPECT_EQ(at(1), colorer.GetOriginalCellColor(3, 0));
}

}  // namespace
