#include "devtools/gallery/PetSheet.h"

#include "app/LocalisationRepository.h"
#include "app/Pools.h"
#include "config/GameConfig.h"
#include "engine/motion/Character.h"
#include "engine/ui/Widgets.h"
#include "game/pets/PetStats.h"
#include "schema/pets.h"
#include "ui/RootUI.h"

UI_TEMPLATE(PetSheetMoment, figureParent, movementText)
UI_TEMPLATE(PetSheet, cells, momentTemplate)

void PetSheetMoment::Show(const Object& figure, const std::string& movement, float part, const std::string& title) {
    Character& shown = *Instantiate<Character>(figure, figureParent.get());
    shown.SetAnimation(movement, true);
    shown.SetTime(shown.Duration(movement) * part);
    shown.SetSpeed(0);
    movementText->SetText(title);
}

void PetSheet::OnCreated() {
    GlobalContext& context = *object->GetInParents<RootUI>()->Context();
    for (const PetTemplate* pet : context.Config().GetSortedPets()) ShowPet(context, *pet);
}

void PetSheet::ShowPet(GlobalContext& context, const PetTemplate& pet) {
    const Object* figure = context.prefabPool->LoadPrefab("Pet3DRigs/" + pet.prefab);
    if (!figure) return;
    momentTemplate.Instantiate(cells.get())->Show(*figure, "Idle", 0.3f, context.localisation->GetPetName(pet.petId));
    std::vector<std::string> movements = GetPetMovements(pet);
    movements.insert(movements.begin(), "Happy");
    for (const std::string& movement : movements) {
        for (const float part : {0.4f, 0.7f}) {
            momentTemplate.Instantiate(cells.get())->Show(*figure, movement, part, part < 0.5f ? movement : "");
        }
    }
}
