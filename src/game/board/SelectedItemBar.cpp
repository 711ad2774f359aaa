#include "game/board/SelectedItemBar.h"

#include "app/GlobalContext.h"
#include "app/LocalisationRepository.h"
#include "app/ServerTime.h"
#include "app/TimeFormatHelper.h"
#include "engine/ui/Button.h"
#include "game/board/MergeItemInfoPopup.h"
#include "game/board/PriceText.h"
#include "game/board/view/MergeGrid.h"
#include "game/board/view/MergeGridItemViewBase.h"
#include "model/PlayerCurrencyService.h"
#include "schema/board.h"
#include "schema/config.h"
#include "schema/config_types.h"
#include "shop/NoGemsPopup.h"
#include "ui/MainDialog.h"
#include "ui/RootUI.h"
#include "ui/widgets/displays/MergeItemDisplay.h"

UI_TEMPLATE(SelectedItemBar, content, selectedMergeItemObject, selectedItemText, selectedMergeInfoElement,
            nextLevelMergeInfoElement, infoModeButton, sellModeButton, sellUndoButton, unlockButton)

void SelectedItemBar::Init(GlobalContext& context, MergeGrid& board) {
    globalContext = &context;
    mergeGrid = &board;
    board.onSelectedMergeItemChanged.Add<&SelectedItemBar::OnSelectedMergeItemChanged>(this);
    infoModeButton->SetAction<&SelectedItemBar::ShowSelectedMergeItemInfo>(this);
    sellModeButton->SetAction<&SelectedItemBar::AddPendingSellForSelectedMergeItem>(this);
    sellUndoButton->SetAction<&SelectedItemBar::UndoSell>(this);
    unlockButton->SetAction<&SelectedItemBar::UnlockSelectedItem>(this);
    Show({}, Buttons::None);
}

Object& SelectedItemBar::SellButton() const {
    return *sellModeButton->object;
}

void SelectedItemBar::Show(const std::string& text, Buttons buttons) {
    content->SetActive(buttons != Buttons::None);
    selectedItemText->SetText(text);
    selectedMergeItemObject->SetActive(text.empty());
    infoModeButton->object->SetActive(buttons == Buttons::Info || buttons == Buttons::InfoAndSell);
    sellModeButton->object->SetActive(buttons == Buttons::InfoAndSell);
    sellUndoButton->object->SetActive(buttons == Buttons::Undo);
    unlockButton->object->SetActive(buttons == Buttons::Unlock);
}

// The button itself shows the price, as it may appear where "Sell" was a moment ago (engine/ui/Aim.h).
void SelectedItemBar::OfferToUnlock(const std::string& text, const CurrencyAmount* price) {
    Show(text, Buttons::Unlock);
    unlockButton->SetLabelText(price ? PriceText::OnButton(*globalContext, *price)
                                     : globalContext->localisation->GetTranslation("Standard_Unlock"));
}

// ---- What is selected

void SelectedItemBar::OnSelectedMergeItemChanged() {
    MergeItemService& items = *globalContext->mergeItemService;
    const MergeGridItemViewBase* view = mergeGrid->selectedMergeItem();
    const ItemLevelTemplate* level = view ? items.LevelOf(*view->mergeItemTO()) : nullptr;
    if (!level) return Show({}, Buttons::None);
    const MergeItemTO& item = *view->mergeItemTO();
    if (item.bubbleStartTime != 0) {
        const BubbleTemplate* bubble = globalContext->Config().GetBubbleById(level->bubbleId);
        if (bubble) OfferToUnlock(BubbleText(item, *bubble->costToBreak), bubble->costToBreak.get());
    } else if (!items.CanItemBeUsed(item) || (level->costToRemoveCooldown && items.HasGeneratorCooldownActive(item))) {
        const bool isFree = items.CanRemoveMergeItemCooldownForFree();
        const CurrencyAmount* const price = isFree ? nullptr : level->costToRemoveCooldown.get();
        OfferToUnlock(
            price ? WaitText(item, *price) : globalContext->localisation->GetTranslation("MergeItemUnlockMessageFree"),
            price);
    } else {
        ShowItem(item, *level);
    }
}

// Keeps two texts up to date: how long a bubble lasts, and whether an item can still be used for an event that may end.
void SelectedItemBar::OnFrame(float) {
    const MergeGridItemViewBase* view = mergeGrid ? mergeGrid->selectedMergeItem() : nullptr;
    if (!view) return;
    const ItemLevelTemplate* level = globalContext->mergeItemService->LevelOf(*view->mergeItemTO());
    const bool isWorthCurrency = level && level->itemType == ItemType::GainCurrency;
    if (isWorthCurrency || view->mergeItemTO()->bubbleStartTime != 0) OnSelectedMergeItemChanged();
}

// Null: nothing keeps the player from it.
static const char* WhyNotToUse(ItemUse use) {
    switch (use) {
        case ItemUse::CannotCarryMore:
            return "MergeGrid_CurrencyMax";
        case ItemUse::EventOver:
            return "MergeGrid_EventOver";
        case ItemUse::AllIsWon:
            return "MergeGrid_EventComplete";
        case ItemUse::Possible:
        case ItemUse::HoldsNothing:
            break;
    }
    return nullptr;
}

void SelectedItemBar::ShowItem(const MergeItemTO& item, const ItemLevelTemplate& level) {
    const LocalisationRepository& texts = *globalContext->localisation;
    const ItemLevelTemplate* next = globalContext->Config().GetMergeItemLevel(item.groupId, item.level + 1);
    const bool isForSale = globalContext->mergeItemService->IsMergeItemSellable(item);
    const char* whyNot = WhyNotToUse(globalContext->mergeItemService->UseOf(item));
    const char* textId = whyNot                       ? whyNot
                         : level.usable               ? "ItemInfo_UseIt"
                         : !level.generatorId.empty() ? "ItemInfo_Generator"
                         : !next                      ? "ItemInfo_MaxLevel"
                                                      : nullptr;
    Show(textId ? texts.GetTranslation(textId) : std::string(), isForSale ? Buttons::InfoAndSell : Buttons::Info);
    if (textId) return;
    selectedMergeInfoElement->ShowMergeItem(&level, *globalContext);
    nextLevelMergeInfoElement->ShowMergeItem(next, *globalContext);
}

std::string SelectedItemBar::WaitText(const MergeItemTO& item, const CurrencyAmount& price) const {
    const bool takesTurns = !item.IsGenerator() || item.IsCrate(globalContext->Config());
    const bool waitsForOthers = takesTurns && item.useNeedCooldown && item.useCooldownStartTime == 0;
    return globalContext->localisation->GetFormattedTranslation(
        waitsForOthers ? "MergeItemOneCooldownOnly" : "MergeItemUnlockMessageFormat",
        PriceText::Icon(*globalContext, price), PriceText::Amount(*globalContext, price));
}
std::string SelectedItemBar::BubbleText(const MergeItemTO& bubble, const CurrencyAmount& price) const {
    const LocalisationRepository& texts = *globalContext->localisation;
    const int64_t end = globalContext->mergeItemService->GetBubbleEndTime(bubble);
    return texts.GetFormattedTranslation(
        "MergeItemBubble_UnlockFormat", TimeFormatHelper::FormatRemainingTime(end, *globalContext->serverTime, texts),
        PriceText::Icon(*globalContext, price), PriceText::Amount(*globalContext, price));
}

// ---- What the player does with it

void SelectedItemBar::ShowSelectedMergeItemInfo() {
    const MergeGridItemViewBase* view = mergeGrid->selectedMergeItem();
    if (view) MergeItemInfoPopup::Show(*globalContext, view->mergeItemTO()->groupIdAndLevel());
}

void SelectedItemBar::AddPendingSellForSelectedMergeItem() {
    if (!mergeGrid->AddPendingSellForSelectedMergeItem()) return;
    const Shared<CurrencyAmount> price = globalContext->playerCurrencyService->pendingCurrency();
    Show(globalContext->localisation->GetFormattedTranslation("MergeItemSellUndoMessage",
                                                              PriceText::Amount(*globalContext, *price),
                                                              PriceText::Icon(*globalContext, *price)),
         Buttons::Undo);
}
void SelectedItemBar::UndoSell() {
    Show({}, Buttons::None);
    mergeGrid->UndoPendingSell();
}

void SelectedItemBar::UnlockSelectedItem() {
    MergeGridItemViewBase* view = mergeGrid->selectedMergeItem();
    if (!view) return;
    const PayResult result = mergeGrid->TryRemoveCooldownOrBubble(*view);
    if (result == PayResult::NotEnoughCurrency) NoGemsPopup::Show(*globalContext);
}
