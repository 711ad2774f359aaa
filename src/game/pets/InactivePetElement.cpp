#include "game/pets/InactivePetElement.h"

#include "app/LocalPlayerDataStore.h"
#include "engine/ui/Button.h"
#include "game/pets/PetService.h"
#include "game/pets/PetUIDisplay.h"

UI_TEMPLATE(InactivePetElement, petDisplay, m_ProfileButton, petViewLoader, looks, objectsOffWhenNotSelectable,
            newBanner, notificationObj, activeMark, nonSelectableColor, lockedColor)

void InactivePetElement::Init(GlobalContext& context, const std::string& id, Callback<InactivePetElement&> onClick) {
    globalContext = &context;
    petId = id;
    whenClicked = std::move(onClick);
    petDisplay->InitDependencies(context);
    petViewLoader->InitDependencies(context);
    petViewLoader->ShowPet(petId);
    m_ProfileButton->SetAction<&InactivePetElement::OnClicked>(this);
    Refresh();
}

Shared<PetTO> InactivePetElement::PlayerPet() const {
    const PlayerTO& player = *globalContext->player;
    return globalContext->petService->IsPetUnlocked(petId, player) ? PetService::GetPlayerPet(petId, player) : nullptr;
}

void InactivePetElement::Refresh() {
    PlayerTO& player = *globalContext->player;
    const PetService& pets = *globalContext->petService;
    const Shared<PetTO> pet = PlayerPet();
    notificationObj->SetActive(pet && pets.IsFreeManaAvailable(player) &&
                               !pets.DoesPetHaveEnoughManaAfterRefresh(petId, player));
    activeMark->SetActive(PetService::IsPetActive(player, petId));
    newBanner->SetActive(pet && globalContext->localPlayerDataStore->HasPetData(petId));
    ShowLooks();
    if (pet) {
        petDisplay->ShowPlayerPet(pet);
    } else {
        petDisplay->ShowPet(petId);
    }
}

void InactivePetElement::SetReplacementMode(bool on) {
    replacementMode = on;
    ShowLooks();
}
void InactivePetElement::ShowLooks() {
    const bool isOwned = bool(PlayerPet());
    const bool stepsBack = replacementMode && (!isOwned || PetService::IsPetActive(*globalContext->player, petId));
    looks->tint = stepsBack ? nonSelectableColor : isOwned ? Color() : lockedColor;
    for (const auto& shown : objectsOffWhenNotSelectable) shown->SetActive(!stepsBack);
}
