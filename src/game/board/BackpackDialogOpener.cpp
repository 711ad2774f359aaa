#include "game/board/BackpackDialogOpener.h"

#include "app/GlobalContext.h"
#include "engine/motion/SimpleAnimation.h"
#include "game/board/BackpackInventoryPopup.h"
#include "game/board/items/MergeItemService.h"
#include "game/board/view/MergeGrid.h"
#include "game/board/view/MergeGridItemViewBase.h"
#include "ui/MainDialog.h"
#include "ui/RootUI.h"
#include "ui/widgets/layout/DraggableUIElement.h"

UI_TEMPLATE(BackpackDialogOpener, tokenReceivedAnimation, dropArea, notificationObj)

void BackpackDialogOpener::InitDialogOpener() {
    DialogOpener::InitDialogOpener(Action::To<&BackpackDialogOpener::OnButtonClicked>(this));
    dropArea->onDrop.Add<&BackpackDialogOpener::OnDropped>(this);
    dropArea->onPointerEnter.Add<&BackpackDialogOpener::OnItemEnter>(this);
    dropArea->onPointerExit.Add<&BackpackDialogOpener::OnItemExit>(this);
    globalContext->mergeItemService->onItemStored.Add(
        {this, [this](const Shared<MergeItemTO>&) { tokenReceivedAnimation->Play("Received"); }});
    notificationObj->SetActive(false);
    Refresh();
}

void BackpackDialogOpener::Refresh() {
    const bool isUnlocked = globalContext->mergeItemService->IsInventoryUnlocked();
    object->SetActive(isUnlocked);
    const bool holdsItems = !globalContext->Player().gameData->inventoryMergeItems.empty();
    if (!isUnlocked || !holdsItems || hasShownNotifications) return;
    notificationObj->SetActive(true);
    hasShownNotifications = true;
}

void BackpackDialogOpener::OnButtonClicked() {
    if (!openingEnabled) return;
    notificationObj->SetActive(false);
    globalContext->rootUI->Open<BackpackInventoryPopup>();
}

// The board itself returns an item that may not go in: a bubble, or a crate that is being unlocked.
void BackpackDialogOpener::OnDropped(Component* dropped) {
    tokenReceivedAnimation->Stop();
    auto* view = dropped->object->Get<MergeGridItemViewBase>();
    if (!view) return;
    MergeItemService& items = *globalContext->mergeItemService;
    if (items.InventoryFull()) {
        globalContext->rootUI->GetMainDialog()->ShowMessage(Translate("Inventory_Full"));
        return;
    }
    if (!items.MoveItemFromGridToInventory(view->mergeItemTO())) {
        view->Board().ShowMessage(AnimatedTextType::CooldownActive, *view->object);
    }
}
void BackpackDialogOpener::OnItemEnter() {
    tokenReceivedAnimation->Play("Hover");
}
void BackpackDialogOpener::OnItemExit() {
    tokenReceivedAnimation->Stop();
}

// Stops only the clip Grow: an item that arrives makes room on the board, and its own clip must play on.
void BackpackDialogOpener::GridFullIndicator(bool isFull) {
    if (isFull) return tokenReceivedAnimation->Play("Grow");
    if (tokenReceivedAnimation->CurrentClipName() == "Grow") tokenReceivedAnimation->Stop();
}
