#include <cstdlib>

#include "../Checks.h"
#include "config/GameConfigConstants.h"
#include "schema/bots.h"
#include "schema/pets.h"

// Comes onto the screen to use its skill there: src/game/pets/PetView.h.
static bool ActsOnScreen(const PetTemplate& pet) {
    return dynamic_cast<const AttackPetTemplate*>(&pet) || dynamic_cast<const BlockAttackPetTemplate*>(&pet) ||
           dynamic_cast<const RaidPetTemplate*>(&pet) || dynamic_cast<const FixPetTemplate*>(&pet);
}

CONFIG_CHECK(Pets) {
    for (const PetTemplate& pet : config.pets) {
        At("pets", pet.petId);
        NeedSprite(pet.spritesheet.empty() ? GameConfigConstants::PetSheetName : pet.spritesheet.str(), pet.iconName);
        const std::string figure = "Pet3DRigs/" + pet.prefab.str(), act = "PetPrefabs/" + pet.prefab.str();
        Need(folder.HasTemplate(figure), "has no figure: write ui/" + figure + ".ui");
        Need(!ActsOnScreen(pet) || folder.HasTemplate(act), "has nothing to act with: write ui/" + act + ".ui");
        Need(config.GetPetLevelMatrix(pet.petId, 1),
             "has no levels: add " + pet.petId.str() + "-1 and on to petLevelMatrix");
        Need(pet.manaCostPerUsage <= root.petsConfig->maxMana, "needs more mana for one use than it can have");
    }
    for (const PetLevelMatrix& row : config.petLevelMatrix) {
        const std::string id = row.petIdAndLevel.str();
        const size_t dash = id.find('-');
        At("petLevelMatrix", id);
        if (dash == id.npos) {
            Need(false, "must be a pet, a hyphen and a level");
            continue;
        }
        const int level = std::atoi(id.c_str() + dash + 1);
        Need(level == 1 || config.GetPetLevelMatrix(id.substr(0, dash), level - 1),
             "follows a gap: levels go from 1 without one");
        Need(level == 1 || row.requiredXp > 0, "needs a requiredXp above 0");
    }
    AtRoot("petsConfig");
    Need(root.petsConfig->maxMana > 0 && root.petsConfig->maxActivePets > 0 && root.petsConfig->manaGainPerHour > 0,
         "needs maxMana, maxActivePets and manaGainPerHour");
    Need(root.petsConfig->manaPerPotion <= root.petsConfig->maxMana,
         "needs a manaPerPotion of maxMana at most: the first pet comes short of one potion");
}
