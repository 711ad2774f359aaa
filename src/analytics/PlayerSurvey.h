// Invites players to answer questions on a web page: which questions are due, and on which day, is decided on this
// device. The days count from the land on which surveys begin, and a survey may wait for merges, buildings or stars of
// that day. The day's counts lie in a device file of their own.
//
//     globalContext->analyticsHelper->survey().onChecked.Add<&SurveyOpener::ShowButton>(this);
#pragma once

#include <map>
#include <string>
#include <vector>

#include "engine/core/Callback.h"
#include "schema/device_files.h"
#include "schema/forward/model_types.h"
#include "schema/reminders.h"

class GlobalContext;

class PlayerSurvey {
public:
    explicit PlayerSurvey(GlobalContext& context) : globalContext(context) {}

    Event<bool> onChecked;  // whether one is due now

    void SurveyInit();         // once there is a player
    void CheckUnlockSurvey();  // after each move to another land
    void SurveyCheckShowButton(bool isMergeTrigger, bool isBuildTrigger);
    std::string GetNextSurveyKey() const { return surveyQueue.empty() ? "" : surveyQueue.front(); }  // empty: none
    void ShowSurvey();  // opens its page; from then on it counts as answered. Who answers is paid by the server.
    void SaveLocalStatWhenExit();

private:
    const SurveyConfig& Settings() const;
    bool IsSurveyUnlock() const;
    bool ShouldShowSurvey(bool isMergeTrigger, bool isBuildTrigger);
    bool IsMet(const Survey& survey) const;
    bool IsMet(const SurveyCondition& condition) const;
    int32_t CurrentDaySinceInstall() const;  // 1: the first 24 hours
    void UpdateLocalStat(int32_t mergeInc, int32_t buildInc);
    void IncreaseDaily(StatType type, int32_t amount);
    int64_t Stars() const;
    std::string GetSurveyParameters() const;

    GlobalContext& globalContext;
    std::map<int32_t, std::vector<std::string>> installDayToSurveyList;
    std::vector<std::string> surveyQueue;
    Shared<LocalStatTO> localStatTo;  // empty until surveys begin
};
