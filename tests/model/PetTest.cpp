#include "game/pets/PetService.h"

#include "schema/progress.h"
#include "tests/model/ActionsTest.h"

namespace {

constexpr int64_t kHour = 3'600'000;

const char* const kConfig = R"({
    "root": {"petsConfig": {"manaGainPerHour": 10, "maxMana": 100, "maxActivePets": 2, "manaPerPotion": 20,
                            "xpPerPotion": 250, "xpPerBiscuit": 5, "freeManaPotionCooldownHours": 4},
             "starRewards": {"amountOfStarsGainedOnPetLevelUp": 3}},
    "pets": [{"@FixPetTemplate": {"petId": "owl", "landNumberUnlock": 6, "manaCostPerUsage": 50, "xpGainPerUsage": 40}},
             {"@QuestPetTemplate": {"petId": "cat", "landNumberUnlock": 3, "manaCostPerUsage": 30, "xpGainPerUsage": 60,
                                    "percentageIncreaseToQuestCoinRewards": 10}},
             {"@FixPetTemplate": {"petId": "dog", "landNumberUnlock": 4}},
             {"@RaidPetTemplate": {"petId": "bat", "landNumberUnlock": 9}}],
    "petLevelMatrix": [{"petIdAndLevel": "cat-1", "percentageOfBaseValueSkill": 150},
                       {"petIdAndLevel": "cat-2", "requiredXp": 100}, {"petIdAndLevel": "cat-3", "requiredXp": 100}]})";
const char* const kPlayer = R"({"coreInfo": {"landProgress": {"landNumber": 6},
        "activePets": [{"petId": "cat", "level": 1, "mana": 50}, {"petId": "lost"}]},
    "gameData": {"inactivePets": [{"petId": "owl", "level": 1, "mana": 70}, {"petId": "bat"}, {"petId": "gone"},
                                  {"petId": "dog"}]},
    "stats": {}})";

class PetTest : public ActionsTest {
protected:
    PetTest() : ActionsTest(kConfig, kPlayer) { cat->lastManaSync = owl->lastManaSync = Now(); }
    std::string Active() const {
        std::string ids;
        for (const auto& pet : pets.GetSortedActivePets(*player.coreInfo)) ids += pet->petId.str() + " ";
        return ids;
    }

    PetService& pets = *context.petService;
    PlayerTO& player = *context.player;
    Shared<PetTO> cat = PetService::GetPlayerPet("cat", player), owl = PetService::GetPlayerPet("owl", player);
};

}  // namespace

TEST_F(PetTest, ActivePetsRegainManaByTheHour) {
    const struct {
        int mana;
        double hours;
        int then;
        double left;  // of the hours, not credited yet
    } cases[] = {{0, 0.9999, 0, 0.9999}, {0, 1.5, 10, 0.5}, {0, 2.5, 20, 0.5},
                 {95, 3, 100, 0},        {0, 1e6, 100, 0},  {0, -5, 0, -5}};
    for (const auto& row : cases) {
        SCOPED_TRACE(row.hours);
        for (const Shared<PetTO>& pet : {cat, owl}) {
            const_cast<PetTO&>(*pet).mana = row.mana;
            const_cast<PetTO&>(*pet).lastManaSync = Now() - static_cast<int64_t>(row.hours * kHour);
            pets.UpdatePetManaAmount(pet->petId, player);
        }
        EXPECT_EQ(cat->mana, row.then);
        EXPECT_NEAR(static_cast<double>(Now() - cat->lastManaSync) / kHour, row.left, 0.01);
        EXPECT_EQ(owl->mana, row.mana);
    }
}

TEST_F(PetTest, SkillsCostManaAndTeach) {
    const auto act = [&] { return PetService::UpdatePetStatsAfterAction(*cat, context.Config()); };
    EXPECT_TRUE(act());
    pets.TryLevelUpPet("cat");
    EXPECT_EQ(cat->level, 1) << "it has more to learn";
    EXPECT_EQ(cat->mana, 20);
    EXPECT_EQ(cat->xp, 60);
    EXPECT_FALSE(act()) << "it is tired";
    EXPECT_EQ(cat->xp, 60);
    EXPECT_TRUE(pets.AnyPetOutOfMana(player));

    cat->mana = 100;
    EXPECT_TRUE(act());
    EXPECT_EQ(cat->level, 1);
    EXPECT_TRUE(Heard().empty());
    pets.TryLevelUpPet("cat");
    EXPECT_EQ(cat->level, 2);
    EXPECT_EQ(cat->xp, 20);
    EXPECT_EQ(Balances(), "Stars 3");
    EXPECT_EQ(
        Heard(),
        std::vector<std::string>{
            R"(31 LevelUpPet {"petId": "cat", "currenciesAfter": [{"currencyTemplateId": "Stars", "amount": 3}]})"});
    cat->level = 3;
    EXPECT_TRUE(act());
    pets.TryLevelUpPet("cat");
    EXPECT_EQ(cat->level, 3) << "it knows everything";
    EXPECT_EQ(cat->mana, 40);
    EXPECT_EQ(cat->xp, 20);
}

TEST_F(PetTest, PotionsAreTakenOnlyWhereTheyHelp) {
    using enum UseManaPotionStatus;
    const auto drink = [&](bool isFree) { return pets.UseManaPotion(*cat, player, isFree); };
    EXPECT_EQ(drink(false), NotEnoughCurrency);
    EXPECT_EQ(drink(true), NoError);
    EXPECT_EQ(cat->mana, 70);
    EXPECT_EQ(drink(true), FreePotionNotAvailable);
    context.playerCurrencyService->TopUpCurrency(*player.coreInfo, Amounts("ManaPotion 3, XPPotion 2"));
    EXPECT_EQ(drink(false), NoError);
    EXPECT_EQ(drink(false), NoError);
    EXPECT_EQ(cat->mana, 100);
    EXPECT_EQ(drink(false), ManaAtMax);
    EXPECT_EQ(Balances(), "ManaPotion 1, XPPotion 2");
    EXPECT_EQ(Heard().size(), 3u);

    EXPECT_EQ(pets.UseXPPotion(*cat, player, true), UseXPPotionStatus::NotEnoughCurrency);
    EXPECT_EQ(pets.UseXPPotion(*cat, player, false), UseXPPotionStatus::NoError);
    EXPECT_EQ(cat->level, 2) << "one level at a time";
    EXPECT_EQ(cat->xp, 150);
    EXPECT_EQ(Balances(), "ManaPotion 1, XPPotion 1, Stars 3");
    const auto heard = Heard();
    ASSERT_EQ(heard.size(), 2u);
    EXPECT_TRUE(heard[0].starts_with("30 UseXpPotion ") && heard[1].starts_with("31 LevelUpPet ")) << heard[0];
    EXPECT_EQ(pets.UseXPPotion(*owl, player, false), UseXPPotionStatus::PetAtMaxLevel);
    EXPECT_TRUE(Heard().empty());

    run.SkipTime(4 * 3600);
    cat->mana = 0;
    EXPECT_EQ(drink(true), NoError) << "the next free one";
    EXPECT_EQ(drink(true), FreePotionNotAvailable);
}

TEST_F(PetTest, ThereIsRoomForSoManyActivePets) {
    const struct {
        const char *add, *remove;  // none to remove: a free place
        bool works;
        const char* active;
    } steps[] = {{"bat", "", false, "cat "},   // locked
                 {"gone", "", false, "cat "},  // no longer known
                 {"owl", "nobody", true, "cat owl "},  {"dog", "", false, "cat owl "},
                 {"dog", "nobody", false, "cat owl "}, {"cat", "owl", false, "cat owl "},
                 {"dog", "cat", true, "dog owl "}};
    for (const auto& [add, remove, works, active] : steps) {
        SCOPED_TRACE(std::string(add) + " for " + remove);
        EXPECT_EQ(*remove ? pets.ReplaceActivePet(player, add, remove) : pets.AddActivePet(player, add), works);
        EXPECT_EQ(Active(), active);
        EXPECT_EQ(Heard().size(), works ? 1u : 0u);
    }
    EXPECT_EQ(player.gameData->inactivePets.size(), 4u);
    EXPECT_FALSE(pets.AvailableActivePetSlots(*player.coreInfo));
    EXPECT_EQ(pets.GetPetId<FixPetTemplate>(), "dog") << "the first that can be had";
    EXPECT_EQ(pets.GetPetId<AttackPetTemplate>(), "");
    EXPECT_FALSE(pets.IsPetActive<AttackPetTemplate>(player));
}

TEST_F(PetTest, NewPetsAndQuestCoins) {
    EXPECT_EQ(pets.CreatePetTO("cat")->mana, 80) << "the first pet leaves room for a potion";
    EXPECT_EQ(pets.CreatePetTO("owl")->mana, 100);
    EXPECT_EQ(pets.GetQuestBonusCoins(Amounts("Stars 900, Standard 1234"), "cat"), 185);
    EXPECT_EQ(pets.GetQuestBonusCoins(Amounts("Stars 900"), "cat"), 0);
    EXPECT_EQ(pets.GetQuestBonusCoins(Amounts("Standard 1234"), "owl"), 0);
    auto received = protobuf::MessageList<PetTO>();
    received.Add(FromJson<PetTO>(R"({"petId": "nobody"})"));
    received.Add(FromJson<PetTO>(R"({"petId": "cat", "level": 1, "mana": 5, "xp": 130})"));
    received.Add(FromJson<PetTO>(R"({"petId": "owl", "level": 1, "mana": 6})"));
    pets.UpdatePets(player, received);
    EXPECT_EQ(protobuf::ToJson(*cat), R"({"petId": "cat", "level": 2, "mana": 5, "xp": 30})");
    EXPECT_EQ(owl->mana, 6);
}

TEST_F(PetTest, ALevelIsReachedWithItsLastPoint) {
    for (const auto& [xp, level] : {std::pair(99, 1), {100, 2}}) {
        cat->xp = xp;
        pets.TryLevelUpPet("cat");
        EXPECT_EQ(cat->level, level) << xp;
    }
    EXPECT_EQ(cat->xp, 0);
}
