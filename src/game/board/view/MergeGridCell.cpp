#include "game/board/view/MergeGridCell.h"

#include "app/GlobalContext.h"
#include "engine/device/Random.h"
#include "engine/ui/Animator.h"
#include "engine/ui/Button.h"
#include "game/board/view/MergeGrid.h"
#include "game/board/view/MergeGridItemViewBase.h"
#include "schema/model_types.h"
#include "ui/UIService.h"

UI_TEMPLATE(MergeGridCell, itemViewParent, coveredBySandObject, stuckInDirtObject, questItemIndicator,
            mergePartnerIndicator, cellButton, requiredLevelText, lockedByLevelBlockImage, sandImage, animator)
UI_CALLS(MergeGridCell, RevealAnimationComplete)
UI_TRIGGERS(MergeGridCell, animator, {"UncoverLevel", {"RevealAnimationComplete"}},
            {"UncoverSand", {"RevealAnimationComplete"}})

void MergeGridCell::Init(MergeGrid& owner, int column, int row) {
    constexpr const char* kBlocks[] = {"BlockA", "BlockB", "BlockC", "BlockD"};
    constexpr const char* kSands[] = {"sand_1", "sand_2", "sand_3"};
    board = &owner;
    x = column, y = row;
    object->name = "Cell " + std::to_string(x) + ", " + std::to_string(y);
    const UIService& ui = *owner.Context().uiService;
    ui.SetMergeItemSprite(kBlocks[Random::Below(std::size(kBlocks), Random::Look)], *lockedByLevelBlockImage);
    ui.SetSpriteImage("MergeBoard", kSands[Random::Below(std::size(kSands), Random::Look)], *sandImage);
    cellButton->SetAction<&MergeGridCell::OnCoverClicked>(this);
    animator->SetEnabled(false);
}

MergeGridCell::Cover MergeGridCell::CoverOf(const MergeItemTO* item) {
    if (!item) return Cover::None;
    switch (item->mergeItemStatus) {
        case MergeItemStatus::Open:
        case MergeItemStatus::Locked:
            return Cover::None;
        case MergeItemStatus::CoveredBySand:
        case MergeItemStatus::CoveredBlankBySand:
        case MergeItemStatus::CoveredOpenBySand:
            return Cover::Sand;
        default:
            return Cover::Level;
    }
}

void MergeGridCell::RefreshMergeItem(bool skipAnimations) {
    const Shared<MergeItemTO> item = board->Items().GetMergeItem(position());
    const Cover cover = CoverOf(item.get());
    if (cover == Cover::Level) requiredLevelText->SetText(std::to_string(item->requiredLandLevel));
    stuckInDirtObject->SetActive(item && item->mergeItemStatus == MergeItemStatus::Locked);
    if (view) view->RefreshView();
    RefreshQuestIndicator();

    if (animationInProgress) return;  // its end shows the cell anew
    if (cover == Cover::None && shownCover != Cover::None && !skipAnimations) {
        waitsToUncover = true;
        if (board->IsSeen()) UnlockIfRequired();
        return;
    }
    waitsToUncover = false;
    ShowCover(cover);
}

void MergeGridCell::ShowCover(Cover cover) {
    shownCover = cover;
    coveredBySandObject->SetActive(cover == Cover::Sand);
    lockedByLevelBlockImage->object->SetActive(cover == Cover::Level);
    itemViewParent->SetActive(cover == Cover::None);
}

void MergeGridCell::UnlockIfRequired() {
    if (!std::exchange(waitsToUncover, false)) return;
    animationInProgress = true;
    itemViewParent->SetActive(true);
    animator->SetEnabled(true);
    animator->SetTrigger(shownCover == Cover::Sand ? "UncoverSand" : "UncoverLevel");
}
void MergeGridCell::RevealAnimationComplete() {
    animationInProgress = false;
    animator->Stop();
    animator->SetEnabled(false);
    ShowCover(CoverOf(board->Items().GetMergeItem(position()).get()));
    RefreshQuestIndicator();
}

void MergeGridCell::OnCoverClicked() {
    board->ShowMessage(AnimatedTextType::LockedTile, *object);
}

// ---- Marks

void MergeGridCell::RefreshQuestIndicator() {
    SetQuestIndicatorVisibility(view && !view->IsMoving() && !view->IsBeingDragged() &&
                                board->IsWantedByQuest(*view->mergeItemTO()));
}
void MergeGridCell::SetQuestIndicatorVisibility(bool visible) {
    questItemIndicator->SetActive(visible);
}
void MergeGridCell::SetMergePartnerVisibility(bool visible) {
    mergePartnerIndicator->SetActive(visible);
}
