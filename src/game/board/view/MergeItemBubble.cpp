#include "game/board/view/MergeItemBubble.h"

#include "app/AudioService.h"
#include "engine/motion/SimpleAnimation.h"
#include "game/board/view/MergeGrid.h"

UI_TEMPLATE(MergeItemBubble, bubbleAnimation, bubblePopSound)

void MergeItemBubble::Init(MergeGrid& board, Item shown) {
    MergeGridItemViewBase::Init(board, std::move(shown));
    const MergeItemTO& item = *mergeItemTO();
    if (!board.Items().WhatBubbleLeaves(item)) return;
    ShowCooldown(item.bubbleStartTime, board.Items().GetBubbleEndTime(item),
                 Action::To<&MergeItemBubble::PlayPopAnimation>(this));
}

void MergeItemBubble::PlayPopAnimation() {
    if (!std::exchange(bubbleRemoved, true)) StartLastingRoutine(Pop());
}

Routine MergeItemBubble::Pop() {
    bubbleAnimation->Play("Pop");
    while (bubbleAnimation->IsPlaying()) co_await NextFrame{};
    AudioService::Instance().PlaySoundEffect(bubblePopSound);
    Board().OnBubblePopped(*this);
}
