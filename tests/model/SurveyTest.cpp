#include "analytics/AnalyticsHelper.h"
#include "analytics/PlayerSurvey.h"
#include "engine/device/System.h"
#include "model/PlayerCurrencyService.h"
#include "schema/currency_types.h"
#include "schema/land_progress.h"
#include "tests/model/ActionsTest.h"

namespace {

constexpr double kDay = 86'400;

// Surveys begin on land 3, on day 2 and 7 from then on.
constexpr const char* kConfig = R"({"root": {"surveyConfig": {"unlockLevel": 3, "endTime": 99999999999999, "surveys": [
        {"surveyId": "second", "triggerDay": 2, "externalUrl": "https://example.com/a?b=c"},
        {"surveyId": "busy", "triggerDay": 7, "externalUrl": "https://example.com/d",
         "andConditions": [{"conditionId": "mergeAmount", "conditionCriteria": 2},
                           {"conditionId": "buildAmount", "conditionCriteria": 1}]},
        {"surveyId": "rich", "triggerDay": 7, "externalUrl": "https://example.com/e",
         "orConditions": [{"conditionId": "starAmount", "conditionCriteria": 500},
                          {"conditionId": "mergeAmount", "conditionCriteria": 99}]},
        {"surveyId": "last", "triggerDay": 30, "orConditions": [{"conditionId": "starAmount", "conditionCriteria": 999}]}]}},
    "currencies": [{"id": "Stars", "currencyType": "Stars"}]})";

struct SurveyTest : ActionsTest {
    SurveyTest()
        : ActionsTest(kConfig, R"({"playerId": "me & you", "coreInfo": {"landProgress": {"landNumber": 2}},
                                 "gameData": {"playerSettings": {}}, "stats": {}})") {
        run.SetOwnClock();
        context.player->stats->installTime = Now();
        Survey().onChecked.Add(Unowned([this](bool due) { isDue = due; }));
        System::SetOpener([this](const std::string& address) {
            opened = address;
            return true;
        });
    }
    ~SurveyTest() override { System::SetOpener({}); }
    PlayerSurvey& Survey() { return context.analyticsHelper->survey(); }
    bool IsDue(bool merged = false, bool built = false) {
        context.analyticsHelper->SurveyCheckShowButton(merged, built);
        return isDue;
    }
    void ReachSurveysAfter(int days) {
        run.SkipTime(days * kDay);
        context.player->coreInfo->landProgress->landNumber = 3;
        Survey().CheckUnlockSurvey();
    }
    bool isDue = false;
    std::string opened;
};

TEST_F(SurveyTest, DaysCountFromTheLandOnWhichSurveysBegin) {
    std::string due;
    ReachSurveysAfter(4);
    for (int day = 1; day <= 6; ++day, run.SkipTime(kDay)) due += IsDue() ? 'x' : '-';
    EXPECT_EQ(due, "-x----");
}

TEST_F(SurveyTest, WhatADayMustHaveBrought) {
    ReachSurveysAfter(1);
    run.SkipTime(5 * kDay);
    EXPECT_FALSE(IsDue(true, false));
    run.SkipTime(kDay);
    EXPECT_FALSE(IsDue(true, true)) << "yesterday's merge does not count";
    EXPECT_TRUE(IsDue(true, false));
    EXPECT_EQ(Survey().GetNextSurveyKey(), "busy");
    PlayerCurrencyService().TopUpCurrency(*context.player->coreInfo, CurrencyType::Stars, 500);
    Survey().SaveLocalStatWhenExit();
    Survey().SurveyInit();  // as after a restart
    EXPECT_TRUE(IsDue());
    Survey().ShowSurvey();
    EXPECT_EQ(Survey().GetNextSurveyKey(), "rich");
    Survey().ShowSurvey();
    EXPECT_FALSE(isDue);
}

TEST_F(SurveyTest, ItsPageLearnsWhoAnswersAndIsOpenedOnce) {
    ReachSurveysAfter(1);
    run.SkipTime(kDay);
    ASSERT_TRUE(IsDue());
    Survey().ShowSurvey();
    EXPECT_EQ(opened,
              "https://example.com/a?b=c&star=0&land=3&complete_quest=0&account_id=me%20%26%20you"
              "&belong_to_tribe=False&played_time=172800");
    EXPECT_FALSE(isDue);
    EXPECT_FALSE(IsDue());
}

}  // namespace
