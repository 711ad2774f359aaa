#include "model/PetRules.h"

#include "engine/core/Milliseconds.h"
#include "schema/bots.h"
#include "schema/config.h"
#include "schema/progress.h"

// The first pet lacks one potion's mana, so that the player can learn to feed it.
Shared<PetTO> PetRules::CreatePetTO(std::string_view petTemplateId, const GameConfig& config, int64_t nowMs) {
    const PetsConfig& settings = *config.root->petsConfig;
    const auto& sorted = config.GetSortedPets();
    const bool isFirst = !sorted.empty() && sorted[0]->petId == petTemplateId;
    Shared<PetTO> pet = protobuf::Make<PetTO>();
    pet->petId = petTemplateId;
    pet->level = 1;
    pet->mana = isFirst ? settings.maxMana - settings.manaPerPotion : settings.maxMana;
    pet->lastManaSync = nowMs;
    return pet;
}
Shared<PetTO> PetRules::GetPlayerPet(std::string_view petId, const PlayerTO& player) {
    const Shared<PetTO> active = GetActivePet(petId, player);
    return active ? active : player.gameData->inactivePets.Get(petId);
}
std::string_view PetRules::GetPetId(const protobuf::ClassInfo& kind, const GameConfig& config) {
    for (const PetTemplate* pet : config.GetSortedPets()) {
        if (&pet->GetClass() == &kind) return pet->petId;
    }
    return {};
}

// ---- Mana

void PetRules::RegainMana(PetTO& pet, const PetsConfig& settings, int64_t nowMs) {
    const int64_t elapsedMs = nowMs - pet.lastManaSync;
    if (elapsedMs <= HourMS) return;
    const int64_t regained = elapsedMs / HourMS * settings.manaGainPerHour;
    pet.mana = static_cast<int32_t>(std::min<int64_t>(pet.mana + regained, settings.maxMana));
    pet.lastManaSync = nowMs - elapsedMs % HourMS;  // the hour that has begun goes on
}
bool PetRules::DoesPetHaveEnoughManaAfterRefresh(std::string_view petId, PlayerTO& player, const GameConfig& config,
                                                 int64_t nowMs) {
    Shared<PetTO> active = GetActivePet(petId, player);
    if (active) RegainMana(*active, *config.root->petsConfig, nowMs);
    const Shared<PetTO> pet = GetPlayerPet(petId, player);
    const PetTemplate* known = config.GetPetById(petId);
    return pet && known && pet->mana >= known->manaCostPerUsage;
}

// ---- Skills

bool PetRules::UpdatePetStatsAfterAction(PetTO& pet, const GameConfig& config) {
    const PetTemplate* known = config.GetPetById(pet.petId);
    if (!known || pet.mana < known->manaCostPerUsage) return false;
    pet.mana -= known->manaCostPerUsage;
    const bool knowsEverything = !config.GetPetLevelMatrix(pet.petId, pet.level + 1);
    if (!knowsEverything) pet.xp += known->xpGainPerUsage;
    return true;
}

int32_t PetRules::StatOf(const PetTO& pet, int32_t baseValue, const GameConfig& config) {
    const PetLevelMatrix* level = config.GetPetLevelMatrix(pet.petId, pet.level);
    return level ? GetCurrentLevelStat(baseValue, *level) : 0;
}
int32_t PetRules::GetCurrentLevelStat(int32_t baseValue, const PetLevelMatrix& level) {
    return static_cast<int32_t>(int64_t{baseValue} * level.percentageOfBaseValueSkill / 100);
}
bool PetRules::CanAnyGrow(const PlayerTO& player, const GameConfig& config) {
    const auto canGrow = [&](const PetTO& pet) {
        return config.GetPetLevelMatrix(pet.petId, pet.level + 1) != nullptr;
    };
    const auto &active = player.coreInfo->activePets, &others = player.gameData->inactivePets;
    return (active.empty() && others.empty()) || std::ranges::any_of(active, canGrow) ||
           std::ranges::any_of(others, canGrow);
}
