#include "game/combat/FightActions.h"

#include <map>

#include "game/combat/FightNotifications.h"
#include "schema/friends.h"
#include "schema/notifications.h"
#include "schema/profiles.h"
#include "schema/progress.h"
#include "tests/model/ActionsTest.h"

namespace {

TEST(RaidDigs, MissesAreWhatTheAnswerLacks) {
    const struct {
        int picks, finds;
        bool lastOneWins;
        size_t misses;
    } cases[] = {{4, 2, false, 2}, {4, 4, false, 0}, {4, 5, false, 0}, {4, 0, false, 4},
                 {4, 3, true, 1},  {4, 0, true, 3},  {0, 2, false, 0}, {0, 2, true, 0}};
    for (const auto& [picks, finds, lastOneWins, misses] : cases) {
        SCOPED_TRACE(std::to_string(picks) + " digs, " + std::to_string(finds) + " finds");
        std::map<int, int> missed;
        for (int i = 0; i < 200; ++i) {
            const std::vector<int> losing = RaidActions::DrawLosingPicks(picks, finds, lastOneWins);
            ASSERT_EQ(losing.size(), misses);
            for (const int pick : losing) ++missed[pick];
        }
        const int mayMiss = lastOneWins ? picks - 1 : picks;
        EXPECT_EQ(missed.size(), misses == 0 ? 0u : static_cast<size_t>(mayMiss)) << "each may be one";
        EXPECT_FALSE(lastOneWins && missed.contains(picks - 1));
    }
}

class SufferedRaids : public ActionsTest {
protected:
    SufferedRaids()
        : ActionsTest(
              R"({"root": {"petsConfig": {"maxMana": 100}},
                        "pets": [{"@RaidProtectionPetTemplate": {"petId": "dog", "manaCostPerUsage": 10, "xpGainPerUsage": 1,
                                                                 "percentageDecreaseOfRaidLosses": 100}}],
                        "petLevelMatrix": [{"petIdAndLevel": "dog-1", "percentageOfBaseValueSkill": 100}]})",
              R"({"playerId": "me", "coreInfo": {"currencies": [{"currencyTemplateId": "Standard", "amount": 500}, {"currencyTemplateId": "Cups", "amount": 9}],
                                     "activePets": [{"petId": "dog", "level": 1, "mana": 15}],
                                     "landProgress": {"landNumber": 1}}, "gameData": {}, "social": {}})") {
        run.Advance(0.1);  // now there is a screen
    }

    void Suffer(const std::string& raid) {
        RaidNotificationListener(context).OnNotificationReceived(*FromJson<ReceivedNotification>(
            R"({"notificationId": "n1", "raidNotificationTO": {"attackerPlayerInfo": {"playerId": "thief"}, "time": 7, )" +
            raid + "}}"));
    }
};

TEST_F(SufferedRaids, TakeNoMoreThanThereIsAndAreReported) {
    Suffer(R"("lostCurrencies": [{"currencyTemplateId": "Standard", "amount": 300},
                                 {"currencyTemplateId": "Cups", "amount": 2}], "usedPets": ["dog", "cat"])");
    EXPECT_EQ(Balances(), "Standard 200, Cups 7");
    EXPECT_EQ(context.player->coreInfo->activePets.Get("dog")->mana, 5);
    ASSERT_EQ(Heard(), std::vector<std::string>{R"(6 ProcessRaid {"notificationId": "n1"})"});
    Suffer(R"("lostCurrencies": [{"currencyTemplateId": "Standard", "amount": 300}], "usedPets": ["dog"])");
    EXPECT_EQ(Balances(), "Standard 0, Cups 7");
    EXPECT_EQ(context.player->coreInfo->activePets.Get("dog")->mana, 5) << "it had not enough";
    Suffer(R"("usedPets": [])");
    const auto& news = context.player->social->recentEvents;
    ASSERT_EQ(news.size(), 3u);
    EXPECT_EQ(news[1].amount, 300);
    EXPECT_EQ(news[2].currencyId, "");
    EXPECT_EQ(news[2].playerInfo->playerId, "thief");
}

}  // namespace
