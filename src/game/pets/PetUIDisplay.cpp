#include "game/pets/PetUIDisplay.h"

#include "app/LocalisationRepository.h"
#include "app/Pools.h"
#include "engine/motion/Character.h"
#include "engine/motion/SimpleAnimation.h"
#include "engine/ui/Widgets.h"
#include "game/pets/PetStats.h"
#include "schema/config.h"
#include "schema/pets.h"
#include "schema/progress.h"
#include "ui/widgets/displays/SliderController.h"
#include "ui/widgets/looks/GraphicChanger.h"

UI_TEMPLATE(PetUIDisplay, petXPSlider, petNameText, petLevelText, lockedText, lockedGraphicChanger,
            maxLevelGraphicChanger)
UI_TEMPLATE(UIPetController, pet3DParent, figureMoves)

static void SetText(const Optional<Text>& text, const std::string& shown) {
    if (text) text.get()->SetText(shown);
}

void PetUIDisplay::ShowPlayerPet(Shared<PetTO> pet) {
    playerPet = std::move(pet);
    petId = playerPet->petId;
    SetText(petNameText, globalContext->localisation->GetPetName(petId));
    SetText(lockedText, "");
    if (lockedGraphicChanger) lockedGraphicChanger.get()->SetActive(false);
    ShowLevel(playerPet->level);
    ShowBar(playerPet->xp);
}

void PetUIDisplay::ShowPet(const std::string& id) {
    playerPet = {};
    petId = id;
    const PetTemplate* pet = globalContext->Config().GetPetById(petId);
    SetText(petNameText, globalContext->localisation->GetPetName(petId));
    SetText(petLevelText, "");
    SetText(lockedText, Translate("PetSelectionDialog_UnlockFormat", pet ? pet->landNumberUnlock : 0));
    if (lockedGraphicChanger) lockedGraphicChanger.get()->SetActive(true);
    if (maxLevelGraphicChanger) maxLevelGraphicChanger.get()->SetActive(false);
}
void PetUIDisplay::ShowEmpty() {
    playerPet = {};
    petId.clear();
}

const PetLevelMatrix* PetUIDisplay::NextLevel() const {
    return globalContext->Config().petLevelMatrix.Find(petId + "-" + std::to_string(petLevelNumber + 1));
}
void PetUIDisplay::ShowLevel(int level) {
    petLevelNumber = level;
    SetText(petLevelText, std::to_string(level));
    if (maxLevelGraphicChanger) maxLevelGraphicChanger.get()->SetActive(!NextLevel());
}
void PetUIDisplay::ShowBar(int xp) {
    SliderController* bar = petXPSlider.get();
    if (!bar) return;
    const PetLevelMatrix* next = NextLevel();
    bar->DisplayTextWhenFull(next ? "" : Translate("Standard_Completed"));
    if (next) {
        bar->Init(xp, next->requiredXp);
    } else {
        bar->InitFull();
    }
}

void PetUIDisplay::RefreshXP(Callback<int> onLevelChanged, float delaySeconds, Action onComplete) {
    if (refreshXPRoutine.Running() || !playerPet) return;
    refreshXPRoutine = StartRoutine(CountXP(std::move(onLevelChanged), delaySeconds, std::move(onComplete)));
}

Routine PetUIDisplay::CountXP(Callback<int> onLevelChanged, float delaySeconds, Action onComplete) {
    SliderController* bar = petXPSlider.get();
    const auto stands = [bar] { return !bar || !bar->AnimationInProgress(); };
    while (petLevelNumber < playerPet->level) {
        if (bar) bar->Set(bar->MaxValue(), {.animationDelayTime = delaySeconds});
        co_await Until(std::ref(stands), 0.2);
        ShowLevel(petLevelNumber + 1);
        onLevelChanged(petLevelNumber);
        ShowBar(0);
    }
    if (bar && NextLevel()) bar->Set(playerPet->xp, {.animationDelayTime = delaySeconds});
    co_await Until(std::ref(stands), 0.2);
    onComplete();
}

// ---- The figure

void UIPetController::InitDependencies(GlobalContext& context) {
    globalContext = &context;
    HidePet();
}

void UIPetController::HidePet() {
    pet3DParent->SetActive(false);
}

void UIPetController::ShowPet(const std::string& petId) {
    const PetTemplate* pet = globalContext->Config().GetPetById(petId);
    if (!pet) return;
    pet3DParent->SetActive(true);
    if (const Object* prefab = globalContext->prefabPool->LoadPrefab("Pet3DRigs/" + pet->prefab)) {
        pet3DParent->DestroyChildren();
        petRig3D = Instantiate<Character>(*prefab, pet3DParent.get());
    }
    const std::vector<std::string> movements = GetPetMovements(*pet);
    trick = movements.empty() ? "Wave" : movements.back();
}

void UIPetController::AnimateIdle() {
    if (petRig3D) petRig3D->SetAnimation("Idle", true);
}
void UIPetController::LevelUp() {
    if (SimpleAnimation* moves = figureMoves.get()) moves->Play("Grow");
    AnimateOnce("Happy");
}
void UIPetController::Eat() {
    if (SimpleAnimation* moves = figureMoves.get()) moves->Play("Eat");
}
void UIPetController::ShowTrick() {
    AnimateOnce(trick);
}
void UIPetController::AnimateOnce(const std::string& movement) {
    if (!petRig3D) return;
    petRig3D->SetAnimation(movement, false);
    petRig3D->AddAnimation("Idle", true);
}
