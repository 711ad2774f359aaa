// Cells that the player's stars have freed. Whoever is on the board sees them open at once; who comes back later sees a
// star fly to each.
#include "app/AudioService.h"
#include "app/GlobalContext.h"
#include "engine/ui/Widgets.h"
#include "game/board/view/MergeGrid.h"
#include "game/board/view/MergeGridCell.h"
#include "game/board/view/MergeGridItemViewBase.h"
#include "schema/config.h"
#include "schema/currency_types.h"
#include "ui/MainDialog.h"
#include "ui/RootUI.h"
#include "ui/UIService.h"
#include "ui/currency/CurrencyDisplay.h"
#include "ui/effects/UIPositionAnimator.h"
#include "ui/main/NavigationBar.h"

void MergeGrid::OnPlayerLandUpgraded(const MergeItemService::UncoveredItems& uncovered) {
    for (const MergeItemTO& item : uncovered.before) {
        MergeGridCell* cell = GetCell(*item.position);
        if (!cell) continue;
        if (!Items().GetMergeItem(*item.position) && cell->mergeItemView()) DestroyItem(*cell->mergeItemView());
        cell->RefreshMergeItem();
        if (cell->HaveQueuedAnimation()) cellsUncoveredWhileInactive.push_back(cell);
    }
    if (!uncovered.after.empty() && IsSeen()) AudioService::Instance().PlaySoundEffect(cellUncoveredAudio);
    SendStarsToUncoveredCells();
}

bool MergeGrid::IsAnyCellBeingUncovered() const {
    return std::ranges::any_of(cells, [](const Ref<MergeGridCell>& cell) { return cell->IsBeingUncovered(); });
}

bool MergeGrid::IsSeen() const {
    return isVisible && globalContext->rootUI->IsMainDialogTop();
}

void MergeGrid::SetCrateAnimationInProgress(bool inProgress) {
    crateAnimationInProgress = inProgress;
    if (!inProgress) SendStarsToUncoveredCells();
}
void MergeGrid::SendStarsToUncoveredCells() {
    if (!isVisible || crateAnimationInProgress || cellsUncoveredWhileInactive.empty() || starring.Running()) return;
    starring = StartLastingRoutine(PlayCellsUncoveredEffects());
}

// Where the player's stars are shown, or else the way to the land that has earned them.
Object* MergeGrid::SourceOfStars() const {
    const MainDialog* main = globalContext->rootUI->GetMainDialog();
    if (!main) return nullptr;
    const CurrencyDisplay* display = main->GetCurrencyDisplay(CurrencyType::Stars);
    if (display && display->object->IsActiveInTree()) return &display->Icon();
    const NavigationBarButton* button = main->navigationBar().GetButtonByType(MainDialogPageType::Land);
    return button ? button->object : nullptr;
}

Routine MergeGrid::PlayCellsUncoveredEffects() {
    co_await Wait{1};
    // A crate may be on its way there, or a popup lie above.
    co_await Until([this] { return !isVisible || (canvasGroup->IsInteractable() && IsSeen()); });
    if (!isVisible) co_return;  // the cells stay covered until the player is back
    const auto opened = std::exchange(cellsUncoveredWhileInactive, {});
    AudioService::Instance().PlaySoundEffectWithDelay(cellUncoveredAudio, cellUncoverCurrencyAnimationTime);
    const CurrencyTemplate* star = globalContext->Config().GetCurrencyById("Stars");
    for (const Ref<MergeGridCell>& cell : opened) {
        Object* source = SourceOfStars();
        if (!source || !star) {
            cell->UnlockIfRequired();
            continue;
        }
        const Ref<IconPositionAnimator> icon = stars.Get();
        globalContext->uiService->SetSpriteImage("CommonUI", star->iconName, *icon->image);
        icon->uiPositionAnimator->defaultMoveTime = cellUncoverCurrencyAnimationTime;
        const Action arrived(this, [icon, cell] {
            icon->object->SetActive(false);
            cell->UnlockIfRequired();
        });
        icon->uiPositionAnimator->AnimateBetweenTransforms(*source, *cell->object, arrived);
        co_await Wait{cellUncoverCurrencyAnimStaggering / static_cast<double>(opened.size())};
    }
}
