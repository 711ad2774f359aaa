// The player's pets: those at work above, all that there are below. A pet is sent to work from its profile, or by
// pressing a place and then the pet.
//
//     PetSelectionDialog::Open(context);
#pragma once

#include <map>

#include "engine/template/Fields.h"
#include "schema/forward/currency_types.h"
#include "schema/forward/progress.h"
#include "ui/RootUI.h"
#include "ui/UIDialog.h"
#include "ui/currency/CurrencyDisplayDictionary.h"
#include "ui/widgets/lists/ScrollItemManager.h"

class ActivePetElement;
class InactivePetElement;

class PetSelectionDialog final : public AnimatedDialog, public ICurrencyChangeListener {
    UI_COMPONENT(PetSelectionDialog, AnimatedDialog)
public:
    static constexpr const char* kTemplate = "UI/Pets/PetSelectionDialog";

    // Null: there are no pets yet, and the player is told which land brings them.
    static PetSelectionDialog* Open(GlobalContext& context);

    void InitDependencies(GlobalContext& context) override;
    void OnClosed() override;

    void Init();
    void PlayerCurrencyChanged(CurrencyType currencyType) override { currencyDisplays.Refresh(currencyType); }

    // Lessons point at these; null: there is none.
    ActivePetElement* GetFirstActivePetElement() const;
    ActivePetElement* GetActivePetElement(const std::string& petId) const;
    InactivePetElement* GetFirstInactivePetElement() const;

private:
    Ref<CustomButton> replacementModeBg;
    std::vector<Ref<CurrencyDisplayType>> currencyDisplayList;
    std::vector<Ref<ActivePetElement>> activePetDisplays;
    Template<InactivePetElement> inactivePetDisplayPrefab;
    Ref<Object> inactivePetParent;

    void ShowSlots();
    void ShowActivePet(ActivePetElement& slot, const PetTO& pet);
    void ShowAllPets();

    void OnSlotClicked(ActivePetElement& slot);
    void OnPetClicked(InactivePetElement& pet);
    void OnSelectablePetClicked(InactivePetElement& pet);
    void OnLockedPetClicked(const std::string& petId);
    void OnAddPetClicked(const std::string& petId);
    void OnPetModified();
    void AddPetToDeck(const std::string& petId);
    ActivePetElement* FirstEmptySlot() const;

    void ActivateReplacementMode(const std::string& petId);
    void ActivateReplacementMode(ActivePetElement& slot);
    void CancelReplacementMode();
    void ShowReplacementMode(bool on);

    void RefreshList();
    void RefreshUsingPet() const;  // the quests may have another helper now
    void ShowInfoPopup();
    void OpenShopOnItemsPage();

    CurrencyDisplayDictionary currencyDisplays;
    ScrollItemManager<ActivePetElement> activePetDisplayManager;
    std::map<std::string, Ref<InactivePetElement>> selectablePetDisplays;
    // While two pets are swapped: the one that the player has chosen first.
    Ref<ActivePetElement> activePetToReplace;
    std::string petToAddId;
    bool replacementMode = false;
};
