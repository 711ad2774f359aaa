#include "game/pets/PetDialogs.h"

#include "app/LocalisationRepository.h"
#include "engine/ui/Animator.h"
#include "engine/ui/Button.h"
#include "game/pets/PetSelectionDialogOpener.h"
#include "game/pets/PetUIDisplay.h"
#include "model/PlayerCurrencyService.h"
#include "schema/config.h"
#include "schema/currency_types.h"
#include "schema/pets.h"
#include "ui/MainDialog.h"
#include "ui/RootUI.h"
#include "ui/effects/UIPositionAnimator.h"

UI_TEMPLATE(PetFeatureLockedDialog, petControllers)
UI_TEMPLATE(PetsUnlockedDialog)
UI_TEMPLATE(NewPetMessageDialog, petViewLoader, newPetUnlockedAudio)
UI_TEMPLATE(PetShopItemsTutorialElement, amountText, nameText)
UI_TEMPLATE(PetShopItemsTutorialDialog, manaElement, xpElement, itemMoveInterval)
UI_TRIGGERS(PetShopItemsTutorialDialog, animator, {"HideWithBG", {}})
UI_TEMPLATE(LockedPetProfilePopup, unlockLevelText, petBioText, petViewLoader)

// ---- Before there are pets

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

// ---- New pets

void PetsUnlockedDialog::Init() {
    const LocalisationRepository& texts = *globalContext->localisation;
    SimpleDialog::Init(texts.GetTranslation("Standard_NewFeatureUnlocked"), texts.GetTranslation("Pet_PetsUnlocked"));
}

FeatureDialogOpener* PetsUnlockedDialog::NewButton() const {
    const MainDialog* main = globalContext->rootUI->GetMainDialog();
    return main ? main->GetDialogOpenerByType<PetSelectionDialogOpener>() : nullptr;
}

void NewPetMessageDialog::Init(const std::string& petId, Action onClosed) {
    const LocalisationRepository& texts = *globalContext->localisation;
    whenClosed = std::move(onClosed);
    SimpleDialog::Init(texts.GetTranslation("Pet_NewPet"),
                       texts.GetFormattedTranslation("Pet_NewPetMessage", texts.GetPetName(petId), "\n",
                                                     texts.GetPetDescription(petId)));
    Sounds::Play(newPetUnlockedAudio);
    petViewLoader->InitDependencies(*globalContext);
    petViewLoader->ShowPet(petId);
}

void PetShopItemsTutorialElement::Init(const GlobalContext& context, CurrencyType potion) {
    const int64_t given = AmountOf(context.Config().root->newPlayerConfig->initialCurrencies, potion);
    object->SetActive(given > 0);
    amountText->SetText(std::to_string(given));
    nameText->SetText(context.localisation->GetCurrencyName(potion, given));
}

void PetShopItemsTutorialDialog::Init() {
    const LocalisationRepository& texts = *globalContext->localisation;
    SetButtonLabel(texts.GetTranslation("Standard_Collect"));
    SimpleDialog::Init(texts.GetTranslation("Pet_FreeItemsTitle"), texts.GetTranslation("Pet_FreeItems"));
    manaElement->Init(*globalContext, CurrencyType::ManaPotion);
    xpElement->Init(*globalContext, CurrencyType::XPPotion);
    if (!manaElement->object->IsActive() && !xpElement->object->IsActive()) CloseImmediate();
}

void PetShopItemsTutorialDialog::Close() {
    if (!std::exchange(isLeaving, true)) StartRoutine(FlyAway());
}

Routine PetShopItemsTutorialDialog::FlyAway() {
    const MainDialog* main = globalContext->rootUI->GetMainDialog();
    const auto* opener = main ? main->GetDialogOpenerByType<PetSelectionDialogOpener>() : nullptr;
    const Vec2 target = (opener ? opener->object : object)->WorldRect().Center();
    const std::vector<Ref<Object>> potions = {xpElement->object, manaElement->object};
    xpElement->object->Parent()->SetParent(*object, KeepPlace::World);  // the clip hides what was around the potions
    animator->SetTrigger("HideWithBG");
    for (const Ref<Object>& potion : potions) {
        if (!potion->IsActive()) continue;
        potion->Get<UIPositionAnimator>()->AnimatePosition(target,
                                                           {potion.get(), [potion] { potion->SetActive(false); }});
        co_await Wait{itemMoveInterval};
    }
    while (potions[0]->IsActive() || potions[1]->IsActive()) co_await NextFrame{};
    CloseImmediate();
}

// ---- A pet not met yet

std::string LockedPetProfilePopup::GetTitleText() const {
    return petId.empty() ? "" : globalContext->localisation->GetPetName(petId);
}

void LockedPetProfilePopup::Init(const PetTemplate& pet) {
    petId = pet.petId;
    const LocalisationRepository& texts = *globalContext->localisation;
    unlockLevelText->SetText(texts.GetFormattedTranslation("PetSelectionDialog_UnlockFormat", pet.landNumberUnlock));
    petBioText->SetText(texts.GetPetBio(petId));
    petViewLoader->InitDependencies(*globalContext);
    petViewLoader->ShowPet(petId);
}
