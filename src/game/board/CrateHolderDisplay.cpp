#include "game/board/CrateHolderDisplay.h"

#include "app/GlobalContext.h"
#include "app/LocalisationRepository.h"
#include "game/board/view/MergeGrid.h"
#include "game/board/view/MergeGridCell.h"
#include "game/board/view/MergeGridItemViewBase.h"
#include "ui/MainDialog.h"
#include "ui/RootUI.h"
#include "ui/UIService.h"
#include "ui/widgets/displays/CountBadge.h"

UI_TEMPLATE(CrateHolderDisplay, crateImage, notificationObj)
UI_CALLS(CrateHolderDisplay, ReleaseCrate)

void CrateHolderDisplay::Init(GlobalContext& context, MergeGrid& board) {
    globalContext = &context;
    grid = &board;
    Refresh();
}

void CrateHolderDisplay::Refresh() {
    const auto& crates = globalContext->Player().gameData->crateHolder;
    notificationObj->SetCount(static_cast<int>(crates.size()));
    if (crates.empty()) return;
    const MergeItemTO& next = crates[crates.size() - 1];
    globalContext->uiService->SetMergeItemSprite(globalContext->mergeItemService->LevelOf(next), *crateImage);
}

void CrateHolderDisplay::ReleaseCrate() {
    grid->SellPendingItem();  // its cell may be the one that the crate needs
    const Shared<MergeItemTO> crate = globalContext->mergeItemService->AddNextCrateToGridFromHolder();
    if (!crate) {
        if (!globalContext->mergeItemService->DoesGridHaveEmptySpaces()) {
            globalContext->rootUI->GetMainDialog()->ShowMessage(
                globalContext->localisation->GetTranslation("Inventory_BoardFull"));
        }
        return;
    }
    MergeGridItemViewBase* view = grid->GetView(crate);
    if (view) view->Spawn(crateImage->object->WorldRect().Center(), *grid->GetCell(*crate->position));
    Refresh();
    if (globalContext->Player().gameData->crateHolder.empty()) onLastCrateUsed();
}

void CrateHolderDisplay::SetCrateImageVisibility(bool visible) {
    crateImage->object->SetActive(visible);
    Refresh();
}
