// What is done with single items: using them, waiting for them, and more outputs for generators.
#include "app/GameReloader.h"
#include "app/GlobalContext.h"
#include "engine/core/Contains.h"
#include "game/board/mysterybox/MysteryBoxDialog.h"
#include "game/board/view/MergeChestItemView.h"
#include "game/board/view/MergeGrid.h"
#include "game/board/view/MergeGridItemViewBase.h"
#include "game/board/view/MergeItemBubble.h"
#include "game/board/view/MergeItemGenerator.h"
#include "game/cards/ChestDialog.h"
#include "game/slot/Wheel.h"
#include "model/PlayerCurrencyService.h"
#include "schema/board.h"
#include "schema/config.h"
#include "schema/config_types.h"
#include "ui/MainDialog.h"
#include "ui/RootUI.h"

// ---- Uses

void MergeGrid::UseItem(View& view) {
    const MergeItemTO& item = *view.mergeItemTO();
    if (item.mergeItemStatus != MergeItemStatus::Open) return;  // OnItemClicked has told why
    const ItemLevelTemplate* level = Items().LevelOf(item);
    if (!level) return;  // a newer configuration has taken it out
    const bool isTicketOrChest = level->itemType == ItemType::GainTicket || level->itemType == ItemType::GainChest;
    if (level->itemType != ItemType::GainCurrency && !(isTicketOrChest && level->usable)) return;
    CheckToSetUpCooldown(view);
    if (!Items().CanItemBeUsed(item)) return ShowMessage(AnimatedTextType::CooldownActive, *view.object);
    if (level->itemType == ItemType::GainCurrency) return UseCurrencyItem(view);
    if (auto* chest = dynamic_cast<MergeChestItemView*>(&view)) {
        return chest->AnimateOpening({this, [this, item = view.mergeItemTO()] { OpenChest(item); }});
    }
    TellServer();  // it must know where the ticket is
    MysteryBoxDialog::Redeem(*globalContext, *std::as_const(*view.mergeItemTO()).position,
                             {this, [this, item = view.mergeItemTO()] {
                                  Items().RemoveMergeItem(item);
                                  if (View* shown = GetView(item)) DestroyItem(*shown);
                              }});
}

// The chest leaves the board once the server has opened it; when it stays shut, it stays.
void MergeGrid::OpenChest(const Item& item) {
    View* view = GetView(item);
    if (!view) return;
    TellServer();  // it must know where the chest stands
    const Action opened(this, [this, item] {
        Items().RemoveMergeItem(item);
        if (View* shown = GetView(item)) DestroyItem(*shown);
    });
    const Action finished(this, [this, item] {
        if (View* shown = GetView(item)) shown->RefreshView();
    });
    globalContext->rootUI->Open<ChestDialog>(*std::as_const(*item).position, view->object->WorldRect().Center(),
                                             ChestCallbacks{.onChestProcessFinished = finished, .onOpenChest = opened});
}

void MergeGrid::UseCurrencyItem(View& view) {
    const Item item = view.mergeItemTO();
    const CurrencyList rewards = Items().GetMergeItemCurrencyRewards(*item);
    if (Items().UseCurrencyItem(item)) {
        for (const CurrencyAmount& reward : rewards) {
            globalContext->rootUI->GetMainDialog()->AddCurrencyShowParticles(reward, view.object);
        }
        view.CreateAndFadeIcon();
        const CurrencyTemplate* gained = globalContext->Config().GetCurrencyById(rewards[0].currencyTemplateId);
        // Before the view goes: tokens fly from its place.
        if (gained) onItemGainedCurrency(view, gained->currencyType);
        DestroyItem(view);
        const std::string dialog = Items().LevelOf(*item)->dialogToOpen.str();
        if (!dialog.empty() && !globalContext->rootUI->OpenFrom<Wheel>(dialog)) {  // the only dialog that items open
            globalContext->LogOnLoggly(
                "onItemDoubleClickedCurrency",
                "Error trying to open Dialog from double tapping item " + item->ToString() + ": no wheel in " + dialog);
        }
        return;
    }
    switch (Items().UseOf(*item)) {
        case ItemUse::Possible:
        case ItemUse::HoldsNothing:
            return ShowMessage(AnimatedTextType::NotMaxLevel, *view.object);
        case ItemUse::CannotCarryMore:
            return ShowMessage(AnimatedTextType::CurrencyMax, *view.object);
        case ItemUse::EventOver:
            return ShowMessage(AnimatedTextType::EventOver, *view.object);
        case ItemUse::AllIsWon:
            return ShowMessage(AnimatedTextType::EventComplete, *view.object);
    }
}

// ---- Waiting times: one runs, the others take their turns, unless the configuration lets them all run at once.

bool MergeGrid::IsAnyCooldownRunning() const {
    const auto isWaiting = [this](const Ref<View>& view) { return Items().IsItemCooldownActive(*view->mergeItemTO()); };
    return std::any_of(views.begin(), views.end(), isWaiting);
}

void MergeGrid::CheckToSetUpCooldown(View& view) {
    const Item item = view.mergeItemTO();
    if (!item->useNeedCooldown) return;
    if (item->useCooldownStartTime == 0) {
        const bool takesTurns = !globalContext->Config().root->disableCrateCooldownQueue;
        if (takesTurns && (isLoading || IsAnyCooldownRunning())) {
            auto& waiting = itemsWaitingToStartCooldown;
            if (!Contains(waiting, item)) waiting.push_back(item);
            return;
        }
        Items().StartItemCooldown(item);
    }
    if (Items().IsItemCooldownActive(*item)) {
        view.ShowCooldown(item->useCooldownStartTime, Items().GetItemCooldownEndTime(*item),
                          {this, [this, item] { OnCooldownEnded(item, Items().GetItemCooldownEndTime(*item)); }});
    }
    if (selectedMergeItem() == &view) onSelectedMergeItemChanged(&view);
    view.RefreshView();
}

void MergeGrid::OnCooldownEnded(const Item& item, int64_t freeSinceMs) {
    if (View* view = GetView(item)) {
        view->PlayMove("Unlock");
        view->RefreshView();
        if (auto* generator = dynamic_cast<MergeItemGenerator*>(view)) generator->PlayCrateUnlockSound();
        if (selectedMergeItem() == view) onSelectedMergeItemChanged(view);
    }
    StartNewItemCooldownFromQueue(freeSinceMs);
}
int64_t MergeGrid::EndOfLastCooldown() const {
    int64_t end = 0;
    for (const auto& view : views) {
        const Item item = view->mergeItemTO();
        if (Items().HasItemCooldownEnded(*item)) end = std::max(end, Items().GetItemCooldownEndTime(*item));
    }
    return end;
}
// Each begins when the one before it has ended, also when the player is away or the phone is locked then. Once the game
// asks for a new login, that one sees to it: another device may have the board by now.
void MergeGrid::StartNewItemCooldownFromQueue(int64_t freeSinceMs) {
    if (isLoading || globalContext->gameReloader->IsAsking()) return;
    const bool takesTurns = !globalContext->Config().root->disableCrateCooldownQueue;
    while (!itemsWaitingToStartCooldown.empty() && !(takesTurns && IsAnyCooldownRunning())) {
        const Item next = itemsWaitingToStartCooldown.front();
        itemsWaitingToStartCooldown.pop_front();
        View* view = GetView(next);
        if (!view) continue;
        if (takesTurns && Items().StartItemCooldown(next, freeSinceMs)) {
            freeSinceMs = Items().GetItemCooldownEndTime(*next);
        }
        CheckToSetUpCooldown(*view);
    }
}

PayResult MergeGrid::TryRemoveCooldownOrBubble(View& view) {
    const Item item = view.mergeItemTO();
    const bool isBubble = item->bubbleStartTime != 0;
    const PayResult result = isBubble ? Items().TryRemoveBubble(item) : Items().TryRemoveMergeItemCooldown(item);
    if (result != PayResult::Done) return result;
    DeselectSelectedItem();
    view.HideCooldown();
    if (auto* bubble = dynamic_cast<MergeItemBubble*>(&view)) {
        bubble->PlayPopAnimation();
    } else {
        OnCooldownEnded(item);
    }
    return result;
}

// ---- Bubbles

void MergeGrid::OnBubblePopped(View& bubble) {
    if (globalContext->gameReloader->IsAsking()) return;  // the new login sees to it, as to crates
    Item item = bubble.mergeItemTO();
    if (item->bubbleStartTime != 0) {  // nobody has paid for it
        if (const Item small = Items().TransformBubble(item)) item = small;
    }
    View* view = ReplaceView(bubble, item);
    if (!view) return;
    view->PlayMove("Appear");
}

// ---- Outputs of generators, which the server draws ahead

bool MergeGrid::IsAwaitingOutputs(const Item& generator) const {
    const auto& awaiting = generatorsAwaitingOutputs;
    return Contains(awaiting, generator);
}

void MergeGrid::RequestGeneratorCache(MergeItemGenerator& generator) {
    const Item item = generator.mergeItemTO();
    if (IsAwaitingOutputs(item)) return;
    generatorsAwaitingOutputs.push_back(item);
    generatorsToAskFor.push_back(item);
    if (generatorsToAskFor.size() == 1) StartLastingRoutine(AskForOutputs());
}

// One request for all generators that run low in the same frame: on a slow line each takes seconds, and a spin waits
// behind it.
Routine MergeGrid::AskForOutputs() {
    co_await NextFrame{};
    TellServer();
    const std::vector<Item> asked = std::exchange(generatorsToAskFor, {});
    if (asked.empty()) co_return;  // the board was reloaded
    const auto over = [grid = Ref(this), asked] {
        for (const Item& item : asked) {
            if (!grid) return;
            std::erase(grid->generatorsAwaitingOutputs, item);
            if (auto* view = dynamic_cast<MergeItemGenerator*>(grid->GetView(item)))
                view->NotifyGeneratorCacheRequestComplete();
        }
    };
    Items().AskForOutputs(asked, {this, over});
}
