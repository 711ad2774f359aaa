// Below the board: the selected item, what becomes of two of them, and what the player can do with it. A sale can be
// taken back here until the board is touched again.
#pragma once

#include "engine/template/Fields.h"
#include "schema/forward/board.h"
#include "schema/forward/currency.h"
#include "schema/forward/items.h"

class GlobalContext;
class MergeGrid;
class MergeItemDisplay;

class SelectedItemBar final : public Component {
    UI_COMPONENT(SelectedItemBar, Component)
public:
    void Init(GlobalContext& context, MergeGrid& board);
    CustomButton& GetUnlockButton() const { return *unlockButton; }
    CustomButton& InfoButton() const { return *infoModeButton; }
    Object& SellButton() const;
    bool IsMergeItemInfoDisplayed() const { return content->IsActive(); }

protected:
    void OnFrame(float seconds) override;

private:
    Ref<Object> content, selectedMergeItemObject;
    Ref<Text> selectedItemText;
    Ref<MergeItemDisplay> selectedMergeInfoElement, nextLevelMergeInfoElement;
    Ref<CustomButton> infoModeButton, sellModeButton, sellUndoButton, unlockButton;

    enum class Buttons { None, InfoAndSell, Info, Undo, Unlock };
    void Show(const std::string& text, Buttons buttons);
    void OfferToUnlock(const std::string& text, const CurrencyAmount* price);
    void OnSelectedMergeItemChanged();
    void ShowItem(const MergeItemTO& item, const ItemLevelTemplate& level);
    std::string WaitText(const MergeItemTO& item, const CurrencyAmount& price) const;
    std::string BubbleText(const MergeItemTO& bubble, const CurrencyAmount& price) const;

    void AddPendingSellForSelectedMergeItem();
    void UndoSell();
    void UnlockSelectedItem();
    void ShowSelectedMergeItemInfo();

    Ref<GlobalContext> globalContext;
    Ref<MergeGrid> mergeGrid;
};
