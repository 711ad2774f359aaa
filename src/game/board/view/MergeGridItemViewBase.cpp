#include "game/board/view/MergeGridItemViewBase.h"

#include "app/GlobalContext.h"
#include "config/GameConfigConstants.h"
#include "engine/device/Time.h"
#include "engine/motion/SimpleAnimation.h"
#include "engine/ui/Widgets.h"
#include "game/board/view/AnimatedMergeIcon.h"
#include "game/board/view/MergeGrid.h"
#include "game/board/view/MergeGridCell.h"
#include "game/board/view/MergeItemCooldownDisplay.h"
#include "game/board/view/MergeSuggestionAnimator.h"
#include "tutorial/TutorialUIDialog.h"
#include "ui/RootUI.h"
#include "ui/UIService.h"
#include "ui/effects/UIPositionAnimator.h"
#include "ui/widgets/layout/DraggableUIElement.h"

UI_TEMPLATE(MergeGridItemViewBase, mergeItemImage, moves, pulse, mergeSuggestionAnimator, cooldownDisplay,
            outlineMaterial)
UI_TEMPLATE(MergeItemView)

void MergeGridItemViewBase::OnCreated() {
    dragComponent = object->Get<DraggableUIElement>();
    positionAnimator = object->Get<UIPositionAnimator>();
    canvasGroup = object->Get<Group>();
    dragComponent->onDraggingPreBegin.Add<&MergeGridItemViewBase::CatchOnItsWay>(this);
    dragComponent->onDraggingBegan.Add<&MergeGridItemViewBase::OnLifted>(this);
    dragComponent->onDrag.Add<&MergeGridItemViewBase::OnDragged>(this);
    dragComponent->onDraggingEnded.Add<&MergeGridItemViewBase::OnReleased>(this);
}

void MergeGridItemViewBase::Init(MergeGrid& owner, Item shown) {
    board = &owner;
    item = std::move(shown);
    oldStatus = item->mergeItemStatus;
    dragComponent->draggingParent = &owner.DraggedItemParent();
    RefreshView();
}

const Object& MergeGridItemViewBase::Icon() const {
    return *mergeItemImage->object;
}

void MergeGridItemViewBase::RefreshView() {
    board->Context().uiService->SetMergeItemSprite(board->Items().LevelOf(*item), *mergeItemImage);
    dragComponent->draggingEnabled = item->mergeItemStatus == MergeItemStatus::Open;
    ShowLook();
    Pulse();
    object->name = item->groupIdAndLevel();
    if (std::exchange(oldStatus, item->mergeItemStatus) != item->mergeItemStatus) board->onItemStatusChanged(*this);
}
void MergeGridItemViewBase::ShowLook() {
    mergeItemImage->effect = isHeld ? outlineMaterial.effect.value_or(Effect{}) : Effect{};
}
void MergeGridItemViewBase::SetSpriteImage(const std::string& spriteName) {
    board->Context().uiService->SetMergeItemSprite(spriteName, *mergeItemImage);
}
void MergeGridItemViewBase::SetSelected(bool selected) {
    constexpr float kSelectedScale = 1.2f;
    moves->object->SetScale(selected ? kSelectedScale : 1);
    Pulse();
}

void MergeGridItemViewBase::ShowCooldown(int64_t startTimeMs, int64_t endTimeMs, Action onEnd) {
    cooldownDisplay->Init(board->Context(), startTimeMs, endTimeMs, std::move(onEnd));
}
void MergeGridItemViewBase::HideCooldown() {
    cooldownDisplay->Finish();
}

// ---- Taps

void MergeGridItemViewBase::OnPointerDown(PointerEvent&) {
    constexpr float kGivesWay = 0.92f;
    object->pressScale = kGivesWay;
}
void MergeGridItemViewBase::OnPointerUp(PointerEvent&) {
    object->pressScale = 1;
}
void MergeGridItemViewBase::OnPointerClick(PointerEvent& event) {
    if (event.dragging) return;
    const double now = Time::Seconds();
    // A lesson that asks for two taps waits for slow hands, but not so long that a tap from before it counts.
    const auto* lesson = board->Context().rootUI->GetDialog<TutorialUIDialog>();
    const bool isTaught = lesson && !lesson->IsHidden() && lesson->ShownGuide().gesture == Guide::DoubleTap;
    const double patienceSeconds = isTaught ? 2 : GameConfigConstants::DoubleClickMaxTime;
    const bool isSecond = lastClickTime >= 0 && now - lastClickTime <= patienceSeconds;
    lastClickTime = isSecond ? -1 : now;
    board->OnItemClicked(*this);
    if (isSecond && !IsDestroyed()) DoubleClick();
}
void MergeGridItemViewBase::DoubleClick() {
    board->OnItemDoubleClicked(*this);
}

// ---- Drags

// A finger may catch the item on its way to a cell: the drag starts where the item is seen.
void MergeGridItemViewBase::CatchOnItsWay() {
    if (!destination) return;
    const Vec2 seenAt = object->WorldPosition();
    Arrive();
    object->SetWorldPosition(seenAt);
}
void MergeGridItemViewBase::OnLifted() {
    isHeld = true;
    StopSuggestedMoveAnimation();
    PlayMove("Lift");
    Pulse();
    ShowLook();
    board->OnItemLifted(*this);
}
void MergeGridItemViewBase::OnDragged() {
    board->OnItemDragged(*this);
}
void MergeGridItemViewBase::OnReleased() {
    if (isHeld) board->OnItemReleased(*this);
}
void MergeGridItemViewBase::OnApplicationFocus(bool) {
    if (!isHeld) return;
    dragComponent->CancelDragging(true, false);
    OnReleased();  // over its own cell, where nothing happens to it
}
void MergeGridItemViewBase::LetGo() {
    dragComponent->CancelDragging_NoRestoreTransform();
    if (!std::exchange(isHeld, false)) return;
    PlayMove("Land");
    Pulse();
    ShowLook();
}

// ---- Ways

void MergeGridItemViewBase::StartWayTo(MergeGridCell& cell) {
    positionAnimator->Stop(false);
    if (object->Parent() != &board->DraggedItemParent()) {
        object->SetParent(board->DraggedItemParent(), KeepPlace::World);
    }
    destination = &cell;
    positionAnimator->AnimatePosition(cell.object->WorldRect().Center(), MoveTime,
                                      Action::To<&MergeGridItemViewBase::Arrive>(this));
}
void MergeGridItemViewBase::Arrive() {
    if (destination) PutIntoCell(*destination);
}
void MergeGridItemViewBase::PutIntoCell(MergeGridCell& cell) {
    positionAnimator->Stop(false);
    destination = {};
    LetGo();
    object->SetParent(cell.ItemViewParent());
    object->SetScale(1);
    object->FillParent();
    dragComponent->SaveOriginalTransform();
    canvasGroup->catchesTouches = true;
    cell.RefreshQuestIndicator();
}
void MergeGridItemViewBase::MoveToCell(MergeGridCell& cell) {
    LetGo();
    StartWayTo(cell);
}
// A second tap on a generator must not hit the item that has just come out of it.
void MergeGridItemViewBase::Spawn(Vec2 startWorldPosition, MergeGridCell& cell) {
    StartWayTo(cell);
    positionAnimator->Stop(false);
    canvasGroup->catchesTouches = false;
    object->SetWorldPosition(startWorldPosition);
    StartWayTo(cell);
    PlayMove("Appear");
}

// ---- Movements

void MergeGridItemViewBase::PlayMove(std::string_view clip) {
    moves->Play(clip);
}
void MergeGridItemViewBase::PlayScaleUpDownAnim() {
    isWanted = true;
    Pulse();
}
void MergeGridItemViewBase::StopScaleUpDownAnim() {
    isWanted = false;
    Pulse();
}
void MergeGridItemViewBase::Pulse() {
    const bool isAlone = item && !isHeld && board->selectedMergeItem() != this;
    const std::string_view clip = isWanted && !isHeld ? "Wanted" : isAlone ? IdleClip() : "";
    if (clip == pulse->CurrentClipName()) return;
    if (clip.empty()) {
        pulse->Stop();
    } else {
        pulse->Play(clip);
    }
}

bool MergeGridItemViewBase::CanSuggestMove() const {
    return !isHeld && !destination && !isWanted && item->bubbleStartTime == 0 && !dragComponent->isRestoringTransform();
}
void MergeGridItemViewBase::PlaySuggestedMoveAnimation(const MergeGridCell& target, Action onComplete) {
    const bool leans = item->mergeItemStatus == MergeItemStatus::Open;
    const Vec2 way = target.object->WorldRect().Center() - object->WorldPosition();
    mergeSuggestionAnimator->Play(leans ? way : Vec2{}, std::move(onComplete));
}
void MergeGridItemViewBase::StopSuggestedMoveAnimation() {
    mergeSuggestionAnimator->Stop();
}

void MergeGridItemViewBase::CreateAndFadeIcon() const {
    AnimatedMergeIcon::CopyOf(*this, board->DraggedItemParent()).PlayFadeOutAnimation();
}
void MergeGridItemViewBase::CreateAndAnimateIconToUIPosition(Vec2 worldTarget, Object& parent, Action onArrived) const {
    constexpr float kSeconds = 0.6f;
    AnimatedMergeIcon::CopyOf(*this, parent).Play(worldTarget, kSeconds, std::move(onArrived));
}
