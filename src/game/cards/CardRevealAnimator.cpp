#include "game/cards/CardRevealAnimator.h"

#include "app/GlobalContext.h"
#include "engine/motion/Particles.h"
#include "engine/ui/Animator.h"
#include "ui/effects/UIPositionAnimator.h"

UI_TEMPLATE(CardRevealAnimator, card, animator, dustFX, splendour, revealedAudio)
UI_CALLS(CardRevealAnimator, OnHalfRevealed, OnFullRevealed)
UI_TRIGGERS(CardRevealAnimator, animator, {"Reveal", {"OnHalfRevealed", "OnFullRevealed"}})

void CardRevealAnimator::OnCreated() {
    positionAnimator = object->Get<UIPositionAnimator>();
}
void CardRevealAnimator::InitDependencies(GlobalContext& context) {
    card->InitDependencies(context);
    card->EnableInteractable(1, {});
}

void CardRevealAnimator::MoveToTarget(Object& target, Action whenArrived) {
    constexpr float kSeconds = 0.5f;
    const Action arrived(this, [this, place = Ref<Object>(&target), whenArrived] {
        if (place) {
            object->SetParent(*place, KeepPlace::World);
            object->SetWorldPosition(place->WorldRect().Center());  // the screen may have turned meanwhile
        }
        whenArrived();
    });
    positionAnimator->AnimatePosition(target.WorldRect().Center(), kSeconds, arrived);
}

void CardRevealAnimator::Reveal(Action whenHalfRevealed, Action whenFullyRevealed, bool withSound) {
    isHeard = withSound;
    onHalfRevealed = std::move(whenHalfRevealed);
    onFullRevealed = std::move(whenFullyRevealed);
    animator->SetTrigger("Reveal");
}

void CardRevealAnimator::OnHalfRevealed() {
    constexpr int kEpic = 4;  // stars
    const size_t rarity = static_cast<size_t>(std::max(Stars(), 1) - 1);
    if (isHeard && rarity < revealedAudio.all.size()) Sounds::Play(revealedAudio.all[rarity]);
    splendour->SetActive(Stars() >= kEpic);
    std::exchange(onHalfRevealed, {})();
}

void CardRevealAnimator::OnFullRevealed() {
    dustFX->Play();
    std::exchange(onFullRevealed, {})();
}
