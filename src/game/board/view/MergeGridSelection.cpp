// The selected item, and one that is up for sale: its price is shown as paid, but until the player touches the board
// again the sale can be taken back.
#include "app/AudioService.h"
#include "app/GlobalContext.h"
#include "game/board/view/MergeGrid.h"
#include "game/board/view/MergeGridCell.h"
#include "game/board/view/MergeGridItemViewBase.h"
#include "game/board/view/MergeGridLayout.h"
#include "model/PlayerCurrencyService.h"
#include "schema/config.h"
#include "ui/MainDialog.h"
#include "ui/RootUI.h"
#include "ui/currency/ParticleCurrencyAnimator.h"

void MergeGrid::SelectMergeItem(const Item& item) {
    View* view = GetView(item);
    if (!view) return;
    DeselectSelectedItem();
    selected = view;
    view->SetSelected(true);
    selectedItemIndicator->SetActive(true);
    PlaceSelectedItemIndicator();
    AudioService::Instance().PlaySoundEffect(itemSelectedAudio);
    onSelectedMergeItemChanged(view);
}
void MergeGrid::PlaceSelectedItemIndicator() {
    const MergeGridCell* cell = selected ? GetCell(*selected->mergeItemTO()->position) : nullptr;
    if (!cell) return;
    selectedItemIndicator->SetSize(cellParent->CellSize() * 1.1f);
    selectedItemIndicator->SetWorldPosition(cell->object->WorldRect().Center());
}
void MergeGrid::DeselectSelectedItem() {
    const Ref<View> old = std::exchange(selected, {});
    selectedItemIndicator->SetActive(false);
    if (old) old->SetSelected(false);
    onSelectedMergeItemChanged(nullptr);
}

bool MergeGrid::AddPendingSellForSelectedMergeItem() {
    View* view = selectedMergeItem();
    if (!view) return false;
    DeselectSelectedItem();
    const CurrencyAmount* price = Items().GetSalePrice(*view->mergeItemTO());
    if (!price) return false;
    GetCell(*view->mergeItemTO()->position)->SetQuestIndicatorVisibility(false);
    pendingSellItem = view;
    globalContext->playerCurrencyService->SetPendingCurrency(price->Clone());
    MainDialog& main = *globalContext->rootUI->GetMainDialog();
    const CurrencyTemplate* currency = globalContext->Config().GetCurrencyById(price->currencyTemplateId);
    if (currency && main.GetCurrencyDisplay(currency->currencyType)) view->CreateAndFadeIcon();
    pendingPrice = main.AddCurrencyShowParticles(*price, view->object);
    view->object->SetActive(false);
    onItemDestroyed(*view);
    return true;
}

void MergeGrid::SellPendingItem() {
    const Ref<View> sold = std::exchange(pendingSellItem, {});
    if (!sold) return;
    globalContext->playerCurrencyService->ClearPendingCurrency();
    if (Items().SellItem(sold->mergeItemTO())) {
        TakeAway(*sold);
    } else {
        sold->object->SetActive(true);
    }
    if (!selected) onSelectedMergeItemChanged(nullptr);  // the sale can no longer be taken back
}

void MergeGrid::UndoPendingSell() {
    const Ref<View> kept = std::exchange(pendingSellItem, {});
    if (!kept) return;
    PlayerCurrencyService& balances = *globalContext->playerCurrencyService;
    kept->object->SetActive(true);
    if (const Shared<CurrencyAmount> price = balances.pendingCurrency()) {
        balances.ClearPendingCurrency();
        pendingPrice.LetGo();
        globalContext->particleCurrencyAnimator->CallOff(*kept->object);
        const CurrencyAmount back(price->currencyTemplateId, -price->amount);
        animatedTextManager->ShowAnimatedCurrencyText(back, kept->object->WorldPosition());
    }
    GetCell(*kept->mergeItemTO()->position)->RefreshMergeItem();
    DeselectSelectedItem();
    onNewMergeItem(*kept);
}
