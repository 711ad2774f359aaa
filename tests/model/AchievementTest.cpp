#include "game/daily/AchievementActions.h"

#include "analytics/AnalyticsHelper.h"
#include "offline/Audits.h"
#include "schema/progress.h"
#include "schema/progress_audits.h"
#include "tests/model/ActionsTest.h"

namespace {

constexpr const char* kConfig = R"({"root": {"surveyConfig": {"disable": true}},
    "currencies": [{"id": "Energy", "currencyType": "Energy"}, {"id": "Premium", "currencyType": "Premium"}],
    "achievementSets": [
        {"achivementSetId": "Build", "statType": "Build", "achievements": [
            {"requiredStatCount": 10, "rewards": [{"currencyTemplateId": "Energy", "amount": 5}]},
            {"requiredStatCount": 50, "rewards": [{"currencyTemplateId": "Energy", "amount": 7},
                                                  {"currencyTemplateId": "Premium", "amount": 2}]},
            {"requiredStatCount": 200}]},
        {"achivementSetId": "Nothing", "achievements": [{"requiredStatCount": 1}]},
        {"achivementSetId": "Premium", "currencyTemplateIdInsteadOfStatType": "Premium",
         "achievements": [{"requiredStatCount": 3}]}]})";

struct AchievementTest : ActionsTest {
    AchievementTest()
        : ActionsTest(kConfig,
                      R"({"coreInfo": {"landProgress": {"landNumber": 1}, "stats": [{"statId": "Build", "count": 60}],
                                              "currencies": [{"currencyTemplateId": "Premium", "amount": 1}]},
                                 "gameData": {"playerSettings": {}}, "stats": {}})") {}
    bool Claim(const char* id) {
        return AchievementActions::Claim(context, *context.Config().achievementSets.Find(id));
    }
    // What a server makes of an audit, with a record of its own.
    void Tell(PlayerTO& serversRecord, const std::string& heard) {
        OfflineMemory memory;
        OfflineGame game{context.Config(), serversRecord, memory, Now(), false};
        const auto audit = FromJson<CompleteAchievementAudit>(heard.substr(heard.find('{')));
        TakeAudit(GameAuditChangeType::CompleteAchievement, *audit, game);
    }
    int Claimable() { return AchievementActions::CountCompletedAchievements(context); }
};

TEST_F(AchievementTest, EachReachedAwardIsPaidOnceAndInOrder) {
    Shared<PlayerTO> serversRecord = context.player->Clone();
    EXPECT_EQ(Claimable(), 1) << "sets, not awards";
    EXPECT_TRUE(Claim("Build"));
    EXPECT_EQ(Balances(), "Premium 1, Energy 5");
    EXPECT_EQ(Claimable(), 1);
    EXPECT_TRUE(Claim("Build"));
    EXPECT_EQ(Balances(), "Premium 3, Energy 12");
    EXPECT_EQ(Claimable(), 1) << "the gems of the last one count for the set of gems";
    const auto heard = Heard();
    ASSERT_EQ(heard.size(), 2u);
    EXPECT_EQ(
        heard[1],
        R"(7 CompleteAchievement {"achievementSetId": "Build", )"
        R"("achievementSetProgressBefore": {"achievementSetId": "Build", "completedAchievements": 1}, )"
        R"("achievementSetProgressAfter": {"achievementSetId": "Build", "completedAchievements": 2}, )"
        R"("currenciesBefore": [{"currencyTemplateId": "Premium", "amount": 1}, {"currencyTemplateId": "Energy", "amount": 5}], )"
        R"("currenciesAfter": [{"currencyTemplateId": "Premium", "amount": 3}, {"currencyTemplateId": "Energy", "amount": 12}]})");
    for (const std::string& audit : heard) Tell(*serversRecord, audit);
    EXPECT_EQ(TextOf(serversRecord->coreInfo->currencies), Balances());
    EXPECT_EQ(serversRecord->gameData->achievementSetProgress.Find("Build")->completedAchievements, 2);
    ExpectNoChange("60 of 200", [this] { EXPECT_FALSE(Claim("Build")); });
    ExpectNoChange("counts nothing", [this] { EXPECT_FALSE(Claim("Nothing")); });
}

}  // namespace
