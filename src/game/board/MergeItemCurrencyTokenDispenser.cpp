#include "game/board/MergeItemCurrencyTokenDispenser.h"

#include "app/GlobalContext.h"
#include "engine/ui/Widgets.h"
#include "game/board/view/MergeGridItemViewBase.h"
#include "model/board/MergeItemService.h"
#include "ui/effects/UIPositionAnimator.h"

UI_TEMPLATE(MergeItemCurrencyTokenDispenser)

void MergeItemCurrencyTokenDispenser::PlayDispenseAnimation(Vec2 startWorldPosition, Action onEachAnimationCompleted,
                                                            Action onCompletedAnimation,
                                                            const std::vector<Ref<MergeGridItemViewBase>>& sources) {
    const MergeGridItemViewBase* source = sources.empty() ? nullptr : sources[0].get();
    const CurrencyAmount* worth =
        source ? globalContext->mergeItemService->GetRewardCurrencyAmount(*source->mergeItemTO()) : nullptr;
    if (source) itemSprite = source->Icon().Get<Image>()->GetSprite();
    PlayDispenseAnimation(startWorldPosition, worth ? worth->amount : 0, std::move(onEachAnimationCompleted),
                          std::move(onCompletedAnimation));
}
void MergeItemCurrencyTokenDispenser::SetUpTokenIcon(IconPositionAnimator& token) const {
    token.image->SetSprite(itemSprite);
}
