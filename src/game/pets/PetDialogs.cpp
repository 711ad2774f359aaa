#include "game/pets/PetDialogs.h"

#include "app/LocalisationRepository.h"
#include "engine/ui/Button.h"
#include "game/pets/PetSelectionDialogOpener.h"
#include "game/pets/PetUIDisplay.h"
#include "schema/config.h"
#include "schema/pets.h"
#include "ui/MainDialog.h"
#include "ui/RootUI.h"

UI_TEMPLATE(PetFeatureLockedDialog, petControllers)
UI_TEMPLATE(PetsUnlockedDialog)
UI_TEMPLATE(LockedPetProfilePopup, lockedText, unlockLevelText, petBioText, closeButton, petViewLoader)

// ---- They are still to come

void PetFeatureLockedDialog::Init() {
    const LocalisationRepository& texts = *globalContext->localisation;
    const int land = globalContext->Config().root->newPlayerConfig->levelThatPetsUnlocks;
    SimpleDialog::Init(texts.GetTranslation("Pet_Feature"), texts.GetFormattedTranslation("Pet_UnlockFormat", land));
}

void PetFeatureLockedDialog::OnInit() {
    const auto& pets = globalContext->Config().GetSortedPets();
    for (size_t i = 0; i < petControllers.size(); ++i) {
        petControllers[i]->InitDependencies(*globalContext);
        if (i < pets.size()) petControllers[i]->ShowPet(pets[i]->petId.str());
    }
}

// ---- They are here

void PetsUnlockedDialog::Init() {
    const LocalisationRepository& texts = *globalContext->localisation;
    SimpleDialog::Init(texts.GetTranslation("Standard_NewFeatureUnlocked"), texts.GetTranslation("Pet_PetsUnlocked"));
}

PetSelectionDialogOpener* PetsUnlockedDialog::Opener() const {
    const MainDialog* main = globalContext->rootUI->GetMainDialog();
    auto* opener = main ? main->GetDialogOpenerByType<PetSelectionDialogOpener>() : nullptr;
    const auto* page = opener ? opener->object->GetInParents<MainDialogPage>() : nullptr;
    return page && page == main->GetCurrentPage() ? opener : nullptr;
}
void PetsUnlockedDialog::Close() {
    if (PetSelectionDialogOpener* opener = Opener()) opener->Hide();
    FeatureUnlockedDialog::Close();
}
Object* PetsUnlockedDialog::FeatureButton() const {
    const PetSelectionDialogOpener* opener = Opener();
    return opener ? opener->object : FeatureUnlockedDialog::FeatureButton();
}
void PetsUnlockedDialog::OnIconArrived() {
    if (PetSelectionDialogOpener* opener = Opener()) opener->Refresh();
}

// ---- Not met yet

std::string LockedPetProfilePopup::GetTitleText() const {
    return petId.empty() ? "" : globalContext->localisation->GetPetName(petId);
}

void LockedPetProfilePopup::Init(const PetTemplate& pet) {
    petId = pet.petId.str();
    const LocalisationRepository& texts = *globalContext->localisation;
    closeButton->SetLabelText(texts.GetTranslation("Standard_OK"));
    closeButton->SetAction<&LockedPetProfilePopup::Close>(this);
    lockedText->SetText(texts.GetTranslation("Standard_Locked"));
    unlockLevelText->SetText(texts.GetFormattedTranslation("PetSelectionDialog_UnlockFormat", pet.landNumberUnlock));
    petBioText->SetText(texts.GetPetBio(petId));
    petViewLoader->InitDependencies(*globalContext);
    petViewLoader->ShowPet(petId);
}
