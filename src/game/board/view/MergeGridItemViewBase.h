// An item on the merge board: a picture that the player taps, drags and drops on others. It shows itself and moves;
// what a touch means is up to its board, which asks MergeItemService. Wherever it is on its way to, its home is the
// cell that its item names.
#pragma once

#include "engine/core/Callback.h"
#include "engine/template/Fields.h"
#include "engine/ui/Pointer.h"
#include "schema/forward/items.h"
#include "schema/model_types.h"
#include "ui/widgets/looks/MaterialRef.h"

class DraggableUIElement;
class MergeGrid;
class MergeGridCell;
class MergeItemCooldownDisplay;
class MergeSuggestionAnimator;
class UIPositionAnimator;

class MergeGridItemViewBase : public Component, public PointerHandler {
    UI_COMPONENT(MergeGridItemViewBase, Component)
public:
    using Item = Shared<MergeItemTO>;

    virtual void Init(MergeGrid& board, Item shown);
    const Item& mergeItemTO() const { return item; }
    MergeGrid& Board() const { return *board; }
    const Object& Icon() const;

    virtual void RefreshView();
    void SetSelected(bool selected);
    void ShowCooldown(int64_t startTimeMs, int64_t endTimeMs, Action onEnd);
    void HideCooldown();

    // ---- Ways to a cell. Each ends a drag and any other way.
    void PutIntoCell(MergeGridCell& cell);  // at once
    void MoveToCell(MergeGridCell& cell);
    void Spawn(Vec2 startWorldPosition, MergeGridCell& cell);  // out of a generator, a merge or a bubble
    bool IsMoving() const { return bool(destination); }
    bool IsBeingDragged() const { return isHeld; }

    // ---- Movements
    void PlayMove(std::string_view clip);  // "LevelUp", "Refuse" ...
    void PlayScaleUpDownAnim();            // a quest can have the item; goes on until it is stopped
    void StopScaleUpDownAnim();
    void PlaySuggestedMoveAnimation(const MergeGridCell& target, Action onComplete);
    void StopSuggestedMoveAnimation();
    bool CanSuggestMove() const;

    // ---- Copies of its picture, for when it is gone itself
    void CreateAndFadeIcon() const;
    void CreateAndAnimateIconToUIPosition(Vec2 worldTarget, Object& parent, Action onArrived) const;

    void OnPointerDown(PointerEvent& event) override;
    void OnPointerUp(PointerEvent& event) override;
    void OnPointerClick(PointerEvent& event) override;
    virtual void DoubleClick();

    static constexpr float MoveTime = 0.22f;  // seconds

protected:
    void OnCreated() override;
    void OnEnabled() override { Pulse(); }
    void OnApplicationFocus(bool focused) override;
    virtual void OnLifted();
    virtual const char* IdleClip() const { return ""; }  // how it moves while nobody holds or has selected it
    void SetSpriteImage(const std::string& spriteName);  // until the next refresh

private:
    Ref<Image> mergeItemImage;
    Ref<SimpleAnimation> moves, pulse;
    Ref<MergeSuggestionAnimator> mergeSuggestionAnimator;
    Ref<MergeItemCooldownDisplay> cooldownDisplay;
    MaterialRef outlineMaterial;  // while it is dragged

    void CatchOnItsWay();
    void OnDragged();
    void OnReleased();
    void LetGo();
    void StartWayTo(MergeGridCell& cell);
    void Arrive();
    void ShowLook();
    void Pulse();

    Ref<MergeGrid> board;
    Item item;
    MergeItemStatus oldStatus = {};
    Ref<DraggableUIElement> dragComponent;
    Ref<UIPositionAnimator> positionAnimator;
    Ref<Group> canvasGroup;
    Ref<MergeGridCell> destination;  // while it moves
    double lastClickTime = -1;
    bool isHeld = false, isWanted = false;
};

class MergeItemView final : public MergeGridItemViewBase {  // all that only merges, or is used by a double tap
    UI_COMPONENT(MergeItemView, MergeGridItemViewBase)
};
