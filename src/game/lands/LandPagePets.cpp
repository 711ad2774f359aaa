// Pets that make repairs cheaper, and do them.
#include "app/Pools.h"
#include "config/GameConfig.h"
#include "engine/ui/Animator.h"
#include "game/lands/LandViewPage.h"
#include "game/pets/FixPetView.h"
#include "game/pets/PetStatusDisplay.h"
#include "model/PetService.h"
#include "schema/pets.h"

// The first active one stands for all.
void LandViewPage::RefreshFixPet() {
    const GameConfig& config = globalContext->Config();
    const auto isShown = [&](const PetTemplate& pet) {
        return dynamic_cast<const FixPetTemplate*>(&pet) && PetService::IsPetActive(*globalContext->player, pet.petId);
    };
    const auto found = std::find_if(config.pets.begin(), config.pets.end(), isShown);
    fixPetStatusDisplay->object->SetActive(found != config.pets.end());
    if (found != config.pets.end()) fixPetStatusDisplay->Init(*globalContext, config.pets.Get((*found).petId));
}

FixPetView* LandViewPage::GetPetView(const std::string& petId) {
    Ref<FixPetView>& view = petViews[petId];
    if (view) return view.get();
    const PetTemplate* pet = globalContext->Config().GetPetById(petId);
    const Object* prefab = pet ? globalContext->prefabPool->LoadPrefab("PetPrefabs/" + pet->prefab.str()) : nullptr;
    if (prefab && prefab->Get<FixPetView>()) view = Instantiate<FixPetView>(*prefab, petParent.get());
    return view.get();
}

// Pets come to the building first; while they work nothing else is in the way, and the land does not run ahead of them.
void LandViewPage::ShowFix(const std::string& featureId, const std::vector<std::string>& usedPets) {
    LandView* land = View();
    const Action fixed(this, [this] {
        if (petsAtWork > 0 && --petsAtWork == 0) SetPetsWork(false);
        RefreshFixPet();
        RefreshBuildButtons();
        RefreshLandCompleted();
    });
    const Action fix(this, [this, featureId, fixed] { View() ? View()->FixLandFeature(featureId, fixed) : fixed(); });
    bool petsCome = false;
    for (const std::string& petId : usedPets) {
        FixPetView* pet = land ? GetPetView(petId) : nullptr;
        if (!pet) continue;
        // The building is repaired once, however many help.
        pet->FixLandFeature(land->GetLandFeaturePosition3D(featureId), land->GetLandFeaturePosition(featureId),
                            std::exchange(petsCome, true) ? Action() : fix);
    }
    if (!petsCome) return fix();
    ++petsAtWork;
    HideBuildButtonPopups();
    SetPetsWork(true);
}

void LandViewPage::SetPetsWork(bool on) {
    landViewController->SetPeriodicRefresh(!on);
    animator->SetBool("UIVisible", !on);
}
