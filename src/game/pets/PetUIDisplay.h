// A pet on a screen: its name, level and experience, and the figure itself.
#pragma once

#include "app/GlobalContext.h"
#include "engine/core/Callback.h"
#include "engine/template/Fields.h"
#include "schema/forward/pets.h"
#include "ui/ContextUser.h"

class Character;
class GraphicChanger;
class SliderController;

class PetUIDisplay final : public Component, public ContextUser {
    UI_COMPONENT(PetUIDisplay, Component)
public:
    void ShowPlayerPet(Shared<PetTO> pet);
    void ShowPet(const std::string& petId);  // one that the player does not have yet
    void ShowEmpty();
    const std::string& PetId() const { return petId; }

    // Counts the experience up to what the pet has, level by level. Ignored while it still counts.
    void RefreshXP(Callback<int> onLevelChanged, float delaySeconds, Action onComplete);

private:
    const PetLevelMatrix* NextLevel() const;  // after the one that is shown; null: it is the highest
    void ShowLevel(int level);
    void ShowBar(int xp);
    Routine CountXP(Callback<int> onLevelChanged, float delaySeconds, Action onComplete);

    Optional<SliderController> petXPSlider;
    Optional<Text> petNameText, petLevelText, lockedText;
    Optional<GraphicChanger> lockedGraphicChanger, maxLevelGraphicChanger;

    Shared<PetTO> playerPet;
    std::string petId;
    int petLevelNumber = 0;  // the one that is shown
    RoutineHandle refreshXPRoutine;
};

// The figure of a pet, from the template "Pet3DRigs/" + its prefab.
class UIPetController final : public Component, public ContextUser {
    UI_COMPONENT(UIPetController, Component)
public:
    void InitDependencies(GlobalContext& context) override;
    void ShowPet(const std::string& petId);  // an unknown one changes nothing
    void HidePet();
    void AnimateIdle();
    void LevelUp();
    void Eat();
    void ShowTrick();  // what its kind is good at, once

private:
    void AnimateOnce(const std::string& movement);

    Ref<Object> pet3DParent;
    Optional<SimpleAnimation> figureMoves;  // clips Grow and Eat, of the whole figure

    Ref<Character> petRig3D;
    std::string trick;
};
