// What pets are and do in the player's record, for game and server alike. Up to `maxActivePets` are active: only they
// help, and only they regain mana, an hour's worth at a time. Each use of a skill costs mana and teaches the pet
// something. What the player does with them: game/pets/PetService.h.
#pragma once

#include <string_view>

#include "schema/forward/bots.h"
#include "schema/forward/config.h"
#include "schema/pets.h"
#include "schema/player.h"

class PetRules {
public:
    static Shared<PetTO> CreatePetTO(std::string_view petTemplateId, const GameConfig& config, int64_t nowMs);
    static Shared<PetTO> GetPlayerPet(std::string_view petId, const PlayerTO& player);  // null: not owned
    static Shared<PetTO> GetActivePet(std::string_view petId, const PlayerTO& player) {
        return player.coreInfo->activePets.Get(petId);
    }
    static bool IsPetActive(const PlayerTO& player, std::string_view petId) {
        return player.coreInfo->activePets.Contains(petId);
    }
    // Of several pets of a kind, the one that is unlocked first stands for all; empty: there is none.
    static std::string_view GetPetId(const protobuf::ClassInfo& kind, const GameConfig& config);

    // ---- Mana
    static void RegainMana(PetTO& pet, const PetsConfig& settings, int64_t nowMs);  // for active ones
    // For one use. Gives an active pet what it has regained.
    static bool DoesPetHaveEnoughManaAfterRefresh(std::string_view petId, PlayerTO& player, const GameConfig& config,
                                                  int64_t nowMs);

    // ---- Skills
    static bool UpdatePetStatsAfterAction(PetTO& pet, const GameConfig& config);           // false: it is too tired
    static int32_t GetCurrentLevelStat(int32_t baseValue, const PetLevelMatrix& level);    // in percent
    static int32_t StatOf(const PetTO& pet, int32_t baseValue, const GameConfig& config);  // the same; 0: unknown
    // False: no pet needs food. Also true without any pet.
    static bool CanAnyGrow(const PlayerTO& player, const GameConfig& config);
};
