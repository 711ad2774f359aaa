#include "game/board/MergeItemUnlockBubble.h"

#include "app/GlobalContext.h"
#include "app/LocalisationRepository.h"
#include "app/TimeFormatHelper.h"
#include "engine/core/UpperCase.h"
#include "engine/ui/Button.h"
#include "engine/ui/Widgets.h"
#include "game/board/view/MergeGrid.h"
#include "game/board/view/MergeGridItemViewBase.h"
#include "schema/board.h"
#include "ui/currency/CurrencyDisplay.h"
#include "ui/widgets/displays/TextBubble.h"

UI_TEMPLATE(MergeItemUnlockBubble, textBubble, titleText, mainText, currencyDisplay)
UI_CALLS(MergeItemUnlockBubble, OnUnlockClicked)

void MergeItemUnlockBubble::Show(MergeGrid& board, const MergeGridItemViewBase& view) {
    mergeGrid = &board;
    mergeItemTO = view.mergeItemTO();
    object->SetSize(view.object->Size());
    object->SetWorldPosition(view.object->WorldPosition());
    GlobalContext& context = board.Context();
    const ItemLevelTemplate* level = board.Items().LevelOf(*mergeItemTO);
    if (!level) return;
    titleText->SetText(UpperCase(context.localisation->GetTranslation("Standard_Unlock")));
    currencyDisplay->InitDependencies(context);
    currencyDisplay->ShowCurrency(*level->costToRemoveCooldown, {.iconPrefix = {}, .showSingleAmount = true});
    textBubble->SetTextBubbleActive(true);
    OnLateFrame(0);
}
void MergeItemUnlockBubble::Hide() {
    textBubble->SetTextBubbleActive(false);
}
void MergeItemUnlockBubble::OnUnlockClicked() {
    Hide();
    onUnlockButtonPressed();
}

// An item whose wait has not begun yet shows the whole time.
void MergeItemUnlockBubble::OnLateFrame(float) {
    if (!mergeItemTO || !textBubble->IsTextOn()) return;
    const GlobalContext& context = mergeGrid->Context();
    mainText->SetText(TimeFormatHelper::FormatRemainingTime(mergeGrid->Items().GetWaitEndTime(*mergeItemTO),
                                                            *context.serverTime, *context.localisation));
}
