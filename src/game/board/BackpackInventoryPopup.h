// The backpack: items that were taken off the board, and other things that the player owns.
#pragma once

#include "engine/template/Fields.h"
#include "ui/UIPopup.h"
#include "ui/widgets/lists/ScrollItemManager.h"

class BackpackListElement;
class GraphicChanger;
class LayoutGroup;
class MergeItemDisplay;
class ToggleButtonGroup;

// A place for an item: filled, free, or for sale.
class InventoryListElement final : public Component {
    UI_COMPONENT(InventoryListElement, Component)
public:
    void ShowItem(const GlobalContext& context, const MergeItemTO& item, Action onUsed, Action onInfo);
    void ShowEmpty();
    void ShowPrice(const GlobalContext& context, const CurrencyAmount& price, Action onBought);
    CustomButton* SendItemButton() const;  // null: the place holds no item

private:
    Ref<MergeItemDisplay> mergeItemDisplay;
    Ref<GraphicChanger> itemGraphicChanger, buySlotGraphicChanger;
    Ref<CustomButton> useButton, infoButton;
    Ref<Text> buySlotText;
};

class BackpackInventoryPopup final : public UIPopup {
    UI_COMPONENT(BackpackInventoryPopup, UIPopup)
public:
    static constexpr const char* kTemplate = "UI/InventoryBackpack/BackpackInventoryPopup";

    void Init(bool isFromMenu = false);  // where players look for what they own, and not for room on the board

    CustomButton* GetFirstSlotWithItemButton() const;  // null: the backpack is empty

private:
    Ref<ToggleButtonGroup> tabs;
    Ref<LayoutGroup> inventoryRows;
    std::vector<Ref<InventoryListElement>> inventoryElements;
    Ref<Object> backpackItemsParent, noExtras;
    Template<BackpackListElement> defaultElement;

    void InitBackpack();
    void TellUnlockLand();
    void ShowInventory();
    void SendItemToGrid(const Shared<MergeItemTO>& item);
    void AskToBuySlot();
    void BuySlot();

    ScrollItemManager<InventoryListElement> slots;
};
