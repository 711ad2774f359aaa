#include "game/pets/PetStats.h"

#include <gtest/gtest.h>

#include "app/LocalisationRepository.h"
#include "schema/config.h"
#include "schema/pets.h"
#include "tests/model/Records.h"

TEST(PetStats, TellTheSkillAtItsLevel) {
    LocalisationRepository texts(Language::English);
    for (const char* skill : {"IncreaseAttackRewards", "IncreaseRaidRewards", "IncreaseQuestRewards", "BlockAttack",
                              "PierceShield", "DecreaseRaidLosses", "DecreaseFixCosts"}) {
        texts.AddMockTranslation(std::string("PetStat_") + skill, std::string("{0} ") + skill);
    }
    texts.AddMockTranslation("PetStat_NextLevel", "then {0}");
    const auto config = FromJson<GameConfig>(R"({"root": {"starRewards": {"amountOfStarsGainedOnPetLevelUp": 5}},
        "pets": [{"@AttackPetTemplate": {"petId": "lion", "percentageIncreaseToAttackRewards": 10}},
                 {"@RaidPetTemplate": {"petId": "magpie", "percentageIncreaseToRaidRewards": 20}},
                 {"@QuestPetTemplate": {"petId": "cat", "percentageIncreaseToQuestCoinRewards": 40}},
                 {"@BlockAttackPetTemplate": {"petId": "turtle", "percentageChanceToBlockAttacks": 8}},
                 {"@PierceShieldPetTemplate": {"petId": "narwhal", "percentageChanceToPierceShield": 16}},
                 {"@RaidProtectionPetTemplate": {"petId": "dog", "percentageDecreaseOfRaidLosses": 60}},
                 {"@FixPetTemplate": {"petId": "mole", "percentageDecreaseOfFixCosts": 700}},
                 {"@_UnknownPetTemplate": {"petId": "yeti", "_inheritanceType": 108}}]})");
    const auto level = FromJson<PetLevelMatrix>(R"({"percentageOfBaseValueSkill": 125})");
    const auto next = FromJson<PetLevelMatrix>(R"({"percentageOfBaseValueSkill": 150})");
    const struct {
        const char* pet;
        const PetLevelMatrix* next;
        std::vector<std::string> now, then, movements;
    } cases[] = {
        {"lion", next.get(), {"13% IncreaseAttackRewards"}, {"then 15% + <sprite name=Star>5"}, {"Fly", "Drop"}},
        {"lion", nullptr, {"13% IncreaseAttackRewards"}, {}, {"Fly", "Drop"}},
        {"magpie", nullptr, {"25% IncreaseRaidRewards"}, {}, {"Fly", "Work"}},
        {"cat", nullptr, {"50% IncreaseQuestRewards"}, {}, {"Walk", "Wave"}},
        {"turtle", nullptr, {"10% BlockAttack"}, {}, {"Walk", "Guard"}},
        {"narwhal", nullptr, {"20% PierceShield"}, {}, {"Fly", "Pierce"}},
        {"dog", nullptr, {"75% DecreaseRaidLosses"}, {}, {"Walk", "Guard"}},
        {"mole", nullptr, {"875% DecreaseFixCosts"}, {}, {"Walk", "Work"}},
        {"yeti", next.get(), {}, {}, {}},
    };
    for (const auto& row : cases) {
        SCOPED_TRACE(row.pet);
        const PetStatString stats = GetPetStats(*config->GetPetById(row.pet), *config, texts, *level, row.next);
        EXPECT_EQ(stats.statStrings, row.now);
        EXPECT_EQ(stats.nextLevelStatStrings, row.then);
        EXPECT_EQ(GetPetMovements(*config->GetPetById(row.pet)), row.movements);
    }
}
