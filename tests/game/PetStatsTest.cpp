#include "game/pets/PetStats.h"

#include <gtest/gtest.h>

#include "app/LocalisationRepository.h"
#include "schema/config.h"
#include "schema/pets.h"
#include "tests/model/Records.h"

TEST(PetStats, TellTheSkillAtItsLevel) {
    LocalisationRepository texts(Language::English);
    texts.AddMockTranslation("PetStat_IncreaseAttackRewards", "{0} more");
    texts.AddMockTranslation("PetStat_DecreaseFixCosts", "{0} off");
    texts.AddMockTranslation("PetStat_NextLevel", "then {0}");
    const auto config = FromJson<GameConfig>(R"({"root": {"starRewards": {"amountOfStarsGainedOnPetLevelUp": 5}},
        "pets": [{"@AttackPetTemplate": {"petId": "lion", "percentageIncreaseToAttackRewards": 10}},
                 {"@FixPetTemplate": {"petId": "mole", "percentageDecreaseOfFixCosts": 700}},
                 {"@_UnknownPetTemplate": {"petId": "yeti", "_inheritanceType": 108}}]})");
    const auto level = FromJson<PetLevelMatrix>(R"({"percentageOfBaseValueSkill": 125})");
    const auto next = FromJson<PetLevelMatrix>(R"({"percentageOfBaseValueSkill": 150})");
    const struct {
        const char* pet;
        const PetLevelMatrix* next;
        std::vector<std::string> now, then;
    } cases[] = {
        {"lion", next.get(), {"13% more"}, {"then 15% + <sprite name=Star>5"}},
        {"lion", nullptr, {"13% more"}, {}},
        {"mole", nullptr, {"875% off"}, {}},
        {"yeti", next.get(), {}, {}},
    };
    for (const auto& row : cases) {
        SCOPED_TRACE(row.pet);
        const PetStatString stats = GetPetStats(*config->GetPetById(row.pet), *config, texts, *level, row.next);
        EXPECT_EQ(stats.statStrings, row.now);
        EXPECT_EQ(stats.nextLevelStatStrings, row.then);
    }
}
