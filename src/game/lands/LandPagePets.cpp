// Pets that make repairs cheaper, and do them.
#include "engine/core/Assured.h"
#include "engine/ui/Animator.h"
#include "game/lands/LandViewPage.h"
#include "game/pets/PetStatusDisplay.h"
#include "game/pets/PetView.h"
#include "schema/pets.h"

void LandViewPage::RefreshFixPet() {
    fixPetStatusDisplay->ShowActive(*globalContext, FixPetTemplate::Info);
}

void LandViewPage::OnPetsChanged() {
    RefreshFixPet();
    RefreshBuildButtons();
}

FixPetView* LandViewPage::GetPetView(const std::string& petId) {
    Ref<FixPetView>& view = petViews[petId];
    if (!view) view = PetView::Create<FixPetView>(*globalContext, petId, *petParent);
    return view.get();
}

// Pets that help come to the building first. While they work the buttons are hidden, and the land does not follow the
// record, which has the repair already.
void LandViewPage::ShowFix(const std::string& featureId, const std::vector<std::string>& usedPets) {
    LandView* land = View();
    const Action fixed = Assured({this, [this, featureId] {  // also when another land comes meanwhile
                                      if (petsAtWork > 0 && --petsAtWork == 0) SetPetsWork(false);
                                      RefreshFixPet();
                                      RefreshBuildButtons();
                                      BringBackBuildButton(featureId);
                                      if (!IsLandComplete()) return RefreshLandCompleted();
                                      // Celebrated only once: nobody can break anything on a complete land.
                                      StartLastingRoutine(Celebrate());
                                  }});
    const Action fix(this, [this, featureId, fixed, byPet = !usedPets.empty()] {
        if (View()) {
            View()->FixLandFeature(featureId, byPet, fixed);
        } else {
            fixed();
        }
    });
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
    SetPetsWork(true);
}

void LandViewPage::SetPetsWork(bool on) {
    landViewController->SetPeriodicRefresh(!on);
    animator->SetBool("UIVisible", !on);
}
