// Which pets are active, what they have eaten and learnt.
#include "schema/pets.h"
#include "model/Effects.h"
#include "model/PetRules.h"
#include "schema/bots.h"
#include "schema/config.h"
#include "schema/progress.h"
#include "schema/progress_audits.h"

void TakeEffect(const SetActivePetsAudit& audit, const RecordNow& record) {
    auto& active = record.player.coreInfo->activePets;
    auto& inactive = record.player.gameData->inactivePets;
    for (PetTO& pet : active) {
        PetRules::RegainMana(pet, *record.config.root->petsConfig, record.nowMs);  // until now
        inactive.Put(pet.petId, active.Get(pet.petId));
    }
    active.Clear();
    for (const protobuf::Str& id : audit.pets) {
        if (const Shared<PetTO> pet = inactive.Get(id)) active.Put(id, pet);
        inactive.Erase(id);
    }
}

void TakeEffect(const UseManaPotionAudit& audit, const RecordNow& record) {
    const PetsConfig& settings = *record.config.root->petsConfig;
    if (audit.isFreeManaPotion) record.player.gameData->lastFreeManaPotionUsage = record.nowMs;
    Shared<PetTO> pet = PetRules::GetPlayerPet(audit.petId, record.player);
    if (!pet) return;
    if (PetRules::IsPetActive(record.player, pet->petId)) PetRules::RegainMana(*pet, settings, record.nowMs);
    pet->mana = std::min(pet->mana + settings.manaPerPotion, settings.maxMana);
}
void TakeEffect(const UseXpPotionAudit& audit, const RecordNow& record) {
    const PetsConfig& settings = *record.config.root->petsConfig;
    Shared<PetTO> pet = PetRules::GetPlayerPet(audit.petId, record.player);
    if (pet) pet->xp += audit.smallPotion ? settings.xpPerBiscuit : settings.xpPerPotion;
}
void TakeEffect(const LevelUpPetAudit& audit, const RecordNow& record) {
    Shared<PetTO> pet = PetRules::GetPlayerPet(audit.petId, record.player);
    const PetLevelMatrix* next = pet ? record.config.GetPetLevelMatrix(pet->petId, pet->level + 1) : nullptr;
    if (!next) return;
    ++pet->level;
    pet->xp -= next->requiredXp;
}

bool LetPetHelp(std::string_view petId, const RecordNow& record) {
    Shared<PetTO> pet = PetRules::GetActivePet(petId, record.player);
    if (!pet) return false;
    PetRules::RegainMana(*pet, *record.config.root->petsConfig, record.nowMs);
    return PetRules::UpdatePetStatsAfterAction(*pet, record.config);
}
