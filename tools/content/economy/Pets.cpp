#include <cmath>
#include <numeric>

#include "Economy.h"
#include "schema/pets.h"

// The skill at a level is cut to whole percents where it counts and rounded where it is shown, so it must be whole.
static int WholePercents(double percentOfSkill, const Json& pet) {
    int skill = 100;
    for (const auto& [field, value] : pet.items()) {
        if (field.starts_with("percentage")) skill = value;
    }
    const int step = 100 / std::gcd(skill, 100);
    return static_cast<int>(std::lrint(percentOfSkill / step)) * step;
}

void AddPets(Economy& economy, const Json& pets) {
    const Json& levels = pets.at("requiredXp");
    if (!std::ranges::is_sorted(levels)) throw std::runtime_error("requiredXp: should rise from level to level");
    ForEach(pets.at("pets"), [&](const std::string& id, Json pet) {
        pet.front().update(pets.at("all"));
        pet.front()["iconName"] = pet.front()["prefab"] = id;
        FillEntry(economy.config, "pets", id, pet);
        for (size_t i = 0; i < levels.size(); ++i) {
            PetLevelMatrix& level =
                AddRow(economy.config.petLevelMatrix, &PetLevelMatrix::petIdAndLevel, id + "-" + std::to_string(i + 1));
            const double growth = static_cast<double>(i) / static_cast<double>(levels.size() - 1);
            level.percentageOfBaseValueSkill = WholePercents(40 + 60 * growth, pet.front());
            level.requiredXp = levels[i];
        }
    });
}
