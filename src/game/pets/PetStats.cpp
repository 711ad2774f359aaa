#include "game/pets/PetStats.h"

#include <cmath>

#include "app/CultureInfo.h"
#include "app/LocalisationRepository.h"
#include "schema/config.h"
#include "schema/pets.h"
#include "schema/rewards.h"

namespace {

struct Skill {
    const protobuf::ClassInfo* kind;
    const char* textKey;
    int32_t (*percentage)(const PetTemplate& pet);  // before its level counts
};
template <class Kind, int32_t Kind::*Percentage>
Skill SkillOf(const char* textKey) {
    return {&Kind::Info, textKey, [](const PetTemplate& pet) { return static_cast<const Kind&>(pet).*Percentage; }};
}
const Skill kSkills[] = {
    SkillOf<AttackPetTemplate, &AttackPetTemplate::percentageIncreaseToAttackRewards>("PetStat_IncreaseAttackRewards"),
    SkillOf<RaidPetTemplate, &RaidPetTemplate::percentageIncreaseToRaidRewards>("PetStat_IncreaseRaidRewards"),
    SkillOf<QuestPetTemplate, &QuestPetTemplate::percentageIncreaseToQuestCoinRewards>("PetStat_IncreaseQuestRewards"),
    SkillOf<BlockAttackPetTemplate, &BlockAttackPetTemplate::percentageChanceToBlockAttacks>("PetStat_BlockAttack"),
    SkillOf<PierceShieldPetTemplate, &PierceShieldPetTemplate::percentageChanceToPierceShield>("PetStat_PierceShield"),
    SkillOf<RaidProtectionPetTemplate, &RaidProtectionPetTemplate::percentageDecreaseOfRaidLosses>(
        "PetStat_DecreaseRaidLosses"),
    SkillOf<FixPetTemplate, &FixPetTemplate::percentageDecreaseOfFixCosts>("PetStat_DecreaseFixCosts"),
};

std::string Percent(int32_t base, const PetLevelMatrix& level) {
    const double percent = static_cast<double>(int64_t{base} * level.percentageOfBaseValueSkill) / 100;
    return CultureInfo::Current().Format(std::round(percent), "N0") + "%";
}

}  // namespace

PetStatString GetPetStats(const PetTemplate& pet, const GameConfig& config, const LocalisationRepository& localisation,
                          const PetLevelMatrix& petLevel, const PetLevelMatrix* nextPetLevel) {
    PetStatString texts;
    for (const Skill& skill : kSkills) {
        if (skill.kind != &pet.GetClass()) continue;
        const int32_t base = skill.percentage(pet);
        texts.statStrings = {localisation.GetFormattedTranslation(skill.textKey, Percent(base, petLevel))};
        if (!nextPetLevel) continue;
        const std::string next =
            localisation.GetFormattedTranslation("PetStat_NextLevel", Percent(base, *nextPetLevel));
        const int32_t stars = config.root->starRewards->amountOfStarsGainedOnPetLevelUp;
        texts.nextLevelStatStrings = {next + " + <sprite name=Star>" + std::to_string(stars)};
    }
    return texts;
}
