// A pet on a screen: its name, level and experience, and the figure itself.
#pragma once

#include "app/GlobalContext.h"
#include "engine/core/Callback.h"
#include "engine/template/Fields.h"

class Character;
class GraphicChanger;
class SliderController;

class PetUIDisplay final : public Component {
    UI_COMPONENT(PetUIDisplay, Component)
public:
    void InitDependencies(GlobalContext& context) { globalContext = &context; }
    void ShowPlayerPet(Shared<PetTO> pet);
    void ShowPet(const std::string& petId);  // one that the player does not have yet
    void ShowEmpty();
    const std::string& PetId() const { return petId; }

    // Counts the experience up to what the pet has by now, level by level. Not while it still counts.
    void RefreshXP(Callback<int> onLevelChanged, float delaySeconds, Action onComplete);

private:
    const PetLevelMatrix* NextLevel() const;  // after the one that is shown; null: it is the highest
    void ShowLevel(int level);
    void ShowBar(int xp);
    Routine CountXP(Callback<int> onLevelChanged, float delaySeconds, Action onComplete);

    Optional<SliderController> petXPSlider;
    Optional<Text> petNameText, petLevelText, lockedText;
    Optional<GraphicChanger> lockedGraphicChanger, maxLevelGraphicChanger;

    Ref<GlobalContext> globalContext;
    Shared<PetTO> playerPet;
    std::string petId;
    int petLevelNumber = 0;  // the one that is shown
    RoutineHandle refreshXPRoutine;
};

// The figure of a pet, from the template "Pet3DRigs/" + its prefab.
class UIPetController final : public Component {
    UI_COMPONENT(UIPetController, Component)
public:
    void InitDependencies(GlobalContext& context);
    void ShowPet(const std::string& petId);  // one that nobody knows changes nothing
    void HidePet();
    void AnimateIdle();
    void LevelUp();
    void Eat();
    void ShowTrick();  // what its kind is good at, once

private:
    void AnimateOnce(const std::string& movement);

    Ref<Object> pet3DParent;
    std::vector<Optional<Object>> hideWhenEmpty;
    Optional<SimpleAnimation> figureMoves;  // clips Grow and Eat, of the whole figure

    Ref<GlobalContext> globalContext;
    Ref<Character> petRig3D;
    std::string trick;
};
