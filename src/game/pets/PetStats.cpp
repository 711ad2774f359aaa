#include "game/pets/PetStats.h"

#include <cmath>

#include "app/LocalisationRepository.h"
#include "engine/core/CultureInfo.h"
#include "schema/config.h"
#include "schema/pets.h"
#include "schema/rewards.h"

namespace {

struct Skill {
    const protobuf::ClassInfo* kind;
    const char* textKey;
    std::vector<std::string> movements;
    int32_t (*percentage)(const PetTemplate& pet);  // before its level counts
};
template <class Kind, int32_t Kind::*Percentage>
Skill SkillOf(const char* textKey, std::vector<std::string> movements) {
    return {&Kind::Info, textKey, std::move(movements),
            [](const PetTemplate& pet) { return static_cast<const Kind&>(pet).*Percentage; }};
}
const Skill kSkills[] = {
    SkillOf<AttackPetTemplate, &AttackPetTemplate::percentageIncreaseToAttackRewards>("PetStat_IncreaseAttackRewards",
                                                                                      {"Fly", "Drop"}),
    SkillOf<RaidPetTemplate, &RaidPetTemplate::percentageIncreaseToRaidRewards>("PetStat_IncreaseRaidRewards",
                                                                                {"Fly", "Work"}),
    SkillOf<QuestPetTemplate, &QuestPetTemplate::percentageIncreaseToQuestCoinRewards>("PetStat_IncreaseQuestRewards",
                                                                                       {"Walk", "Wave"}),
    SkillOf<BlockAttackPetTemplate, &BlockAttackPetTemplate::percentageChanceToBlockAttacks>("PetStat_BlockAttack",
                                                                                             {"Walk", "Guard"}),
    SkillOf<PierceShieldPetTemplate, &PierceShieldPetTemplate::percentageChanceToPierceShield>("PetStat_PierceShield",
                                                                                               {"Fly", "Pierce"}),
    SkillOf<RaidProtectionPetTemplate, &RaidProtectionPetTemplate::percentageDecreaseOfRaidLosses>(
        "PetStat_DecreaseRaidLosses", {"Walk", "Guard"}),
    SkillOf<FixPetTemplate, &FixPetTemplate::percentageDecreaseOfFixCosts>("PetStat_DecreaseFixCosts",
                                                                           {"Walk", "Work"}),
};

const Skill* SkillOf(const PetTemplate& pet) {  // null: a kind that this program does not know
    const auto* skill = std::find_if(std::begin(kSkills), std::end(kSkills),
                                     [&](const Skill& one) { return one.kind == &pet.GetClass(); });
    return skill == std::end(kSkills) ? nullptr : skill;
}

std::string Percent(int32_t base, const PetLevelMatrix& level) {
    const double percent = static_cast<double>(int64_t{base} * level.percentageOfBaseValueSkill) / 100;
    return CultureInfo::Current().Format(std::round(percent), "N0") + "%";
}

}  // namespace

std::string StarsOfPetLevel(const GameConfig& config) {
    return " + <sprite name=Star>" + std::to_string(config.root->starRewards->amountOfStarsGainedOnPetLevelUp);
}

PetStatString GetPetStats(const PetTemplate& pet, const GameConfig& config, const LocalisationRepository& localisation,
                          const PetLevelMatrix& petLevel, const PetLevelMatrix* nextPetLevel) {
    const Skill* skill = SkillOf(pet);
    if (!skill) return {};
    const int32_t base = skill->percentage(pet);
    PetStatString texts;
    texts.statStrings = {localisation.GetFormattedTranslation(skill->textKey, Percent(base, petLevel))};
    if (nextPetLevel) {
        const std::string next =
            localisation.GetFormattedTranslation("PetStat_NextLevel", Percent(base, *nextPetLevel));
        texts.nextLevelStatStrings = {next + StarsOfPetLevel(config)};
    }
    return texts;
}

std::vector<std::string> GetPetMovements(const PetTemplate& pet) {
    const Skill* skill = SkillOf(pet);
    return skill ? skill->movements : std::vector<std::string>();
}
