// The merge board under the player's fingers.
#include <gtest/gtest.h>

#include <filesystem>

#include "app/GlobalContext.h"
#include "config/GameConfig.h"
#include "devtools/GameRun.h"
#include "engine/device/Device.h"
#include "engine/scene/Scene.h"
#include "game/board/MergePage.h"
#include "game/board/view/MergeGrid.h"
#include "game/board/view/MergeGridCell.h"
#include "game/board/view/MergeGridItemViewBase.h"
#include "schema/board.h"
#include "schema/model_types.h"
#include "ui/MainDialog.h"
#include "ui/RootUI.h"

namespace {

class BoardViewTest : public testing::Test {
protected:
    BoardViewTest()
        : folder(testing::TempDir() + "boardview" + std::to_string(getpid())),
          run({.assetsFolder = ASSETS_FOLDER, .dataFolder = folder, .seed = 7}) {
        listener = Log::AddListener([](Log::Level level, std::string_view text) {
            if (level == Log::Error && text.find("no answer to") == text.npos) ADD_FAILURE() << text;
        });
        EXPECT_TRUE(run.WaitFor("btnMockLogin"));
        run.Advance(0.5);
        run.Tap("btnMockLogin");
        EXPECT_TRUE(run.WaitFor("MainDialog"));
        MainDialog& main = *run.Context().rootUI->GetMainDialog();
        main.SetPageImmediate(MainDialogPageType::Merge);
        grid = &main.GetPage<MergePage>()->GetMergeGrid();
        run.Advance(1);
    }
    ~BoardViewTest() override {
        Log::RemoveListener(listener);
        std::filesystem::remove_all(folder);
    }

    // Rows of words: an item, "b-1!" a locked one, "b-1~" one below sand, "." nothing.
    void Lay(const std::string& board) {
        auto& items = run.Context().player->gameData->mergeItems;
        items.clear();
        std::istringstream words(board);
        int cell = 0;
        for (std::string word; words >> word; ++cell) {
            if (word == ".") continue;
            const char mark = word.back();
            if (!std::isdigit(mark)) word.pop_back();
            auto item = run.Context().Config().GetMergeItemLevelById(word)->CreateMergeItemTO(cell % 7, cell / 7);
            item->mergeItemStatus = mark == '!'   ? MergeItemStatus::Locked
                                    : mark == '~' ? MergeItemStatus::CoveredBySand
                                                  : MergeItemStatus::Open;
            run.Context().mergeItemService->InitNewGeneratorInfo(*item);
            items.Add(item);
        }
        run.Context().mergeItemService->RefreshMergeItemGrid();
        grid->ReloadBoardState();
        run.Advance(0.1);
    }
    std::string Shown(int count = 7) {  // the first cells, as Lay takes them
        std::string text;
        for (int i = 0; i < count; ++i) {
            const MergeGridItemViewBase* view = CellAt(i).mergeItemView();
            text += (i ? " " : "") + (view ? view->mergeItemTO()->groupIdAndLevel() : ".");
        }
        return text;
    }
    MergeGridCell& CellAt(int index) { return *grid->GetCell(Position(index % 7, index / 7)); }
    Vec2 MiddleOf(int index) { return CellAt(index).object->WorldRect().Center(); }
    PointerInput& Fingers() { return run.GetApp().Pointer(); }
    void Frame() { run.Advance(1.0 / 60); }

    // Every item of the rules lies at rest in its own cell, and nothing else does.
    void ExpectAllAtHome() {
        size_t seen = 0;
        for (int i = 0; i < 63; ++i) {
            SCOPED_TRACE(i);
            const auto item = run.Context().mergeItemService->GetMergeItem(CellAt(i).position());
            MergeGridItemViewBase* view = CellAt(i).mergeItemView();
            ASSERT_EQ(bool(item), bool(view));
            if (!view) continue;
            ++seen;
            EXPECT_EQ(view->mergeItemTO(), item);
            EXPECT_FALSE(view->IsMoving() || view->IsBeingDragged());
            EXPECT_EQ(view->object->Parent(), &CellAt(i).ItemViewParent());
            if (!view->object->IsActiveInTree()) continue;  // below a cover nothing is laid out
            const Vec2 off = view->object->WorldRect().Center() - MiddleOf(i);
            EXPECT_LT(std::abs(off.x) + std::abs(off.y), 1);
        }
        EXPECT_EQ(grid->allMergeItemViews().size(), seen);
        EXPECT_FALSE(grid->isAnyItemBeingDragged());
        EXPECT_TRUE(grid->DraggedItemParent().Children().empty());
    }

    std::string folder;
    GameRun run;
    MergeGrid* grid = nullptr;
    int listener = 0;
};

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

// From cell 0 to another place on a board that begins so: what is there at once, in the frame of the drop.
TEST_F(BoardViewTest, ADropShowsWhatTheRulesMadeOfItAtOnce) {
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

TEST_F(BoardViewTest, AMergeUncoversWhatLiesBesideIt) {
    Lay("b-1 b-1 b-3~");
    EXPECT_FALSE(CellAt(2).ItemViewParent().IsActive());
    EXPECT_EQ(run.Drag("Cell 0, 0", "Cell 1, 0"), "");
    run.Advance(1);
    EXPECT_TRUE(CellAt(2).ItemViewParent().IsActive());
    EXPECT_EQ(CellAt(2).mergeItemView()->mergeItemTO()->mergeItemStatus, MergeItemStatus::Locked);
    ExpectAllAtHome();
}

// Two fingers that do anything, and calls and other apps in between.
TEST_F(BoardViewTest, TwoFingersNeverLeaveAnItemFloating) {
    Lay("b-1 b-1 b-2 b-2! b-1 tools-1 tools-1 "
        "b-3 b-3 . . tools-2 tools-1 b-1~ "
        "coins-1 coins-1 b-1 b-1 . . gems-1 "
        "spawn1-3 spawn1-2 b-1 . b-1! b-2 b-2 "
        "tools-3 tools-3 b-2 energy-1 energy-1 . . "
        "b-1 b-1 b-1 b-1 tools-1 tools-1 b-2~");
    const auto anywhere = [&] {
        const Vec2 jitter{Random::Float(-70, 70), Random::Float(-70, 70)};
        return MiddleOf(Random::Below(49)) + jitter;
    };
    for (int round = 0; round < 12; ++round) {
        for (int step = 0; step < 60; ++step) {
            const int finger = 1 + Random::Below(2), what = Random::Below(10);
            if (what < 3) Fingers().Down(finger, anywhere());
            if (what >= 3 && what < 7) Fingers().Move(finger, anywhere());
            if (what >= 7) Fingers().Up(finger, anywhere());
            if (Random::Below(60) == 0) run.GetApp().GetScene().FocusChanged(Random::Below(2) == 0);
            if (Random::Below(3) == 0) Frame();
        }
        for (const int finger : {1, 2}) Fingers().Up(finger, anywhere());
        run.Advance(1.5);
        SCOPED_TRACE(round);
        ExpectAllAtHome();
        if (HasFailure()) return;
    }
    EXPECT_LT(grid->allMergeItemViews().size(), 39u) << "nothing was merged";
}

}  // namespace
