// Attacks that the player suffers, and pays back; and what the answer to the player's own attack says.
#include "game/combat/FightActions.h"
#include "game/combat/FightNotifications.h"
#include "schema/currency_types.h"
#include "schema/land_progress.h"
#include "schema/pets.h"
#include "schema/profiles.h"
#include "schema/progress.h"
#include "services/StandIns.h"
#include "tests/model/ActionsTest.h"

namespace {

const char* const kConfig = R"({
    "root": {"petsConfig": {"manaGainPerHour": 10, "maxMana": 100, "maxActivePets": 2},
             "attackConfig": {"revengeEventLifetimeHours": 24,
                              "attackLimits": [{"timeLimitMins": 10, "maxAttacksInTimeLimit": 2},
                                               {"timeLimitMins": 60, "maxAttacksInTimeLimit": 5}]}},
    "pets": [{"@BlockAttackPetTemplate": {"petId": "turtle", "manaCostPerUsage": 10}},
             {"@AttackPetTemplate": {"petId": "puffin", "percentageIncreaseToAttackRewards": 20}}],
    "petLevelMatrix": [{"petIdAndLevel": "puffin-1", "percentageOfBaseValueSkill": 100}],
    "lands": [{"id": "quay", "order": 1, "landFeatures": [
        {"id": "inn", "featureOrder": 0, "levels": [{}, {}]}, {"id": "mill", "featureOrder": 1, "levels": [{}, {}]},
        {"id": "well", "featureOrder": 2, "levels": [{}, {}]}]}]})";
const char* const kPlayer = R"({
    "coreInfo": {"activePets": [{"petId": "turtle", "level": 1, "mana": 10}, {"petId": "puffin", "level": 1}],
                 "landProgress": {"landNumber": 1, "featureProgress": [
        {"featureOrderNumber": 0, "levelNumber": 0, "destroyed": true}, {"featureOrderNumber": 1, "levelNumber": 0}]}},
    "gameData": {}, "social": {}, "stats": {}})";

class AttackTest : public ActionsTest {
protected:
    AttackTest() : ActionsTest(kConfig, kPlayer) { run.Advance(0.1); }  // now there is a screen

    int64_t& Balance(CurrencyType type) {
        return context.playerCurrencyService->GetCurrency(*context.player->coreInfo, type)->amount;
    }
    void Receive(const std::string& attack, int64_t time = 1'000'000) {
        auto notification = FromJson<ReceivedNotification>(
            R"({"notificationId": "n", "attackNotificationTO": {"attackerPlayerInfo": {"playerId": "moira"}, )" +
            attack + "}}");
        notification->attackNotificationTO->time = time;
        AttackNotificationListener(context).OnNotificationReceived(*notification);
    }
    std::string Ruins() const {
        std::string ruins;
        for (const LandFeatureProgressTO& built : context.player->coreInfo->landProgress->featureProgress) {
            if (built.destroyed) ruins += std::to_string(built.featureOrderNumber);
        }
        return ruins;
    }
};

}  // namespace

TEST_F(AttackTest, ShieldsAndPetsDefendTheLandOrABuildingBreaks) {
    const struct {
        const char *what, *attack;
        int shields, mana;
        const char* ruins;
        int shieldsLeft;
        const char* news;
    } cases[] = {
        {"the building that was meant", R"("destroyedFeatureIndex": 1)", 0, 10, "01", 0, "Standard 0"},
        {"not begun: the first whole one", R"("destroyedFeatureIndex": 2)", 0, 10, "01", 0, "Standard 0"},
        {"beyond the land: the same", R"("destroyedFeatureIndex": 9)", 0, 10, "01", 0, "Standard 0"},
        {"a shield", R"("destroyedFeatureIndex": 1)", 2, 10, "0", 1, "Shields 1"},
        {"a pet", R"("destroyedFeatureIndex": 1, "usedSuccessfulPets": ["turtle"])", 0, 10, "0", 0, " 0 turtle"},
        {"two pets", R"("usedSuccessfulPets": ["turtle", "puffin"])", 0, 10, "0", 0, " 0 turtle puffin"},
        {"a pet and a shield", R"("usedSuccessfulPets": ["turtle"])", 1, 10, "0", 0, "Shields 1 turtle"},
        {"a pet without mana", R"("destroyedFeatureIndex": 1, "usedSuccessfulPets": ["turtle"])", 0, 9, "01", 0,
         "Standard 0"},
    };
    const Shared<PlayerTO> before = context.player->Clone();
    for (const auto& c : cases) {
        SCOPED_TRACE(c.what);
        context.player->coreInfo = before->coreInfo->Clone();
        context.player->social = before->social->Clone();
        Balance(CurrencyType::Shields) = c.shields;
        PetTO& turtle = *context.player->coreInfo->activePets.Get("turtle");
        turtle.mana = c.mana;
        turtle.lastManaSync = Now();
        Heard();
        Receive(c.attack);
        EXPECT_EQ(Ruins(), c.ruins);
        EXPECT_EQ(Balance(CurrencyType::Shields), c.shieldsLeft);
        const PlayerSocialDataTO& social = *context.player->social;
        ASSERT_EQ(social.recentEvents.size(), 1u);
        const EventInfo& news = social.recentEvents[0];
        std::string told = news.currencyId.str() + " " + std::to_string(news.amount);
        for (const protobuf::Str& petId : news.usedSuccessfulPets) told += " " + petId.str();
        EXPECT_EQ(told, c.news);
        EXPECT_EQ(social.revengePlayers.size(), 1u);
        EXPECT_EQ(Heard(), std::vector<std::string>{R"(5 ProcessAttack {"notificationId": "n"})"});
    }
}

TEST_F(AttackTest, AnEmptyLandCostsNoShield) {
    context.player->coreInfo->landProgress->featureProgress.clear();
    Balance(CurrencyType::Shields) = 2;
    Receive("\"destroyedFeatureIndex\": 1");
    EXPECT_EQ(Balance(CurrencyType::Shields), 2);
}

TEST_F(AttackTest, ACompleteLandHasNoNewsOfDamage) {
    auto& progress = *context.player->coreInfo->landProgress;
    for (int order = 0; order < 3; ++order) {
        LandFeatureProgressTO& built = progress.GetOrCreateLandFeatureProgress(order);
        built.levelNumber = 1;
        built.destroyed = false;
    }
    Receive("\"destroyedFeatureIndex\": 1");
    EXPECT_EQ(Ruins(), "");
    EXPECT_EQ(context.player->social->recentEvents[0].currencyId, "Shields");
}

TEST_F(AttackTest, StrangersAttackOnlySoOften) {
    constexpr int64_t kMinute = 60'000;
    Receive("\"destroyedFeatureIndex\": 1", 100 * kMinute);
    Receive("\"destroyedFeatureIndex\": 1", 101 * kMinute);
    const std::string after = protobuf::ToJson(*context.player);
    Heard();
    Receive("\"destroyedFeatureIndex\": 1", 102 * kMinute);
    EXPECT_EQ(protobuf::ToJson(*context.player), after);
    EXPECT_EQ(Heard().size(), 1u) << "the server waits for it all the same";
    Receive("\"attackInRevenge\": true", 103 * kMinute);
    Receive("\"attackedByFriend\": true", 104 * kMinute);
    EXPECT_EQ(context.player->social->recentAttackedTimes.size(), 4u);
    Receive("\"destroyedFeatureIndex\": 1", 115 * kMinute);
    EXPECT_EQ(context.player->social->recentAttackedTimes.size(), 5u);
    Receive("\"destroyedFeatureIndex\": 1", 130 * kMinute);
    EXPECT_EQ(context.player->social->recentAttackedTimes.size(), 5u) << "an hour has a limit, too";
}

TEST_F(AttackTest, TheRecordKeepsTheLatest) {
    for (int64_t time = 1; time <= 210; ++time) Receive("\"attackInRevenge\": true", time);
    const PlayerSocialDataTO& social = *context.player->social;
    EXPECT_EQ(social.revengePlayers.size(), 200u);
    EXPECT_EQ(social.recentAttackedTimes.back(), 210);
    EXPECT_EQ(social.recentEvents[0].time, 11);
}

TEST_F(AttackTest, AWarrantSettlesAllThatTheAttackerHasDone) {
    Receive("\"attackInRevenge\": true", Now());
    Receive("\"attackInRevenge\": true", Now());
    Shared<EventInfo> news = context.player->social->recentEvents[1].Clone();
    Balance(CurrencyType::RevengeWarrant) = 0;
    ExpectNoChange("without a warrant", [&] { EXPECT_FALSE(RevengeActions::UseWarrant(context, *news)); });
    Balance(CurrencyType::RevengeWarrant) = 2;
    EXPECT_TRUE(RevengeActions::CanBeRevenged(*news, context));
    EXPECT_TRUE(RevengeActions::UseWarrant(context, *news));
    EXPECT_EQ(Balance(CurrencyType::RevengeWarrant), 1);
    EXPECT_EQ(context.player->gameData->revengePlayerId, "moira");
    for (const EventInfo& event : context.player->social->recentEvents) {
        EXPECT_FALSE(RevengeActions::CanBeRevenged(event, context));
    }
    news->time -= 25 * 3'600'000;
    EXPECT_FALSE(RevengeActions::CanBeRevenged(*news, context)) << "too long ago";
}

TEST_F(AttackTest, TheAnswerIsCreditedAndTheScoreSettled) {
    const auto answer = FromJson<RespAttackPlayer>(R"({
        "currenciesWon": [{"currencyTemplateId": "Standard", "amount": 3600}, {"currencyTemplateId": "Gems", "amount": 2}],
        "currenciesLost": [{"currencyTemplateId": "Bait", "amount": 2}],
        "usedPets": [{"petId": "puffin", "level": 1, "xp": 5}, {"petId": "unknown"}],
        "nextRandomPlayer": {"playerInfo": {"playerId": "next"}}})");
    EXPECT_EQ(AttackActions::AmountWon(*answer), 3600);
    EXPECT_EQ(AttackActions::CoinsWonByPets(*answer, 1200, context.Config()), 200);
    for (int i = 0; i < 2; ++i) Receive("\"attackInRevenge\": true", Now());
    auto target = FromJson<PlayerLandInfoTO>(R"({"playerInfo": {"playerId": "moira"}, "landProgress": {
        "landNumber": 1, "featureProgress": [{"featureOrderNumber": 2, "levelNumber": 1}]}})");
    PlayerCoreTO& core = *context.player->coreInfo;
    context.playerCurrencyService->TopUpCurrency(core, "Bait", 5);
    context.player->gameData->revengePlayerId = "moira";
    AttackActions::Credit(context, *answer, {.target = target, .landFeatureId = "well"});
    EXPECT_TRUE(context.player->gameData->revengePlayerId.empty()) << "a warrant is good for one attack";
    EXPECT_EQ(Balance(CurrencyType::Standard), 3600);
    EXPECT_EQ(context.playerCurrencyService->GetTotalAvailableCurrencyAmount(core, "Bait"), 3);
    EXPECT_TRUE(target->landProgress->GetOrCreateLandFeatureProgress(2).destroyed);
    EXPECT_EQ(context.player->social->revengePlayers.size(), 1u) << "of two attacks one is avenged";
    EXPECT_EQ(context.player->social->targetPlayer->playerInfo->playerId, "next");

    const auto raid = FromJson<RespRaidPlayer>(R"({"currenciesWon": [{"currencyTemplateId": "Standard", "amount": 300}],
        "bonusReward": {"currencyTemplateId": "Standard", "amount": 100}})");
    RaidActions::Credit(context, *raid, nullptr);
    EXPECT_EQ(Balance(CurrencyType::Standard), 4000);
}

// Attacked players get a push notification, as their game may be closed; for a double attack only one.
TEST_F(AttackTest, TheOthersAreToldWhenTheServerWantsIt) {
    const auto& push = dynamic_cast<StandInPushNotifications&>(*context.outsideServices->pushNotifications);
    const auto target = FromJson<PlayerLandInfoTO>(
        R"({"playerInfo": {"playerId": "moira", "oneSignalId": "phone"}, "landProgress": {"landNumber": 1}})");
    const auto posts = [&] {
        return std::ranges::count_if(push.Told(), [](const std::string& told) {
            return told.starts_with("Post ") && told.find("phone") != std::string::npos;
        });
    };
    int told = 0;
    for (const bool wanted : {false, true}) {
        auto attack = protobuf::Make<RespAttackPlayer>();
        auto raid = protobuf::Make<RespRaidPlayer>();
        attack->sendPushNotification = raid->sendPushNotification = wanted;
        AttackActions::Credit(context, *attack, {.target = target, .isLast = false});
        EXPECT_EQ(posts(), told);
        AttackActions::Credit(context, *attack, {.target = target});
        EXPECT_EQ(posts(), told += wanted);
        RaidActions::Credit(context, *raid, target.get());
        EXPECT_EQ(posts(), told += wanted);
    }
}
