#include "devtools/testers/MergeGridTester.h"

#include "app/GameLogger.h"
#include "codec/Codec.h"
#include "config/GameConfig.h"
#include "engine/template/Fields.h"
#include "game/board/MergePage.h"
#include "game/board/view/MergeGrid.h"
#include "game/board/view/MergeGridCell.h"
#include "game/board/view/MergeGridItemViewBase.h"
#include "schema/items.h"
#include "ui/MainDialog.h"
#include "ui/RootUI.h"

UI_TEMPLATE(MergeGridTester)

static Routine FollowBoards(Ref<GlobalContext> context) {
    while (true) {
        const MainDialog* main = context->rootUI ? context->rootUI->GetMainDialog() : nullptr;
        const MergePage* page = main ? main->GetPage<MergePage>() : nullptr;
        Object* board = page ? page->GetMergeGrid().object : nullptr;
        if (board && !board->Get<MergeGridTester>()) board->Add<MergeGridTester>()->Init(page->GetMergeGrid());
        co_await Wait{1};
    }
}
void MergeGridTester::Follow(GlobalContext& context) {
    context.coroutineRepository->StartRoutine(FollowBoards(&context));
}

void MergeGridTester::Init(MergeGrid& grid) {
    mergeGrid = &grid;
    grid.onItemLevelUp.Add<&MergeGridTester::VerifySoon>(this);
    grid.onMergeItemMoved.Add<&MergeGridTester::VerifySoon>(this);  // before that it may still be empty
}

bool MergeGridTester::IsMergeItemInPlayerData(const MergeItemTO& item) const {
    const auto& all = std::as_const(*mergeGrid->Context().player).gameData->mergeItems;
    return std::ranges::any_of(all, [&](const MergeItemTO& one) { return &one == &item; });
}

void MergeGridTester::VerifyMergeItems() const {
    const MergeItemService& items = mergeGrid->Items();
    const GameConfig& config = mergeGrid->Context().Config();
    std::string report;
    bool isLaidOut = false;  // a board that has just come shows nothing yet
    for (int32_t x = 0; x < items.Width(); ++x) {
        for (int32_t y = 0; y < items.Height(); ++y) {
            const Shared<MergeItemTO> kept = items.GetMergeItem({x, y});
            const MergeGridCell* cell = mergeGrid->GetCell({x, y});
            const MergeGridItemViewBase* view = cell ? cell->mergeItemView() : nullptr;
            const Shared<MergeItemTO> shown = view ? view->mergeItemTO() : Shared<MergeItemTO>();
            const bool isBlank = kept && !config.GetMergeItemLevel(kept->groupId, kept->level);  // under its cover
            isLaidOut = isLaidOut || shown;
            if (!shown && (!kept || isBlank)) continue;
            if (!shown) {
                report += "mergeItemFromGridView is null. mergeItemFromService: " + protobuf::ToJson(*kept) + "\n";
            } else if (!kept) {
                report += "mergeItemFromService is null. mergeItemFromGridView: " + protobuf::ToJson(*shown) + "\n";
            } else if (!kept->Equals(*shown)) {
                report += "mergeItemFromService: " + protobuf::ToJson(*kept) + "\nmergeItemFromGridView " +
                          protobuf::ToJson(*shown) + "\n";
                if (!IsMergeItemInPlayerData(*kept)) report += "mergeItemFromService is clone!\n";
                if (!IsMergeItemInPlayerData(*shown)) report += "mergeItemFromGridView is clone!\n";
            }
        }
    }
    if (!isLaidOut) return;
    if (report.empty()) {
        GameLogger::Log("Merge Grid Tester Passed");
    } else {
        GameLogger::Error(GameLogger::GeneralError, report);
    }
}
