// The merge board in the running game, with a board of the test's own.
#pragma once

#include <gtest/gtest.h>

#include <cctype>
#include <sstream>

#include "app/GlobalContext.h"
#include "devtools/GameFolder.h"
#include "devtools/GameRun.h"
#include "engine/device/Log.h"
#include "engine/device/Random.h"
#include "engine/scene/Scene.h"
#include "game/board/MergePage.h"
#include "game/board/view/MergeGrid.h"
#include "game/board/view/MergeGridCell.h"
#include "game/board/view/MergeGridItemViewBase.h"
#include "schema/board.h"
#include "schema/config.h"
#include "schema/model_types.h"
#include "ui/MainDialog.h"
#include "ui/RootUI.h"

class BoardRun : public testing::Test {
protected:
    explicit BoardRun(bool pictures = false)
        : run({.assetsFolder = ASSETS_FOLDER, .dataFolder = folder.path, .pictures = pictures, .seed = 7}) {
        listener = Log::AddListener([](Log::Level level, std::string_view text) {
            if (level == Log::Error) ADD_FAILURE() << text;
        });
        EXPECT_TRUE(run.WaitFor("btnMockLogin"));
        run.Advance(0.5);
        run.Tap("btnMockLogin");
        EXPECT_TRUE(run.WaitFor("MainDialog"));
        MainDialog& main = *run.Context().rootUI->GetMainDialog();
        EXPECT_TRUE(main.GetCurrentPage()->IsPageActive()) << "new players begin on the board: it must be awake";
        main.SetPageImmediate(MainDialogPageType::Merge);
        grid = &main.GetPage<MergePage>()->GetMergeGrid();
        run.Advance(1);
    }
    ~BoardRun() override { Log::RemoveListener(listener); }

    // Rows of words: an item, "b-1!" a locked one, "b-1~" one below sand, "b-1^" one below a block, "." nothing.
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
                                    : mark == '^' ? MergeItemStatus::CoveredByLevel
                                                  : MergeItemStatus::Open;
            item->requiredLandLevel = mark == '^' ? 1 : 0;
            run.Context().mergeItemService->InitNewGeneratorInfo(*item);
            items.Add(item);
        }
        run.Context().mergeItemService->RefreshMergeItemGrid();
        grid->ReloadBoardState();
        run.Advance(0.1);
    }
    std::string Shown(int count = 7) {  // the items in the first cells, as Lay takes them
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
    void TapCell(int cell, int times) {
        for (; times > 0; --times) {
            Fingers().Down(0, MiddleOf(cell));
            Fingers().Up(0, MiddleOf(cell));
        }
    }

    // Two fingers that do anything, and calls, other apps and the server in between.
    void TouchAnywhere() {
        const auto anywhere = [&] {
            const Vec2 jitter{Random::Float(-70, 70), Random::Float(-70, 70)};
            return MiddleOf(Random::Below(49)) + jitter;
        };
        for (int step = 0; step < 60; ++step) {
            const int finger = 1 + Random::Below(2), what = Random::Below(10);
            if (what < 3) Fingers().Down(finger, anywhere());
            if (what >= 3 && what < 7) Fingers().Move(finger, anywhere());
            if (what >= 7) Fingers().Up(finger, anywhere());
            if (Random::Below(60) == 0) run.GetApp().GetScene().FocusChanged(Random::Below(2) == 0);
            if (Random::Below(120) == 0) run.Context().mergeItemService->RefreshMergeItemGrid();  // after a resync
            if (Random::Below(3) == 0) Frame();
        }
        for (const int finger : {1, 2}) Fingers().Up(finger, anywhere());
    }

    // Every item of MergeItemService lies at rest in its own cell, and nothing else does.
    void ExpectAllAtHome() {
        size_t seen = 0;
        for (int i = 0; i < 63; ++i) {
            SCOPED_TRACE(i);
            const auto item = run.Context().mergeItemService->GetMergeItem(CellAt(i).position());
            MergeGridItemViewBase* view = CellAt(i).mergeItemView();
            const GameConfig& config = run.Context().Config();
            if (item && !config.GetMergeItemLevel(item->groupId, item->level)) continue;  // a cover and nothing below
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

    const GameFolder folder{"boardview"};
    GameRun run;
    MergeGrid* grid = nullptr;
    int listener = 0;
};
