#include "game/combat/AttackRaidCrateTransition.h"

#include "config/GameConfig.h"
#include "engine/core/Assured.h"
#include "engine/motion/SimpleAnimation.h"
#include "engine/ui/Widgets.h"
#include "game/board/CrateHolderDisplay.h"
#include "game/board/MergePage.h"
#include "game/board/view/MergeGrid.h"
#include "game/board/view/MergeGridCell.h"
#include "game/board/view/MergeGridItemViewBase.h"
#include "schema/board.h"
#include "ui/MainDialog.h"
#include "ui/RootUI.h"
#include "ui/ScreenTransitionDialog.h"
#include "ui/UIService.h"
#include "ui/effects/UIPositionAnimator.h"

UI_TEMPLATE(AttackRaidCrateTransition, screenTransitionEvents, crateUIAnimator, crateSquashSimpleAnim, crateImage)

void AttackRaidCrateTransition::Init(Action midTransitionAction, const protobuf::MessageList<MergeItemTO>& rewardCrates,
                                     Action endTransitionAction) {
    whenCovered = Assured(std::move(midTransitionAction));
    whenOver = Assured(std::move(endTransitionAction));
    const MainDialog* main = globalContext->rootUI->GetMainDialog();
    mergePage = main ? main->GetPage<MergePage>() : nullptr;
    if (mergePage && !rewardCrates.empty()) crate = rewardCrates[0].Clone();
    screenTransitionEvents->onTransitionPassingMidPoint.Add<&AttackRaidCrateTransition::OnMidTransition>(this);
    screenTransitionEvents->onTransitionCompleted.Add<&AttackRaidCrateTransition::OnTransitionAnimFinished>(this);
    object->MoveToFront();
}

void AttackRaidCrateTransition::OnMidTransition() {
    whenCovered();
    if (mergePage && !mergePage->IsPageActive()) crate = {};  // the page could not be changed: the crate waits there
    if (crate) StartLastingRoutine(BringCrate());
}
void AttackRaidCrateTransition::OnTransitionAnimFinished() {
    uncovered = true;
    if (!crate) End();
}
void AttackRaidCrateTransition::End() {
    whenOver();
    CloseImmediate();
}

Object* AttackRaidCrateTransition::PictureOnBoard() const {
    const Shared<Position>& place = std::as_const(*crate).position;
    const bool isOnBoard = place && place->x >= 0 && place->y >= 0;
    const MergeGridCell* cell = isOnBoard ? mergePage->GetMergeGrid().GetCell(*place) : nullptr;
    MergeGridItemViewBase* view = cell ? cell->mergeItemView() : nullptr;
    return view ? view->object : nullptr;
}

Routine AttackRaidCrateTransition::BringCrate() {
    constexpr double kToBeSeen = 0.5;  // seconds
    const ItemLevelTemplate* level = globalContext->Config().GetMergeItemLevel(crate->groupId, crate->level);
    globalContext->uiService->SetMergeItemSprite(level, *crateImage);
    crateUIAnimator->object->SetActive(true);
    mergePage->GetMergeGrid().SetInteractable(false);
    mergePage->RefreshCrateHolderVisibility();
    hiddenPicture = PictureOnBoard();
    if (hiddenPicture) {
        hiddenPicture->SetActive(false);
    } else {
        mergePage->GetCrateHolderDisplay().SetCrateImageVisibility(false);
    }
    while (!uncovered) co_await NextFrame{};
    co_await Wait{kToBeSeen};
    if (mergePage) {
        const Object& goal = hiddenPicture ? *hiddenPicture->Parent() : *mergePage->GetCrateHolderDisplay().object;
        crateUIAnimator->AnimateSizeAndPosition(goal, crateUIAnimator->defaultMoveTime);
    }
    co_await Wait{crateUIAnimator->defaultMoveTime};
    crateSquashSimpleAnim->Play(0);
    co_await Wait{crateSquashSimpleAnim->GetClip(0)->SpeedAdjustedLength()};
    LetGoOfBoard();
    End();
}

void AttackRaidCrateTransition::LetGoOfBoard() {
    if (!crate || !mergePage) return;
    if (hiddenPicture) hiddenPicture->SetActive(true);
    mergePage->GetMergeGrid().SetInteractable(true);
    mergePage->GetCrateHolderDisplay().SetCrateImageVisibility(true);
    mergePage->RefreshCrateHolderVisibility();
    mergePage = nullptr;
}
