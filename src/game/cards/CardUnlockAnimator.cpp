#include "game/cards/CardUnlockAnimator.h"

#include "app/GlobalContext.h"
#include "engine/ui/Animator.h"
#include "engine/ui/Widgets.h"
#include "ui/UIService.h"
#include "ui/effects/UIPositionAnimator.h"

UI_TEMPLATE(CardUnlockAnimator, animator, card, cardPositionAnimator, wildCardImage)
UI_CALLS(CardUnlockAnimator, StopUnlockAnimationIfUnlocked, MoveCardToTargetPosIfUnlocked)
UI_TRIGGERS(CardUnlockAnimator, animator, {"Start", {}}, {"Stop", {"MoveCardToTargetPosIfUnlocked"}}, {"Idle", {}})

void CardUnlockAnimator::Init(GlobalContext& context) {
    globalContext = &context;
    card->InitDependencies(context);
}

void CardUnlockAnimator::StartAnimation(const CurrencyTemplate& wildCard, const CurrencyTemplate& newCard) {
    cardCurrencyTemplate = &newCard;
    unlocked = false;
    card->SetUnknownCard(static_cast<int>(newCard.rarity));
    globalContext->uiService->SetSpriteImage("ChestsAndCardCommon", wildCard.iconName + "_lg", *wildCardImage);
    animator->SetTrigger("Start");
}

void CardUnlockAnimator::SetCardAndStopAnimation(Object& target, Action whenArrived) {
    targetCardSlot = &target;
    onAnimationCompleted = std::move(whenArrived);
    unlocked = true;
}
void CardUnlockAnimator::StopUnlockAnimationForFailure() {
    unlocked = false;
    animator->SetTrigger("Idle");
}

void CardUnlockAnimator::StopUnlockAnimationIfUnlocked() {
    if (!unlocked) return;
    card->SetCard(*cardCurrencyTemplate);
    animator->SetTrigger("Stop");
}

void CardUnlockAnimator::MoveCardToTargetPosIfUnlocked() {
    constexpr float kSeconds = 0.8f;
    if (!unlocked || !targetCardSlot) return OnArrived();
    cardPositionAnimator->AnimatePosition(targetCardSlot->WorldRect().Center(), kSeconds,
                                          Action::To<&CardUnlockAnimator::OnArrived>(this));
}
void CardUnlockAnimator::OnArrived() {
    unlocked = false;
    animator->SetTrigger("Idle");
    cardPositionAnimator->SetPositionLocal({0, 0});
    cardPositionAnimator->object->SetScale(1);
    std::exchange(onAnimationCompleted, {})();
}
