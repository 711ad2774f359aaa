// The wild card that turns into the card wanted, over a page of the album: it spins until the server has answered, then
// the new card shows its face and flies into its place.
#pragma once

#include "game/cards/CardElement.h"

class UIPositionAnimator;

class CardUnlockAnimator final : public Component {
    UI_COMPONENT(CardUnlockAnimator, Component)
public:
    void Init(GlobalContext& context);
    void StartAnimation(const CurrencyTemplate& wildCard, const CurrencyTemplate& newCard);
    void SetCardAndStopAnimation(Object& target, Action onArrived);
    void StopUnlockAnimationForFailure();

    // Called by the animation clips
    void StopUnlockAnimationIfUnlocked();  // at the end of each turn
    void MoveCardToTargetPosIfUnlocked();

private:
    void OnArrived();

    Ref<Animator> animator;
    Ref<CardElement> card;
    Ref<UIPositionAnimator> cardPositionAnimator;
    Ref<Image> wildCardImage;

    Ref<GlobalContext> globalContext;
    Ref<Object> targetCardSlot;
    const CurrencyTemplate* cardCurrencyTemplate = nullptr;
    Action onAnimationCompleted;
    bool unlocked = false;
};
