#include "game/board/MergePage.h"

#include "app/GameRpcService.h"
#include "app/LocalisationRepository.h"
#include "app/ServerTime.h"
#include "config/ScheduleHelper.h"
#include "engine/template/Templates.h"
#include "engine/ui/Button.h"
#include "game/board/BackpackDialogOpener.h"
#include "game/board/CrateHolderDisplay.h"
#include "game/board/MergeSuggestionAnimationController.h"
#include "game/board/OutOfEnergyGiftPopup.h"
#include "game/board/SelectedItemBar.h"
#include "game/board/view/MergeGrid.h"
#include "game/board/view/MergeGridCell.h"
#include "game/board/view/MergeGridItemViewBase.h"
#include "game/lands/BuildingActions.h"
#include "game/quests/QuestManager.h"
#include "model/PlayerCurrencyService.h"
#include "model/PlayerHelper.h"
#include "model/PlayerService.h"
#include "schema/board.h"
#include "schema/config.h"
#include "schema/currency_types.h"
#include "tutorial/TutorialProgress.h"
#include "tutorial/TutorialSteps.h"
#include "ui/MainDialog.h"
#include "ui/RootUI.h"
#include "ui/main/MenuEntry.h"
#include "ui/widgets/guides/CharacterMessageBubble.h"
#include "ui/widgets/guides/SolutionDirectionIndicator.h"
#include "ui/widgets/guides/TutorialPointer.h"

UI_TEMPLATE(MergePage, mergeGrid, questManager, selectedItemBar, crateHolderDisplay, backpack,
            suggestionAnimationController, sellItemPointer, swipeIndicator, normalBackgroundObj, backgroundParent)

void MergePage::InitPage() {
    MergeItemService& items = *globalContext->mergeItemService;
    BuildingActions::UpdatePlayerMergeItems(*globalContext);  // for stars that came before there was a board
    mergeGrid->Init(*globalContext);
    selectedItemBar->Init(*globalContext, *mergeGrid);
    crateHolderDisplay->Init(*globalContext, *mergeGrid);
    backpack->InitDependencies(*globalContext);
    suggestionAnimationController->Init(*mergeGrid);
    questManager->Init(*globalContext, *mergeGrid);
    questManager->Pointer().SetParent(*questManager->object->Parent());  // in front of the board
    questManager->onQuestCompleted.Add<&MergePage::OnQuestCompleted>(this);
    questManager->onNewQuestAdded.Add<&MergePage::RefreshSellPointer>(this);  // it may need the item that is to be sold

    for (auto* event : {&mergeGrid->onNewMergeItem, &mergeGrid->onItemDestroyed, &mergeGrid->onMergeItemMoved,
                        &mergeGrid->onItemMovedToInventory}) {
        event->Add<&MergePage::RefreshSellPointer>(this);
    }
    mergeGrid->onSelectedMergeItemChanged.Add<&MergePage::OnSelectedMergeItemChanged>(this);
    mergeGrid->onOutOfEnergy.Add({this, [this] { OutOfEnergyGiftPopup::ShowWhenDue(*globalContext); }});
    crateHolderDisplay->onLastCrateUsed.Add<&MergePage::RefreshCrateHolderVisibility>(this);
    items.onCratesChanged.Add<&MergePage::RefreshCrateHolderVisibility>(this);
    items.onBoardReplaced.Add<&MergePage::ReloadPage>(this);
    RefreshCrateHolderVisibility();
    StartLastingRoutine(WatchSeason());
}

std::string MergePage::SelectedItem() const {
    const MergeGridItemViewBase* selected = mergeGrid->selectedMergeItem();
    return selected ? selected->mergeItemTO()->groupIdAndLevel() : "";
}

void MergePage::PlayerCurrencyChanged(CurrencyType currencyType) {
    if (currencyType == CurrencyType::Stars) BuildingActions::UpdatePlayerMergeItems(*globalContext);
}

void MergePage::OnPageActive() {
    SetObjOverNavButtonVisibility(selectedItemBar->IsMergeItemInfoDisplayed());
    BuildingActions::UpdatePlayerMergeItems(*globalContext);  // cards and pets bring stars, too
    mergeGrid->OnMergePageActive();
    questManager->OnPageActive();
    backpack->Refresh();
    CheckSpecialBackgroundAvailable();  // a season may have begun, or the player has reached its land
    RefreshSellPointer();
    globalContext->mergeItemService->PackRewardedItemsToCrate();
}
void MergePage::OnPageInactive() {
    mergeGrid->OnMergePageInactive();
    RefreshSellPointer();
}
void MergePage::ReloadPage() {
    mergeGrid->ReloadBoardState();
    questManager->ReloadState();
    RefreshCrateHolderVisibility();
}

void MergePage::MakeRoomBesideQuests(float left, float right) {
    Placement placement = questManager->object->GetPlacement();
    placement.beyond.x = -left - right;
    placement.position.x = (left - right) / 2;
    questManager->object->SetPlacement(placement);
}
void MergePage::RefreshCrateHolderVisibility() {
    crateHolderDisplay->Refresh();
    crateHolderDisplay->object->SetActive(!globalContext->Player().gameData->crateHolder.empty());
}

// ---- The ground

void MergePage::CheckSpecialBackgroundAvailable() {
    std::string name;
    for (const MergeBoardBackgroundConfig& ground : globalContext->Config().mergeBoardBackgrounds) {
        if (!ScheduleHelper::IsInProgress(ground.schedule, globalContext->serverTime->NowMs()) ||
            !PlayerHelper::HasPlayerReachedLevel(*globalContext->player->coreInfo, ground.requiredLand)) {
            continue;
        }
        name = ground.prefabName.str();
        break;
    }
    if (std::exchange(shownGround, name) == name) return;
    backgroundParent->DestroyChildren();
    normalBackgroundObj->SetActive(!SetSpecialMergeGridSkin(name));
}
// One may begin or end while the player merges.
Routine MergePage::WatchSeason() {
    constexpr double kSeconds = 5;
    while (true) {
        CheckSpecialBackgroundAvailable();
        co_await Wait{kSeconds};
    }
}
bool MergePage::SetSpecialMergeGridSkin(const std::string& prefabName) {
    const Object* ground = Templates::Find("UI/MergeBoardBackgrounds/" + prefabName);
    if (ground) Instantiate(*ground, backgroundParent.get());
    return ground;
}

// ---- Help for a full board: something can be used, there is room in the backpack, or something can be sold

void MergePage::HideGuides() {
    guiding.Stop();
    sellItemPointer->HidePointer();
    swipeIndicator->Hide();
}

// Items that a quest asks for, that bring new ones or hold something are proposed only when there is nothing else.
static bool IsSpare(const MergeGrid& grid, const MergeItemTO& item) {
    return !item.IsGenerator() && !grid.IsWantedByQuest(item) && grid.Items().UseOf(item) == ItemUse::HoldsNothing;
}

// An item that can't grow any more: used, it makes room and pays. Whoever taps it reads how. Null: there is none.
static const MergeItemTO* ReadyForUse(const MergeGrid& grid) {
    const MergeItemService& items = grid.Items();
    for (const MergeItemTO& item : grid.Context().Player().gameData->mergeItems) {
        if (item.mergeItemStatus == MergeItemStatus::Open && item.bubbleStartTime == 0 && items.CanItemBeUsed(item) &&
            items.UseOf(item) == ItemUse::Possible && !grid.IsWantedByQuest(item) &&
            !grid.Context().Config().GetMergeItemLevel(item.groupId, item.level + 1)) {
            return &item;
        }
    }
    return nullptr;
}

// If the player selects another item than the proposed one, the help goes on with that, unless it is needed. Once
// nothing is selected any more, the hand comes back.
void MergePage::OnSelectedMergeItemChanged(const MergeGridItemViewBase* selected) {
    SetObjOverNavButtonVisibility(selectedItemBar->IsMergeItemInfoDisplayed());
    HideGuides();
    if (!IsPageActive() || !mergeGrid->noPossibleMoves()) return;
    if (!selected || IsSpare(*mergeGrid, *selected->mergeItemTO())) guiding = StartRoutine(GuideAfterAMoment());
}

void MergePage::RefreshSellPointer() {
    const MergeItemService& items = *globalContext->mergeItemService;
    const bool isStuck = IsPageActive() && mergeGrid->noPossibleMoves();
    const bool hasRoom = items.IsInventoryUnlocked() && !items.InventoryFull();
    backpack->GridFullIndicator(isStuck && hasRoom);
    if (!isStuck) return HideGuides();
    const bool mustGo = !ReadyForUse(*mergeGrid);
    if (mustGo && hasRoom) {
        SelectMergeItemForInventory();
    } else if (mustGo) {
        SelectSellableMergeItem();
    }
    HideGuides();
    if (mustGo && !hasRoom && ShowGridFullMessage()) return;
    guiding = StartRoutine(GuideAfterAMoment());
}

bool MergePage::ShowGridFullMessage() {
    constexpr const char* kFlag = "FilledMergeGrid";
    if (gridFullMessage) return true;
    if (!TutorialSteps::MayLessonBegin(*globalContext)) return false;  // another lesson is running
    if (PlayerService::HasCompletedTutorialFlag(*globalContext->player->gameData, kFlag)) return false;
    gridFullMessage = CharacterMessageBubble::Create(*globalContext, globalContext->rootUI->DialogLayer());
    const LocalisationRepository& texts = *globalContext->localisation;
    const auto goOn = [this] {
        gridFullMessage->object->Destroy();
        gridFullMessage = {};
        TutorialProgress::CompleteTutorialFlag(*globalContext->player->gameData, kFlag, *globalContext->gameRpcService);
        RefreshSellPointer();
    };
    gridFullMessage->ShowMessages(
        {texts.GetTranslation("MergeScreen_GridFull_1"), texts.GetTranslation("MergeScreen_GridFull_2")},
        "quest_builder", {.showBackground = true}, {this, goOn});
    return true;
}

bool MergePage::CanChangePage() const {
    return !gridFullMessage && !questManager->IsFightComing();
}
bool MergePage::IsWatched() const {
    return !CanChangePage() || (mergeGrid->IsSeen() && mergeGrid->IsAnyCellBeingUncovered());
}

// The one that has cost the least. Generators come last, and crates: nobody sees what they hold.
static void SelectWhatMayGo(MergeGrid& grid, const std::function<bool(const MergeItemTO&)>& mayGo) {
    const auto isSpare = [&](const MergeItemTO& item) { return mayGo(item) && IsSpare(grid, item); };
    const auto worth = [](const MergeItemTO& item) { return std::pair(item.IsGenerator(), int32_t{item.level}); };
    const MergeGridItemViewBase* selected = grid.selectedMergeItem();
    for (const auto& isMeant : {std::function(isSpare), mayGo}) {
        // A player who has filled the board out of a crate still has the crate selected.
        if (selected && !selected->mergeItemTO()->IsGenerator() && isMeant(*selected->mergeItemTO())) return;
        const MergeItemTO* least = nullptr;
        for (const MergeItemTO& item : grid.Context().Player().gameData->mergeItems) {
            if (isMeant(item) && (!least || worth(item) < worth(*least))) least = &item;
        }
        if (least) return grid.SelectMergeItem(grid.Items().GetMergeItem(*least->position));
    }
}
void MergePage::SelectSellableMergeItem() {
    const MergeItemService& items = *globalContext->mergeItemService;
    SelectWhatMayGo(*mergeGrid, [&items](const MergeItemTO& item) {  // a crate can't be sold while it waits
        return item.mergeItemStatus == MergeItemStatus::Open && items.IsMergeItemSellable(item) &&
               items.CanItemBeUsed(item);
    });
}
void MergePage::SelectMergeItemForInventory() {
    SelectWhatMayGo(*mergeGrid,
                    [this](const MergeItemTO& item) { return mergeGrid->Items().CanGoIntoInventory(item); });
}

Routine MergePage::GuideAfterAMoment() {
    co_await Wait{0.5};
    const MergeGridItemViewBase* selected = mergeGrid->selectedMergeItem();
    if (!selected && globalContext->rootUI->IsPlayerListening()) co_return;  // a lesson has a hand, too
    const bool isSpareSelected = selected && IsSpare(*mergeGrid, *selected->mergeItemTO());
    const MergeItemTO* usable = isSpareSelected ? nullptr : ReadyForUse(*mergeGrid);
    const MergeItemService& items = *globalContext->mergeItemService;
    if (usable) {
        sellItemPointer->ShowPointer(*mergeGrid->GetCell(*usable->position)->object);
    } else if (!selected) {
        co_return;
    } else if (items.InventoryFull() || !backpack->object->IsActive()) {
        Object& sellButton = selectedItemBar->SellButton();
        if (sellButton.IsActive()) sellItemPointer->ShowPointer(sellButton);
    } else if (items.CanGoIntoInventory(*selected->mergeItemTO())) {
        swipeIndicator->Animate(selected->object->WorldPosition(), backpack->object->WorldPosition());
    }
}

void MergePage::OnQuestCompleted() {
    advertAfterQuest.MayShow(*globalContext, globalContext->Config().root->chanceInterstitialAfterQuest,
                             "CompleteQuest");
}

MENU_ENTRY(mergePageButton, {.label = "MainMenu_Play", .open = [](GlobalContext& context) {
                                 context.rootUI->GetMainDialog()->SetPage(MainDialogPageType::Merge);
                             }})
