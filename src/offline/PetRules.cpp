#include "offline/PetRules.h"

#include "model/PetService.h"
#include "schema/bots.h"
#include "schema/config.h"
#include "schema/pets.h"
#include "schema/progress.h"

void RegainMana(PetTO& pet, const OfflineGame& game) {
    if (!PetService::IsPetActive(game.player, pet.petId)) return;
    PetService::RegainMana(pet, *game.config.root->petsConfig, game.nowMs);
}

void TakeHelp(std::string_view petId, OfflineGame& game) {
    Shared<PetTO> pet = PetService::GetActivePet(petId, game.player);
    const PetTemplate* known = game.config.GetPetById(petId);
    if (!pet || !known) return;
    RegainMana(*pet, game);
    if (pet->mana < known->manaCostPerUsage) return;
    pet->mana -= known->manaCostPerUsage;
    if (game.config.GetPetLevelMatrix(petId, pet->level + 1)) pet->xp += known->xpGainPerUsage;
}

void TakeHelpWithQuest(OfflineGame& game) {
    for (const PetTemplate* pet : game.config.GetSortedPets()) {
        if (dynamic_cast<const QuestPetTemplate*>(pet)) return TakeHelp(pet->petId, game);
    }
}
