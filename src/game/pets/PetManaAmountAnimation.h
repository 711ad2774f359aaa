// How much mana a pet has: a drop that grows with it, and a bottle that is poured into it.
//
//     manaAnimation->Init(pet.mana, maxMana);
//     manaAnimation->SetManaAmountWithManaBottle(pet.mana, *bottleButton->object);
#pragma once

#include "engine/motion/SmoothedValues.h"
#include "engine/template/Fields.h"

class UIPositionAnimator;

class PetManaAmountAnimation final : public Component {
    UI_COMPONENT(PetManaAmountAnimation, Component)
public:
    void Init(int currentMana, int newMaxMana);  // at once
    void SetManaAmount(int newAmount);           // the drop grows, and the number counts
    void SetManaAmountWithManaBottle(int newAmount, Object& bottleStartMarker);

protected:
    void OnFrame(float seconds) override;

private:
    void Show();
    void OnBottleArrived();

    Ref<Text> manaAmountText;
    Ref<Object> manaIndicator;
    Ref<UIPositionAnimator> bottlePositionAnimation;
    Ref<Particles> manaFlow;
    float minManaIndicatorScale = 0.2f;
    float smoothingTime = 0.1f;  // seconds

    SmoothedFloat indicatorScale{0.1f, 1};
    int manaAmount = 0, maxMana = 1;
};
