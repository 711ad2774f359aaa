// Tokens of an event that come out of an item on the merge board: as many as the item is worth, and they look like it.
#pragma once

#include "events/base/TokenDispenser.h"

class MergeGridItemViewBase;

class MergeItemCurrencyTokenDispenser final : public TokenDispenser {
    UI_COMPONENT(MergeItemCurrencyTokenDispenser, TokenDispenser)
public:
    using TokenDispenser::PlayDispenseAnimation;
    void PlayDispenseAnimation(Vec2 startWorldPosition, Action onEachAnimationCompleted, Action onCompletedAnimation,
                               const std::vector<Ref<MergeGridItemViewBase>>& sources);

protected:
    void SetUpTokenIcon(IconPositionAnimator& token) const override;

private:
    Sprite itemSprite;
};
