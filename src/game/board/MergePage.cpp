#include "game/board/MergePage.h"

#include "game/board/view/MergeGrid.h"
#include "model/MergeItemService.h"

UI_TEMPLATE(MergePage, mergeGrid)

void MergePage::InitPage() {
    mergeGrid->Init(*globalContext);
}
void MergePage::OnPageActive() {
    mergeGrid->OnMergePageActive();
    globalContext->mergeItemService->PackRewardedItemsToCrate();
}
void MergePage::OnPageInactive() {
    mergeGrid->OnMergePageInactive();
}
