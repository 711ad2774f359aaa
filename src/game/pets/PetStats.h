// What a pet's kind can do: its skill in the words of the pet screens, and its movements.
#pragma once

#include <string>
#include <vector>

#include "schema/forward/config.h"
#include "schema/forward/pets.h"

class LocalisationRepository;

struct PetStatString {
    std::vector<std::string> statStrings;           // empty for a kind that this program does not know
    std::vector<std::string> nextLevelStatStrings;  // empty at the highest level
};

PetStatString GetPetStats(const PetTemplate& pet, const GameConfig& config, const LocalisationRepository& localisation,
                          const PetLevelMatrix& petLevel, const PetLevelMatrix* nextPetLevel);

std::string StarsOfPetLevel(const GameConfig& config);  // the stars that a new level brings, to end its text

// Names of its figure's clips, beside those that all pets have. The last one shows its trick.
std::vector<std::string> GetPetMovements(const PetTemplate& pet);
