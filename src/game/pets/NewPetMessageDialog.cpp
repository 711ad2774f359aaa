#include "game/pets/NewPetMessageDialog.h"

#include "app/AudioService.h"
#include "app/GlobalContext.h"
#include "app/LocalisationRepository.h"
#include "game/pets/PetUIDisplay.h"

UI_TEMPLATE(NewPetMessageDialog, petViewLoader, newPetUnlockedAudio)

void NewPetMessageDialog::Init(const std::string& petId, Action onClosed) {
    const LocalisationRepository& texts = *globalContext->localisation;
    whenClosed = std::move(onClosed);
    SimpleDialog::Init(texts.GetTranslation("Pet_NewPet"),
                       texts.GetFormattedTranslation("Pet_NewPetMessage", texts.GetPetName(petId), "\n",
                                                     texts.GetPetDescription(petId)));
    AudioService::Instance().PlaySoundEffect(newPetUnlockedAudio);
    petViewLoader->InitDependencies(*globalContext);
    petViewLoader->ShowPet(petId);
}
