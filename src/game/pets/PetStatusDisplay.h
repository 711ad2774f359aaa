// The small picture of a pet that helps with something, and whether it has the mana for it.
#pragma once

#include "app/GlobalContext.h"
#include "engine/motion/SmoothedValues.h"
#include "engine/template/Fields.h"
#include "schema/forward/pets.h"

class ShineBackgroundAnimController;
class UIPositionAnimator;

// Warns when there is mana for one more use, and when there is for none.
class ManaStatusDisplay final : public Component {
    UI_COMPONENT(ManaStatusDisplay, Component)
public:
    void Init(GlobalContext& context, Shared<PetTemplate> pet);
    void Refresh();  // with the mana that the pet has regained

private:
    Ref<Particles> manaFX;
    Ref<Text> manaText;

    Ref<GlobalContext> globalContext;
    Shared<PetTemplate> petTemplate;
};

class PetStatusDisplay final : public Component {
    UI_COMPONENT(PetStatusDisplay, Component)
public:
    // Shows the first pet of that kind at work, or nothing if there is none.
    void ShowActive(GlobalContext& context, const protobuf::ClassInfo& kind);

private:
    Ref<ShineBackgroundAnimController> shineBackgroundAnimController;
    Ref<Image> petImage;
    Ref<ManaStatusDisplay> manaStatusDisplay;
    Color outOfManaColor;
};

// How much mana a pet has: a drop that grows with it, and a bottle that is poured into it.
//
//     manaAnimation->Init(pet.mana, maxMana);
//     manaAnimation->SetManaAmountWithManaBottle(pet.mana, *bottleButton->object);
class PetManaAmountAnimation final : public Component {
    UI_COMPONENT(PetManaAmountAnimation, Component)
public:
    void Init(int currentMana, int newMaxMana);  // at once
    void SetManaAmount(int newAmount);           // the drop grows
    void SetManaAmountWithManaBottle(int newAmount, Object& bottleStartMarker);

protected:
    void OnFrame(float seconds) override;

private:
    void ShowAmount();
    void ShowScale();
    void OnBottleArrived();

    Ref<Text> manaAmountText;
    Ref<Object> manaIndicator;
    float minManaIndicatorScale = 0.2f;  // without mana
    Ref<UIPositionAnimator> bottlePositionAnimation;
    Ref<Particles> manaFlow;

    SmoothedFloat indicatorScale{0.1f, 1};  // seconds
    int manaAmount = 0, maxMana = 1;
};
