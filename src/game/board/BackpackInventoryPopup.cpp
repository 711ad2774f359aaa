#include "game/board/BackpackInventoryPopup.h"

#include "config/GameConfigConstants.h"
#include "engine/template/Templates.h"
#include "engine/ui/Button.h"
#include "game/board/BackpackListElement.h"
#include "game/board/MergeItemInfoPopup.h"
#include "game/board/MergePage.h"
#include "game/board/PriceText.h"
#include "game/board/items/MergeItemService.h"
#include "game/board/view/MergeGrid.h"
#include "model/PlayerCurrencyService.h"
#include "schema/board.h"
#include "schema/config.h"
#include "shop/NoGemsPopup.h"
#include "ui/ConfirmationPopup.h"
#include "ui/MainDialog.h"
#include "ui/RootUI.h"
#include "ui/main/MenuEntry.h"
#include "ui/widgets/controls/ToggleButton.h"
#include "ui/widgets/displays/MergeItemDisplay.h"
#include "ui/widgets/looks/GraphicChanger.h"

UI_TEMPLATE(InventoryListElement, mergeItemDisplay, itemGraphicChanger, buySlotGraphicChanger, useButton, infoButton,
            buySlotText)
UI_TEMPLATE(BackpackInventoryPopup, tabs, inventoryRows, inventoryElements, backpackItemsParent, noExtras,
            defaultElement)

// ---- A place

void InventoryListElement::ShowItem(const GlobalContext& context, const MergeItemTO& item, Action onUsed,
                                    Action onInfo) {
    itemGraphicChanger->SetActive(true);
    buySlotGraphicChanger->SetActive(false);
    mergeItemDisplay->ShowMergeItem(item.groupIdAndLevel(), context);
    useButton->object->SetActive(true);
    useButton->SetAction(std::move(onUsed));
    infoButton->SetAction(std::move(onInfo));
}
void InventoryListElement::ShowEmpty() {
    itemGraphicChanger->SetActive(false);
    buySlotGraphicChanger->SetActive(false);
    useButton->object->SetActive(false);
}
void InventoryListElement::ShowPrice(const GlobalContext& context, const CurrencyAmount& price, Action onBought) {
    itemGraphicChanger->SetActive(false);
    buySlotGraphicChanger->SetActive(true);
    buySlotText->SetText(PriceText::OnButton(context, price));
    useButton->object->SetActive(true);
    useButton->SetAction(std::move(onBought));
}
CustomButton* InventoryListElement::SendItemButton() const {
    return itemGraphicChanger->IsActive() ? useButton.get() : nullptr;
}

// ---- The popup

void BackpackInventoryPopup::Init(bool isFromMenu) {
    const MainDialog* main = globalContext->rootUI->GetMainDialog();
    const MergePage* board = main ? main->GetPage<MergePage>() : nullptr;
    if (board) board->GetMergeGrid().SellPendingItem();  // its cell looks free, and an item from here may go there
    globalContext->mergeItemService->onBoardReplaced.Add<&BackpackInventoryPopup::ShowInventory>(this);
    constexpr int32_t kMostInRow = 4;  // there is no room for more
    inventoryRows->SetColumns(std::clamp<int32_t>(globalContext->Config().root->inventoryConfig->width, 1, kMostInRow));
    slots = ScrollItemManager<InventoryListElement>(inventoryElements);
    InitBackpack();
    ShowInventory();
    const bool isUnlocked = globalContext->mergeItemService->IsInventoryUnlocked();
    const bool hasOnlyExtras = globalContext->Player().gameData->inventoryMergeItems.empty() && !noExtras->IsActive();
    if (!isUnlocked || (isFromMenu && hasOnlyExtras)) tabs->SetToggleOn(1);
    if (isUnlocked) return;
    ToggleButton& itemsTab = *tabs->GetToggleButtonByIndex(0);
    itemsTab.SetInteractable(false);
    std::vector<CustomButton*> looks;
    itemsTab.object->CollectInChildren(looks, true);
    for (CustomButton* look : looks) look->onDisabledClick.Add<&BackpackInventoryPopup::TellUnlockLand>(this);
}
void BackpackInventoryPopup::TellUnlockLand() {
    globalContext->rootUI->Say(
        Translate("Backpack_UnlockLevel", globalContext->Config().root->inventoryConfig->landRequired));
}

void BackpackInventoryPopup::InitBackpack() {
    const GameConfig& config = globalContext->Config();
    for (const BackpackItem& item : config.backpackItems) {
        const int64_t owned = AmountOf(*globalContext->player->coreInfo, item.currencyId);
        if (owned < 1) continue;
        const Object* look = defaultElement.Prototype();
        if (!item.prefabName.empty()) {
            look = Templates::Find(GameConfigConstants::BackpackElementsPath + item.prefabName);
        }
        auto* element = look ? Instantiate<BackpackListElement>(*look, backpackItemsParent.get()) : nullptr;
        if (!element) continue;
        element->Init(*globalContext, item, owned, Action::To<&BackpackInventoryPopup::Close>(this));
        element->object->SetActive(element->IsUnlocked());
        if (element->IsUnlocked()) noExtras->SetActive(false);
    }
}

void BackpackInventoryPopup::ShowInventory() {
    const PlayerGameDataTO& gameData = *globalContext->Player().gameData;
    const auto& items = gameData.inventoryMergeItems;
    constexpr int32_t kMostPlaces = 1000;  // a damaged record may say anything
    const int32_t bought = std::clamp(gameData.inventorySlotAmount, 0, kMostPlaces);
    const size_t places = std::max(items.size(), static_cast<size_t>(bought));
    const CurrencyAmount* price = globalContext->mergeItemService->NextInventorySlotPrice();
    slots.GetScrollItems(static_cast<int>(places + (price ? 1 : 0)));
    for (size_t i = 0; i < places; ++i) {
        if (i >= items.size()) {
            inventoryElements[i]->ShowEmpty();
            continue;
        }
        inventoryElements[i]->ShowItem(
            *globalContext, items[i], {this, [this, item = items.At(i)] { SendItemToGrid(item); }},
            {this, [this, id = items[i].groupIdAndLevel()] { MergeItemInfoPopup::Show(*globalContext, id); }});
    }
    if (price) {
        inventoryElements[places]->ShowPrice(*globalContext, *price,
                                             Action::To<&BackpackInventoryPopup::AskToBuySlot>(this));
    }
}

void BackpackInventoryPopup::SendItemToGrid(const Shared<MergeItemTO>& item) {
    if (globalContext->mergeItemService->MoveItemFromInventoryToGrid(item)) {
        ShowInventory();
        return;
    }
    Close();
    globalContext->rootUI->GetMainDialog()->ShowMessage(Translate("Inventory_BoardFull"));
}

void BackpackInventoryPopup::AskToBuySlot() {
    const CurrencyAmount* price = globalContext->mergeItemService->NextInventorySlotPrice();
    if (!price) return;
    globalContext->rootUI->OpenAbove<ConfirmationPopup>(
        Translate("Inventory_BuySlotConfirmation"), PriceText::OnButton(*globalContext, *price),
        Translate("Standard_No"), Action::To<&BackpackInventoryPopup::BuySlot>(this), Action());
}
void BackpackInventoryPopup::BuySlot() {
    const PayResult result = globalContext->mergeItemService->BuyInventorySlot();
    if (result == PayResult::NotEnoughCurrency) {
        Close();
        NoGemsPopup::Show(*globalContext);
    } else {
        ShowInventory();
    }
}

CustomButton* BackpackInventoryPopup::GetFirstSlotWithItemButton() const {
    for (const Ref<InventoryListElement>& slot : slots.activeItems()) {
        if (CustomButton* button = slot->SendItemButton()) return button;
    }
    return nullptr;
}

MENU_ENTRY(backpackButton, {.label = "MainMenu_Backpack",
                            .open = [](GlobalContext& context) { context.rootUI->Open<BackpackInventoryPopup>(true); }})
