#include "game/pets/PetStatusDisplay.h"

#include "app/LocalisationRepository.h"
#include "engine/motion/Particles.h"
#include "engine/motion/SimpleAnimation.h"
#include "engine/ui/Widgets.h"
#include "model/PetService.h"
#include "schema/progress.h"
#include "ui/UIService.h"
#include "ui/effects/Shines.h"

UI_TEMPLATE(ManaStatusDisplay, manaFX, manaText, manaTextAnimation)
UI_TEMPLATE(PetStatusDisplay, shineBackgroundAnimController, petImage, manaStatusDisplay, outOfManaColor)

void ManaStatusDisplay::Init(GlobalContext& context, Shared<PetTemplate> pet) {
    globalContext = &context;
    petTemplate = std::move(pet);
    Refresh();
}

void ManaStatusDisplay::Refresh() {
    PlayerTO& player = *globalContext->player;
    const bool canHelp = globalContext->petService->DoesPetHaveEnoughManaAfterRefresh(petTemplate->petId, player);
    canHelp ? manaFX->Stop() : manaFX->Play();
    const Shared<PetTO> pet = PetService::GetPlayerPet(petTemplate->petId, player);
    const bool isLow = pet && pet->mana < 2 * petTemplate->manaCostPerUsage;
    ShowWarning(canHelp ? isLow ? "Pet_LowMana" : nullptr : "Pet_NoMana");
}

void ManaStatusDisplay::ShowWarning(const char* textKey) {
    Text* text = manaText.get();
    SimpleAnimation* animation = manaTextAnimation.get();
    if (!text || !animation) return;
    text->SetEnabled(textKey != nullptr);
    if (!textKey) return animation->Stop();
    text->SetText(globalContext->localisation->GetTranslation(textKey));
    if (!animation->IsPlaying()) animation->Play();
}

void PetStatusDisplay::Init(GlobalContext& context, Shared<PetTemplate> pet) {
    globalContext = &context;
    petTemplate = std::move(pet);
    manaStatusDisplay->Init(context, petTemplate);
    context.uiService->SetSpriteImage("Pets", petTemplate->iconName.str(), *petImage);
    Refresh();
}

void PetStatusDisplay::Refresh() {
    if (!petTemplate) return;
    const bool canHelp =
        globalContext->petService->DoesPetHaveEnoughManaAfterRefresh(petTemplate->petId, *globalContext->player);
    canHelp ? shineBackgroundAnimController->ShowAnimation() : shineBackgroundAnimController->HideAnimation();
    petImage->SetColor(canHelp ? Color{} : outOfManaColor);
    manaStatusDisplay->Refresh();
}
