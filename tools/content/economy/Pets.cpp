#include <cmath>

#include "Economy.h"
#include "schema/pets.h"

void AddPets(Economy& economy, const Json& pets) {
    const Json& levels = pets.at("requiredXp");
    ForEach(pets.at("pets"), [&](const std::string& id, Json pet) {
        pet.front().update(pets.at("all"));
        pet.front()["iconName"] = pet.front()["prefab"] = id;
        Fill(economy.config, {{"pets", {{id, pet}}}});
        for (size_t i = 0; i < levels.size(); ++i) {
            PetLevelMatrix& level =
                AddRow(economy.config.petLevelMatrix, &PetLevelMatrix::petIdAndLevel, id + "-" + std::to_string(i + 1));
            level.percentageOfBaseValueSkill = static_cast<int>(
                std::lrint(40 + 60.0 * static_cast<double>(i) / static_cast<double>(levels.size() - 1)));
            level.requiredXp = levels[i];
        }
    });
}
