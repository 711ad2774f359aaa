// What a pet's skill is worth, in the words of the pet screens.
#pragma once

#include <string>
#include <vector>

#include "schema/forward.h"

class LocalisationRepository;

struct PetStatString {
    std::vector<std::string> statStrings;           // empty for a kind that this program does not know
    std::vector<std::string> nextLevelStatStrings;  // empty at the highest level
};

PetStatString GetPetStats(const PetTemplate& pet, const GameConfig& config, const LocalisationRepository& localisation,
                          const PetLevelMatrix& petLevel, const PetLevelMatrix* nextPetLevel);
