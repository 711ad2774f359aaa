#include "schema/board.h"
#include "app/ServerTime.h"
#include "devtools/LookSamples.h"
#include "engine/template/Templates.h"
#include "game/board/MergeGridColorSetUnlockedDialog.h"
#include "game/board/MergePage.h"
#include "game/board/view/MergeGrid.h"
#include "game/quests/QuestManager.h"
#include "schema/config.h"
#include "schema/land_progress.h"
#include "schema/model_types.h"
#include "ui/MainDialog.h"

namespace {

// Lays one item of each kind on the board, in each state.
void LayBoard(GlobalContext& context) {
    constexpr struct {
        const char* itemId;
        MergeItemStatus status = MergeItemStatus::Open;
        int secondsInBubble = 0;
    } kItems[] = {{"b-1"},
                  {"bloom-8"},
                  {"garden-6", MergeItemStatus::Locked},
                  {"catch-3", MergeItemStatus::CoveredBySand},
                  {"pearl-4", MergeItemStatus::CoveredOpenByLevel},
                  {"crystal-5", MergeItemStatus::Open, 40},
                  {"light-7", MergeItemStatus::Open, 100},
                  {"spawn1-4"},
                  {"gardenstall-2"},
                  {"actionSpawn-1"},
                  {"crate-1"},
                  {"crate-3"},
                  {"chest-1"},
                  {"mysBox-1"},
                  {"coins-3"},
                  {"energy-2"},
                  {"gems-1"},
                  {"luckySpin-1"}};
    auto& items = context.player->gameData->mergeItems;
    items.clear();
    for (const auto& [itemId, status, secondsInBubble] : kItems) {
        const auto cell = static_cast<int32_t>(items.size());
        auto item = context.Config().GetMergeItemLevelById(itemId)->CreateMergeItemTO(cell % 7, cell / 7);
        item->mergeItemStatus = status;
        item->requiredLandLevel = 24;
        if (secondsInBubble) item->bubbleStartTime = context.serverTime->NowMs() - secondsInBubble * 1000;
        context.mergeItemService->InitNewGeneratorInfo(*item);
        items.Add(item);
    }
    context.mergeItemService->RefreshMergeItemGrid();
}

}  // namespace

LOOK_SAMPLE(MergeBoard, "UI/Board/MergeBoard", [](GlobalContext& context, const std::string& path) {
    LayBoard(context);
    auto* board = Instantiate<MergeGrid>(*Templates::Find(path), &context.rootUI->DialogLayer());
    board->Init(context);
    board->OnMergePageActive();
})
LOOK_SAMPLE(Quests, "UI/Board/QuestStrip", [](GlobalContext& context, const std::string& path) {
    MergeGrid& board = context.rootUI->GetMainDialog()->GetPage<MergePage>()->GetMergeGrid();
    Instantiate<QuestManager>(*Templates::Find(path), &context.rootUI->DialogLayer())->Init(context, board);
})
LOOK_SAMPLE(BoardColors, "UI/FeatureUnlockedDialogs/GridColorSetUnlockedDialog",
            [](GlobalContext& context, const std::string&) {
                context.player->coreInfo->landProgress->landNumber = 21;
                MergeGridColorSetUnlockedDialog::Show(context, 5);
            })
