// A card that is dealt face down, flies to its place and turns over.
//
//     auto* card = Instantiate<CardRevealAnimator>(*prefab, parent);   // "UI/Card/CardRevealAnimator"
//     card->InitDependencies(*globalContext);
//     card->SetCard(*template);
//     card->MoveToTarget(*slot, Action::To<&ChestDialog::OnCardArrived>(this));
//     card->Reveal({}, Action::To<&ChestDialog::OnRevealed>(this));
#pragma once

#include "engine/sound/Sounds.h"
#include "game/cards/CardElement.h"

class UIPositionAnimator;

class CardRevealAnimator final : public Component {
    UI_COMPONENT(CardRevealAnimator, Component)
public:
    void InitDependencies(GlobalContext& context);
    void SetCard(const CurrencyTemplate& cardTemplate) { card->SetCard(cardTemplate); }
    void SetReward(const CurrencyTemplate& reward, int64_t amount) { card->SetReward(reward, amount); }
    void MoveToTarget(Object& target, Action whenArrived);
    void Reveal(Action whenHalfRevealed, Action whenFullyRevealed, bool withSound = true);
    void ShowNewCardCollectAnimation() { card->ShowNewCardCollectAnimation(); }
    int Stars() const { return card->Stars(); }

    // Called by the animation clip
    void OnHalfRevealed();
    void OnFullRevealed();

protected:
    void OnCreated() override;

private:
    Ref<CardElement> card;
    Ref<Animator> animator;
    Ref<Particles> dustFX;
    Ref<Object> splendour;    // behind epic and legendary ones
    SoundList revealedAudio;  // by rarity

    Ref<UIPositionAnimator> positionAnimator;  // on the same object
    Action onHalfRevealed, onFullRevealed;
    bool isHeard = true;  // when it turns over
};
