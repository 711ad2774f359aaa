// Attacks and raids as the offline server decides them, many of each.
#include <set>

#include "model/MetaGameService.h"
#include "offline/InventedPlayers.h"
#include "offline/NextResults.h"
#include "schema/combat_requests.h"
#include "schema/currency_types.h"
#include "schema/device_files.h"
#include "schema/friends.h"
#include "schema/items.h"
#include "schema/land_progress.h"
#include "schema/model_types.h"
#include "schema/progress.h"
#include "tests/model/OfflineAnswers.h"

namespace {

const char* const kConfig = R"({
    "root": {"petsConfig": {"maxMana": 100},
             "raidConfig": {"numberOfSuccessfulPicksWeights": [0, 0, 1, 1, 1], "perfectRewardsPercentageIncrease": 25},
             "newPlayerConfig": {"tutorialAttackAndStealInfo": [{"landNumber": 3}], "tutorialSlotResults": [{}]}},
    "lands": [{"order": 1, "landFeatures": [{"featureOrder": 0, "levels": [{}, {}, {}]}]}, {"order": 2, "landFeatures": [{"featureOrder": 0, "levels": [{}, {}, {}]}]}],
    "itemLevels": [{"groupIdAndLevel": "crateInitMeta-1"}],
    "metaGames": [{"@StandardIdleMetaGameTemplate": {"id": "hands", "schedule": {"availableDaysOfWeek": [1, 2, 3, 4, 5, 6, 7]}, "rewards": [{"level": 1}],
        "additionalRewardsForNewGameState": [{"gameState": "Attack", "itemRewards": [{"groupIdAndLevel": "nuts-1", "amount": 2}]}]}},
        {"@TournamentMetaGameTemplate": {"id": "cup", "associatedCurrency": "Balls", "schedule": {"startTime": "14/11/2023 00:00:00", "endTime": "14/11/2023 22:13:10"},
        "additionalRewardsForNewGameState": [{"gameState": "Attack", "rewards": [{"currencyTemplateId": "Balls", "amount": 2}]}]}}],
    "pets": [{"@AttackPetTemplate": {"petId": "puffin", "manaCostPerUsage": 30, "xpGainPerUsage": 5, "percentageIncreaseToAttackRewards": 40}},
             {"@PierceShieldPetTemplate": {"petId": "narwhal", "manaCostPerUsage": 10, "percentageChanceToPierceShield": 100}},
             {"@BlockAttackPetTemplate": {"petId": "turtle"}}],
    "petLevelMatrix": [{"petIdAndLevel": "puffin-1", "percentageOfBaseValueSkill": 50}, {"petIdAndLevel": "narwhal-1", "percentageOfBaseValueSkill": 100}]})";
const char* const kPlayer =
    R"({"coreInfo": {"timeStartMetaGames": 1, "landProgress": {"landNumber": 5}}, "gameData": {"usedTutorialSlotResults": 1}, "social": {}})";

class OfflineFights : public OfflineAnswers {
protected:
    OfflineFights() : OfflineAnswers(kConfig, kPlayer) {}
    Shared<RespAttackPlayer> Attack(int bet = 1) {
        if (player->gameData->gameState == GameState::Base) player->gameData->gameState = GameState::Attack;
        memory.Of<LastingServerMemory>().fightBet = bet;
        return Ask<RespAttackPlayer>(GameRequestType::AttackPlayer, ReqAttackPlayer());
    }
    void AddPet(const char* id) {
        protobuf::MergeFromJson(
            *player,
            std::string(R"({"coreInfo": {"activePets": [{"level": 1, "mana": 100, "petId": ")") + id + "\"}]}}");
    }
    int64_t Coins() {
        return PlayerCurrencyService().GetTotalAvailableCurrencyAmount(*player->coreInfo, CurrencyType::Standard);
    }
};

TEST_F(OfflineFights, AttacksPayByTheBetAlsoWhenTheyAreStopped) {
    int blocked = 0;
    for (int i = 0; i < 300; ++i) {
        const std::string before = std::as_const(*player).social->targetPlayer->playerInfo->playerName.str();
        const auto attack = Attack(3);
        ASSERT_EQ(TextOf(attack->currenciesWon), "Standard 120000");
        ASSERT_EQ(attack->rewardCrates[0].generatorInfo->generatorOutputs.size(), 6u);
        blocked += attack->attackBlockedByShield;
        ASSERT_EQ(player->social->targetPlayer->playerInfo->playerId, attack->nextRandomPlayer->playerInfo->playerId);
        ASSERT_NE(player->social->targetPlayer->playerInfo->playerName, before) << "seems to be back at once";
    }
    EXPECT_NEAR(blocked, 133, 30) << "by a shield or by a pet";
    EXPECT_EQ(Coins(), 300 * 120'000);
    EXPECT_EQ(Count(StatType::CollectCoins), Coins());
    EXPECT_EQ(Count(StatType::Attack), 300);
}

TEST_F(OfflineFights, AnEventThatIsWonToTheEndGivesNoItems) {
    MetaGameProgress& run =
        MetaGameService::GetMetaGameProgress(*player, *config->GetMetaGameById("hands"), *config, kNowMs);
    EXPECT_EQ(Attack()->rewardCrates.size(), 1u);
    run.lastClaimedLevel = 1;
    EXPECT_EQ(Attack()->rewardCrates.size(), 0u);
}

TEST_F(OfflineFights, TheFirstTargetIsOnTheScriptedLand) {
    for (int i = 0; i < 20; ++i) {
        const auto target = CreateRandomTarget(*config, *player, kNowMs);
        EXPECT_EQ(target->landProgress->landNumber, 2);
        for (const LandFeatureProgressTO& feature : target->landProgress->featureProgress)
            EXPECT_FALSE(feature.destroyed);
    }
}

TEST_F(OfflineFights, WhoIsJustLearningToAttackIsNotStopped) {
    player->gameData->usedTutorialSlotResults = 0;
    for (int i = 0; i < 30; ++i) ASSERT_FALSE(Attack()->attackBlockedByShield);
}

TEST_F(OfflineFights, PetsHelpWhileTheyHaveMana) {
    AddPet("puffin");
    for (int use = 1; use <= 4; ++use) {
        const auto attack = Attack();
        ASSERT_EQ(attack->usedPets.size(), use <= 3 ? 1u : 0u) << use;
        const bool isHelped = use <= 3 && !attack->attackBlockedByShield;
        EXPECT_EQ(attack->currenciesWon[0].amount, isHelped ? 48'000 : 40'000) << use;
    }
    EXPECT_EQ(player->coreInfo->activePets.Find("puffin")->mana, 10);
    EXPECT_EQ(player->coreInfo->activePets.Find("puffin")->xp, 15);
}

TEST_F(OfflineFights, APetThatPiercesShieldsIsUsedOnlyOnThem) {
    protobuf::MergeFromJson(*config, R"({"metaGames": [{"@TravelPassMetaGameTemplate": {
        "id": "pass", "associatedCurrency": "Stamps", "seasonLengthInDays": 28, "activeMonths": [1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12],
        "progressivePointsRewardForBlockedAttack": 1,
        "additionalRewardsForNewGameState": [{"gameState": "Attack", "progressivePoints": 5},
          {"gameState": "DoubleAttackOne", "progressivePoints": 10}]}}]})");
    player->coreInfo->timeStartTravelPass = kNowMs - 1000;
    AddPet("narwhal");
    for (int i = 0; i < 40; ++i) {
        const int32_t mana = player->coreInfo->activePets.Find("narwhal")->mana;
        if (i == 20) player->gameData->gameState = GameState::DoubleAttackOne;  // this attack and the next one
        const auto attack = Attack();
        EXPECT_TRUE(mana < 10 || !attack->attackBlockedByShield);
        EXPECT_EQ(AmountOf(attack->currenciesWon, "Stamps"), attack->attackBlockedByShield ? 1 : 5);
        EXPECT_EQ(player->coreInfo->activePets.Find("narwhal")->mana,
                  mana - 10 * static_cast<int>(attack->usedPets.size()));
    }
}

TEST_F(OfflineFights, ADoubleAttackIsOverAfterTheSecond) {
    player->gameData->gameState = GameState::DoubleAttackOne;
    Attack(3);
    EXPECT_EQ(player->gameData->gameState, GameState::DoubleAttackTwo);
    EXPECT_EQ(memory.Of<LastingServerMemory>().fightBet, 3);  // the second shot pays by it, too
    Attack();
    EXPECT_EQ(player->gameData->gameState, GameState::Base);
    EXPECT_EQ(Count(StatType::DoubleAttack), 1);
}

TEST_F(OfflineFights, OnlyAPerfectRaidBringsMore) {
    std::set<size_t> finds;
    for (int i = 0; i < 60; ++i) {
        const int64_t before = Coins();
        player->gameData->gameState = GameState::Steal;
        const auto raid = Ask<RespRaidPlayer>(GameRequestType::Raid, ReqRaidPlayer());
        const int64_t found = static_cast<int64_t>(raid->currenciesWon.size());
        finds.insert(raid->currenciesWon.size());
        EXPECT_EQ(raid->bonusReward ? raid->bonusReward->amount : 0, found == 4 ? 100'000 : 0);
        EXPECT_EQ(Coins(), before + found * 100'000 + (found == 4 ? 100'000 : 0));
        EXPECT_EQ(Count(StatType::CollectCoins), Coins());
    }
    EXPECT_EQ(finds, (std::set<size_t>{2, 3, 4}));
}

}  // namespace
