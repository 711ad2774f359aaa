#include "game/pets/PetStatusDisplay.h"

#include "app/LocalisationRepository.h"
#include "config/GameConfig.h"
#include "engine/motion/Particles.h"
#include "engine/ui/Widgets.h"
#include "game/pets/PetService.h"
#include "schema/progress.h"
#include "ui/UIService.h"
#include "ui/effects/Shines.h"
#include "ui/effects/UIPositionAnimator.h"

UI_TEMPLATE(ManaStatusDisplay, manaFX, manaText)
UI_TEMPLATE(PetStatusDisplay, shineBackgroundAnimController, petImage, manaStatusDisplay, outOfManaColor)
UI_TEMPLATE(PetManaAmountAnimation, manaAmountText, manaIndicator, minManaIndicatorScale, bottlePositionAnimation,
            manaFlow)

void ManaStatusDisplay::Init(GlobalContext& context, Shared<PetTemplate> pet) {
    globalContext = &context;
    petTemplate = std::move(pet);
    Refresh();
}

void ManaStatusDisplay::Refresh() {
    PlayerTO& player = *globalContext->player;
    const bool canHelp = globalContext->petService->DoesPetHaveEnoughManaAfterRefresh(petTemplate->petId, player);
    const bool isLow =
        !canHelp || PetService::GetPlayerPet(petTemplate->petId, player)->mana < 2 * petTemplate->manaCostPerUsage;
    if (canHelp) {
        manaFX->Stop();
    } else {
        manaFX->Play();
    }
    manaText->object->SetActive(isLow);
    manaText->SetText(globalContext->localisation->GetTranslation(canHelp ? "Pet_LowMana" : "Pet_NoMana"));
}

void PetStatusDisplay::ShowActive(GlobalContext& context, const protobuf::ClassInfo& kind) {
    const auto& pets = context.Config().pets;
    const auto found = std::find_if(pets.begin(), pets.end(), [&](const PetTemplate& pet) {
        return &pet.GetClass() == &kind && PetService::IsPetActive(*context.player, pet.petId);
    });
    object->SetActive(found != pets.end());
    if (found == pets.end()) return;
    const Shared<PetTemplate> pet = pets.Get((*found).petId);
    const bool canHelp = context.petService->DoesPetHaveEnoughManaAfterRefresh(pet->petId, *context.player);
    context.uiService->SetSpriteImage("Pets", pet->iconName, *petImage);
    petImage->SetColor(canHelp ? Color{} : outOfManaColor);
    if (canHelp) {
        shineBackgroundAnimController->ShowAnimation();
    } else {
        shineBackgroundAnimController->HideAnimation();
    }
    manaStatusDisplay->Init(context, pet);
}

// ---- A bottle

void PetManaAmountAnimation::Init(int currentMana, int newMaxMana) {
    manaAmount = currentMana;
    maxMana = std::max(newMaxMana, 1);
    indicatorScale.UpdateWithoutSmoothing(static_cast<float>(manaAmount) / static_cast<float>(maxMana));
    ShowAmount();
    ShowScale();
}

void PetManaAmountAnimation::SetManaAmountWithManaBottle(int newAmount, Object& bottleStartMarker) {
    manaAmount = newAmount;
    bottlePositionAnimation->Stop(false);
    bottlePositionAnimation->object->SetActive(true);
    bottlePositionAnimation->SetPosition(bottleStartMarker.WorldRect().Center());
    bottlePositionAnimation->AnimatePosition(manaIndicator->WorldRect().Center(),
                                             Action::To<&PetManaAmountAnimation::OnBottleArrived>(this));
}

void PetManaAmountAnimation::OnBottleArrived() {
    bottlePositionAnimation->object->SetActive(false);
    manaFlow->Restart();
    SetManaAmount(manaAmount);
}

void PetManaAmountAnimation::SetManaAmount(int newAmount) {
    manaAmount = newAmount;
    indicatorScale.UpdateValue(static_cast<float>(manaAmount) / static_cast<float>(maxMana));
    ShowAmount();
}

void PetManaAmountAnimation::OnFrame(float) {
    if (!indicatorScale.SmoothingInProgress()) return;
    indicatorScale.UpdateSmoothing();
    ShowScale();
}

void PetManaAmountAnimation::ShowAmount() {
    manaAmountText->SetText(std::to_string(manaAmount) + "/" + std::to_string(maxMana));
}
void PetManaAmountAnimation::ShowScale() {
    manaIndicator->SetScale(std::lerp(minManaIndicatorScale, 1.f, indicatorScale.smoothedValue));
}
