// A chest on the board. A double tap raises its lid, then the board opens it.
#pragma once

#include "engine/core/Callback.h"
#include "game/board/view/MergeGridItemViewBase.h"

class MergeChestItemView final : public MergeGridItemViewBase {
    UI_COMPONENT(MergeChestItemView, MergeGridItemViewBase)
public:
    void AnimateOpening(Action whenOpen);  // ignored while the lid is rising; RefreshView shuts it again

private:
    Routine Open(Action whenOpen);

    std::string openAnimName;  // of a clip among its movements, or none
    int numOpenSprites = 2;    // the item's picture with "_open0", "_open1" ...
    RoutineHandle opening;
};
