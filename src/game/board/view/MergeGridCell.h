// A cell of the merge board: what covers it, and the item that lies in it. It shows what MergeItemService has there.
#pragma once

#include "engine/template/Fields.h"
#include "schema/items.h"

class MergeGrid;
class MergeGridItemViewBase;

class MergeGridCell final : public Component {
    UI_COMPONENT(MergeGridCell, Component)
public:
    void Init(MergeGrid& board, int column, int row);

    Position position() const { return Position(x, y); }
    Object& ItemViewParent() const { return *itemViewParent; }
    CustomButton& GetCellButton() const { return *cellButton; }

    MergeGridItemViewBase* mergeItemView() const { return view ? view.get() : nullptr; }
    void SetItem(MergeGridItemViewBase* newView) { view = newView; }  // null: the cell is empty

    // Shows what MergeItemService has here. A cover that is gone lifts once the board is seen, or vanishes at once
    // without animations.
    void RefreshMergeItem(bool skipAnimations = false);
    void UnlockIfRequired();
    bool HaveQueuedAnimation() const { return waitsToUncover; }
    bool IsBeingUncovered() const { return waitsToUncover || animationInProgress; }  // then it takes no items
    void RevealAnimationComplete();

    void RefreshQuestIndicator();
    void SetQuestIndicatorVisibility(bool visible);
    void SetMergePartnerVisibility(bool visible);  // what is in the player's hand can be merged here

private:
    enum class Cover { None, Sand, Level };
    static Cover CoverOf(const MergeItemTO* item);
    void ShowCover(Cover cover);
    void OnCoverClicked();

    Ref<Object> itemViewParent, coveredBySandObject, stuckInDirtObject, questItemIndicator, mergePartnerIndicator;
    Ref<CustomButton> cellButton;  // the block on a cell that stars free
    Ref<Text> requiredLevelText;
    Ref<Image> lockedByLevelBlockImage, sandImage;
    Ref<Animator> animator;

    Ref<MergeGrid> board;
    int x = 0, y = 0;
    Ref<MergeGridItemViewBase> view;
    Cover shownCover = Cover::None;
    bool waitsToUncover = false, animationInProgress = false;
};
