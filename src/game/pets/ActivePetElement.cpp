#include "game/pets/ActivePetElement.h"

#include "config/GameConfig.h"
#include "engine/motion/SimpleAnimation.h"
#include "engine/ui/Animator.h"
#include "engine/ui/Button.h"
#include "game/pets/PetProfilePopup.h"
#include "game/pets/PetService.h"
#include "game/pets/PetStatusDisplay.h"
#include "schema/pets.h"
#include "schema/progress.h"
#include "ui/UIService.h"
#include "ui/widgets/looks/GraphicChanger.h"

UI_TEMPLATE(ActivePetElement, petProfileIcon, animator, m_profileButton, m_AddPetButton, m_ReplacePetButton,
            petActiveGraphicChanger, manaStatusDisplay, simpleAnimation, notificationObj)
UI_TRIGGERS(ActivePetElement, animator, {"PetSelected", {}}, {"Replacing", {}}, {"!Replacing", {}})

void ActivePetElement::InitEmpty(Action onAddPetClicked) {
    petId.clear();
    onAddPet = std::move(onAddPetClicked);
    m_AddPetButton->SetAction(onAddPet);
    m_ReplacePetButton->SetAction(onAddPet);
    petActiveGraphicChanger->SetActive(false);
    RefreshNotification();
}

void ActivePetElement::Init(const PetTO& pet, Action onAddPetClicked, Action whenModified) {
    onAddPet = std::move(onAddPetClicked);
    onPetModified = std::move(whenModified);
    m_profileButton->SetAction<&ActivePetElement::OnProfileClicked>(this);
    m_AddPetButton->SetAction(onAddPet);
    m_ReplacePetButton->SetAction<&ActivePetElement::OnReplaceClicked>(this);
    petId = pet.petId;
    petActiveGraphicChanger->SetActive(true);
    if (const Shared<PetTemplate> known = globalContext->Config().pets.Get(pet.petId)) {
        manaStatusDisplay->Init(*globalContext, known);
        if (!known->spritesheet.empty() && !known->iconName.empty()) {
            globalContext->uiService->SetSpriteImage(known->spritesheet, known->iconName, *petProfileIcon);
        }
    }
    RefreshNotification();
}

void ActivePetElement::OnProfileClicked() {
    if (replacementMode) {
        onAddPet();
    } else {
        ShowPetProfile();
    }
}
void ActivePetElement::OnReplaceClicked() {
    onAddPet();
    RefreshPetManaStatus();
}

void ActivePetElement::ShowPetProfile() {
    const Action refresh(this, [this] {
        onPetModified();
        RefreshPetManaStatus();
    });
    PetProfilePopup* profile = PetProfilePopup::Show(*globalContext, petId, refresh, {});
    if (profile) profile->AddCloseAction(refresh);
}

void ActivePetElement::Welcome() {
    animator->SetTrigger("PetSelected");
}
void ActivePetElement::SetSelected(bool on) {
    animator->SetBool("Replacing", on);
}
void ActivePetElement::SetReplacementMode(bool on) {
    replacementMode = on;
    if (on) {
        SetSelected(false);
        simpleAnimation->Play();
    } else if (simpleAnimation->IsPlaying()) {
        simpleAnimation->Stop();
    }
    SetReplaceButtonActive(!on);
}
void ActivePetElement::SetReplaceButtonActive(bool on) {
    m_ReplacePetButton->object->SetActive(on && !petId.empty());
}

void ActivePetElement::RefreshNotification() {
    notificationObj->SetActive(petId.empty() &&
                               globalContext->petService->AvailableActivePetSlots(*globalContext->player->coreInfo));
}
void ActivePetElement::RefreshPetManaStatus() {
    if (!petId.empty()) manaStatusDisplay->Refresh();
}
