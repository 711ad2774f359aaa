// What a full merge board costs a frame, without drawing: while nothing happens, and while the player merges as fast as
// fingers can.

#include "Bench.h"
#include "NewGame.h"
#include "app/GlobalContext.h"
#include "app/ServerTime.h"
#include "devtools/GameRun.h"
#include "devtools/Look.h"
#include "game/board/MergePage.h"
#include "game/board/view/MergeGrid.h"
#include "game/board/view/MergeGridCell.h"
#include "game/board/view/MergeGridItemViewBase.h"
#include "schema/board.h"
#include "schema/config.h"
#include "ui/MainDialog.h"
#include "ui/RootUI.h"

namespace {

constexpr int kItems = 60;
constexpr double kFrame = 1.0 / 60;

class FullBoard {
public:
    FullBoard() {
        OpenScreen(run, "UI/MainDialog");
        MainDialog& main = *run.Context().rootUI->GetMainDialog();
        main.SetPageImmediate(MainDialogPageType::Merge);
        grid = &main.GetPage<MergePage>()->GetMergeGrid();
        run.Context().player->gameData->mergeItems.clear();
        Items().RefreshMergeItemGrid();
        grid->ReloadBoardState();
        // Of ten one waits in a bubble, one has a beating badge and two glow.
        for (int i = 0; i < kItems; ++i) Add(i % 10 == 0 ? "spawn2-1" : i % 10 == 1 ? "b-4" : "b-1", i % 10 == 1);
        run.Advance(2);
        for (int i = 2; i < kItems; i += 5) grid->allMergeItemViews()[static_cast<size_t>(i)]->PlayScaleUpDownAnim();
    }

    double Quiet() {
        return Median(301, [&] { return Milliseconds([&] { run.GetApp().Step(kFrame); }); });
    }
    // Ten merges a second, each with its drag, and something new in the free cell.
    double Busy() {
        constexpr int kFrames = 600, kFramesOfOne = 6;
        double sum = 0;
        for (int frame = 0; frame < kFrames; ++frame) {
            sum += Milliseconds([&] {
                if (frame % kFramesOfOne == 0) Merge();
                run.GetApp().Step(kFrame);
            });
        }
        return sum / kFrames;
    }

private:
    MergeItemService& Items() { return *run.Context().mergeItemService; }
    void Add(const char* itemId, bool isInBubble) {
        const auto cell = Items().GetFirstEmptyPosition();
        if (!cell) return;  // merges bring something by themselves now and then
        auto item = run.Context().Config().GetMergeItemLevelById(itemId)->CreateMergeItemTO(cell->x, cell->y);
        if (isInBubble) item->bubbleStartTime = run.Context().serverTime->NowMs();
        Items().InitNewGeneratorInfo(*item);
        Items().AddMergeItem(item);
    }
    void Merge() {
        const auto& views = grid->allMergeItemViews();
        for (size_t i = 1; i < views.size(); ++i) {
            const MergeItemTO &one = *views[i - 1]->mergeItemTO(), &other = *views[i]->mergeItemTO();
            if (!one.CanMerge(other, run.Context().Config())) continue;
            const Vec2 from = MiddleOf(one), to = MiddleOf(other);
            PointerInput& finger = run.GetApp().Pointer();
            finger.Down(1, from);
            finger.Move(1, from + Vec2{0, 60});
            finger.Move(1, to);
            finger.Up(1, to);
            return Add("b-1", false);
        }
        throw std::runtime_error("nothing is left to merge");
    }
    Vec2 MiddleOf(const MergeItemTO& item) { return grid->GetCell(*item.position)->object->WorldRect().Center(); }

    GameRun run{NewGame(true)};
    MergeGrid* grid = nullptr;
};

void Board() {
    FullBoard board;
    Report("board.quiet_frame", board.Quiet(), "ms", 0.2);
    Report("board.busy_frame", board.Busy(), "ms", 1);
}
const BenchGroup board("board", Board);

}  // namespace
