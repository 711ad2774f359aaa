// An item in a bubble. It pops when its time is over, or when the player has bought it free; what is there then is up
// to MergeItemService.
#pragma once

#include "engine/sound/Sounds.h"
#include "game/board/view/MergeGridItemViewBase.h"

class MergeItemBubble final : public MergeGridItemViewBase {
    UI_COMPONENT(MergeItemBubble, MergeGridItemViewBase)
public:
    void Init(MergeGrid& board, Item shown) override;
    void PlayPopAnimation();  // the board then has another view in its place

protected:
    const char* IdleClip() const override { return "Wobble"; }

private:
    Routine Pop();

    Ref<SimpleAnimation> bubbleAnimation;
    Sound bubblePopSound;

    bool bubbleRemoved = false;
};
