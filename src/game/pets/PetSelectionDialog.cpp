#include "game/pets/PetSelectionDialog.h"

#include "app/GlobalContext.h"
#include "engine/ui/Button.h"
#include "game/board/MergePage.h"
#include "game/lands/LandViewPage.h"
#include "game/pets/ActivePetElement.h"
#include "game/pets/InactivePetElement.h"
#include "game/pets/PetDialogs.h"
#include "game/pets/PetInfoPopup.h"
#include "game/pets/PetProfilePopup.h"
#include "game/pets/PetService.h"
#include "game/quests/QuestManager.h"
#include "model/PlayerHelper.h"
#include "schema/bots.h"
#include "schema/config.h"
#include "schema/currency_types.h"
#include "schema/pets.h"
#include "schema/progress.h"
#include "ui/MainDialog.h"
#include "ui/RootUI.h"

UI_TEMPLATE(PetSelectionDialog, replacementModeBg, currencyDisplayList, activePetDisplays, inactivePetDisplayPrefab,
            inactivePetParent)
UI_CALLS(PetSelectionDialog, ShowInfoPopup)

PetSelectionDialog* PetSelectionDialog::Open(GlobalContext& context) {
    if (!PlayerHelper::IsPetsUnlocked(*context.player->coreInfo, context.Config())) {
        context.rootUI->Open<PetFeatureLockedDialog>();
        return nullptr;
    }
    return context.rootUI->Open<PetSelectionDialog>();
}

void PetSelectionDialog::InitDependencies(GlobalContext& context) {
    globalContext = &context;
    currencyDisplays.Init(context, currencyDisplayList);
    currencyDisplays.AddListener(Callback<CurrencyType>::To<&PetSelectionDialog::OpenShopOnItemsPage>(this));
    activePetDisplayManager = ScrollItemManager<ActivePetElement>(activePetDisplays);
    replacementModeBg->SetAction<&PetSelectionDialog::CancelReplacementMode>(this);
}

void PetSelectionDialog::Init() {
    ShowSlots();
    ShowAllPets();
    CancelReplacementMode();
}

void PetSelectionDialog::OnClosed() {
    MainDialog* main = globalContext->rootUI->GetMainDialog();
    if (!main) return;
    main->RefreshNotifications();
    if (auto* land = main->GetPage<LandViewPage>()) land->OnPetsChanged();
}

// ---- What is shown

void PetSelectionDialog::ShowSlots() {
    activePetDisplayManager.GetScrollItems(globalContext->Config().root->petsConfig->maxActivePets);
    const PetService::Pets active = globalContext->petService->GetSortedActivePets(*globalContext->player->coreInfo);
    for (size_t i = 0; i < activePetDisplayManager.activeItems().size(); ++i) {
        ActivePetElement& slot = *activePetDisplayManager.activeItems()[i];
        slot.InitDependencies(*globalContext);
        if (i < active.size()) {
            ShowActivePet(slot, *active[i]);
        } else {
            slot.InitEmpty({this, [this, place = Ref(&slot)] { OnSlotClicked(*place); }});
        }
    }
}
void PetSelectionDialog::ShowActivePet(ActivePetElement& slot, const PetTO& pet) {
    const std::string petId = pet.petId.str();
    const Action modified(this, [this, petId] {
        const auto shown = selectablePetDisplays.find(petId);
        if (shown != selectablePetDisplays.end()) shown->second->Refresh();
        OnPetModified();
    });
    slot.Init(pet, {this, [this, place = Ref(&slot)] { OnSlotClicked(*place); }}, modified);
}
void PetSelectionDialog::ShowAllPets() {
    inactivePetParent->DestroyChildren();
    selectablePetDisplays.clear();
    for (const PetTemplate* pet : globalContext->Config().GetSortedPets()) {
        InactivePetElement* shown = inactivePetDisplayPrefab.Instantiate(inactivePetParent.get());
        shown->Init(*globalContext, pet->petId.str(),
                    Callback<InactivePetElement&>::To<&PetSelectionDialog::OnPetClicked>(this));
        selectablePetDisplays[pet->petId.str()] = shown;
    }
}

void PetSelectionDialog::RefreshList() {
    for (const auto& [id, pet] : selectablePetDisplays) pet->Refresh();
}
void PetSelectionDialog::RefreshUsingPet() const {
    const MainDialog* main = globalContext->rootUI->GetMainDialog();
    if (const MergePage* page = main ? main->GetPage<MergePage>() : nullptr) page->GetQuestManager().RefreshUsingPet();
}
void PetSelectionDialog::OnPetModified() {
    for (const auto& slot : activePetDisplayManager.activeItems()) slot->RefreshPetManaStatus();
    RefreshUsingPet();
}

ActivePetElement* PetSelectionDialog::GetFirstActivePetElement() const {
    const auto slots = activePetDisplayManager.activeItems();
    return slots.empty() ? nullptr : slots.front().get();
}
ActivePetElement* PetSelectionDialog::GetActivePetElement(const std::string& petId) const {
    for (const auto& slot : activePetDisplayManager.activeItems()) {
        if (!petId.empty() && slot->PetId() == petId) return slot.get();
    }
    return nullptr;
}
InactivePetElement* PetSelectionDialog::GetFirstInactivePetElement() const {
    for (const PetTemplate* pet : globalContext->Config().GetSortedPets()) {
        const auto shown = selectablePetDisplays.find(pet->petId.str());
        if (shown != selectablePetDisplays.end()) return shown->second.get();
    }
    return nullptr;
}

// ---- What is pressed

void PetSelectionDialog::OnSlotClicked(ActivePetElement& slot) {
    if (!replacementMode || petToAddId.empty()) return ActivateReplacementMode(slot);
    activePetToReplace = &slot;
    AddPetToDeck(petToAddId);
}

void PetSelectionDialog::OnPetClicked(InactivePetElement& pet) {
    if (pet.PlayerPet()) {
        OnSelectablePetClicked(pet);
    } else {
        OnLockedPetClicked(pet.PetId());
    }
}
void PetSelectionDialog::OnSelectablePetClicked(InactivePetElement& pet) {
    if (replacementMode) return AddPetToDeck(pet.PetId());
    const Action modified(this, [this, shown = Ref(&pet)] {
        shown->Refresh();
        OnPetModified();
    });
    PetProfilePopup* profile =
        PetProfilePopup::Show(*globalContext, pet.PetId(), modified,
                              Callback<const std::string&>::To<&PetSelectionDialog::OnAddPetClicked>(this));
    if (profile) profile->AddCloseAction(Action::To<&PetSelectionDialog::RefreshList>(this));
}
void PetSelectionDialog::OnLockedPetClicked(const std::string& petId) {
    if (replacementMode) return CancelReplacementMode();
    const PetTemplate* pet = globalContext->Config().GetPetById(petId);
    if (pet) globalContext->rootUI->Open<LockedPetProfilePopup>(*pet);
}

// ---- Sending pets to work

void PetSelectionDialog::OnAddPetClicked(const std::string& petId) {
    if (FirstEmptySlot()) {
        AddPetToDeck(petId);
    } else {
        ActivateReplacementMode(petId);
    }
}

ActivePetElement* PetSelectionDialog::FirstEmptySlot() const {
    for (const auto& slot : activePetDisplayManager.activeItems()) {
        if (slot->PetId().empty()) return slot.get();
    }
    return nullptr;
}

void PetSelectionDialog::AddPetToDeck(const std::string& id) {
    const std::string petId = id;  // a copy: the end of the replacement mode clears `petToAddId`
    PlayerTO& player = *globalContext->player;
    const PetService& pets = *globalContext->petService;
    ActivePetElement* slot = activePetToReplace ? activePetToReplace.get() : FirstEmptySlot();
    const bool isAdded = slot && (slot->PetId().empty() ? pets.AddActivePet(player, petId)
                                                        : pets.ReplaceActivePet(player, petId, slot->PetId()));
    if (isAdded) ShowActivePet(*slot, *PetService::GetActivePet(petId, player));
    CancelReplacementMode();
    if (!isAdded) return;
    slot->Welcome();
    RefreshUsingPet();
    RefreshList();
    for (const auto& place : activePetDisplayManager.activeItems()) place->RefreshNotification();
}

void PetSelectionDialog::ActivateReplacementMode(const std::string& petId) {
    const PlayerTO& player = *globalContext->player;
    if (!globalContext->petService->IsPetUnlocked(petId, player) || PetService::IsPetActive(player, petId)) return;
    activePetToReplace = nullptr;
    petToAddId = petId;
    ShowReplacementMode(true);
    for (const auto& slot : activePetDisplayManager.activeItems()) slot->SetReplacementMode(true);
}
void PetSelectionDialog::ActivateReplacementMode(ActivePetElement& slot) {
    if (replacementMode && activePetToReplace.get() == &slot) return CancelReplacementMode();
    activePetToReplace = &slot;
    petToAddId.clear();
    ShowReplacementMode(true);
    for (const auto& other : activePetDisplayManager.activeItems()) other->SetSelected(other.get() == &slot);
}
void PetSelectionDialog::CancelReplacementMode() {
    activePetToReplace = nullptr;
    petToAddId.clear();
    ShowReplacementMode(false);
    for (const auto& slot : activePetDisplayManager.activeItems()) {
        slot->SetSelected(false);
        slot->SetReplacementMode(false);
    }
}
void PetSelectionDialog::ShowReplacementMode(bool on) {
    replacementMode = on;
    replacementModeBg->object->SetActive(on);
    for (const auto& [id, pet] : selectablePetDisplays) pet->SetReplacementMode(on);
}

// ---- Ways to elsewhere

void PetSelectionDialog::ShowInfoPopup() {
    globalContext->rootUI->Open<PetInfoPopup>();
}
void PetSelectionDialog::OpenShopOnItemsPage() {
    const Ref<MainDialog> main = globalContext->rootUI->GetMainDialog();
    Close();
    if (main) main->GoToShop(CurrencyType::ManaPotion);
}
