// The small picture of a pet that helps with something, and whether it has the mana for it.
#pragma once

#include "app/GlobalContext.h"
#include "engine/template/Fields.h"

class ShineBackgroundAnimController;

// Warns when there is mana for one more use, and when there is for none.
class ManaStatusDisplay final : public Component {
    UI_COMPONENT(ManaStatusDisplay, Component)
public:
    void Init(GlobalContext& context, Shared<PetTemplate> pet);
    void Refresh();  // with the mana that the pet has regained

private:
    void ShowWarning(const char* textKey);  // null: none

    Ref<Particles> manaFX;
    Optional<Text> manaText;
    Optional<SimpleAnimation> manaTextAnimation;

    Ref<GlobalContext> globalContext;
    Shared<PetTemplate> petTemplate;
};

class PetStatusDisplay final : public Component {
    UI_COMPONENT(PetStatusDisplay, Component)
public:
    void Init(GlobalContext& context, Shared<PetTemplate> pet);
    void Refresh();  // nothing before there is a pet

private:
    Ref<ShineBackgroundAnimController> shineBackgroundAnimController;
    Ref<Image> petImage;
    Ref<ManaStatusDisplay> manaStatusDisplay;
    Color outOfManaColor;

    Ref<GlobalContext> globalContext;
    Shared<PetTemplate> petTemplate;
};
