#include "analytics/PlayerSurvey.h"

#include "app/DeviceRecords.h"
#include "app/GameLogger.h"
#include "app/GlobalContext.h"
#include "app/ServerTime.h"
#include "config/GameConfig.h"
#include "engine/core/Contains.h"
#include "engine/core/Milliseconds.h"
#include "engine/device/Log.h"
#include "engine/device/System.h"
#include "engine/net/Http.h"
#include "model/PlayerCurrencyService.h"
#include "model/PlayerService.h"
#include "schema/config.h"
#include "schema/currency_types.h"
#include "schema/land_progress.h"
#include "schema/tribe.h"

static constexpr const char* kFile = "localStat.bytes";

const SurveyConfig& PlayerSurvey::Settings() const {
    return *globalContext.Config().root->surveyConfig;
}
bool PlayerSurvey::IsSurveyUnlock() const {
    const PlayerTO& player = *globalContext.player;
    return !Settings().disable && player.coreInfo->landProgress->landNumber >= Settings().unlockLevel;
}

// ---- The days

int32_t PlayerSurvey::CurrentDaySinceInstall() const {
    const PlayerTO& player = *globalContext.player;
    const int64_t since = globalContext.serverTime->NowMs() - player.stats->installTime;
    return static_cast<int32_t>(since / DayMS) + 1;
}

void PlayerSurvey::SurveyInit() {
    if (!IsSurveyUnlock()) return;
    installDayToSurveyList.clear();
    for (const Survey& survey : Settings().surveys) {
        installDayToSurveyList[survey.triggerDay].push_back(survey.surveyId.str());
    }
    localStatTo = DeviceRecords::Read<LocalStatTO>(kFile);
    localStatTo.Ensure();
    UpdateLocalStat(0, 0);
}

// Surveys that begin on the first land count their days from the installation.
void PlayerSurvey::CheckUnlockSurvey() {
    localStatTo.Ensure();
    if (!IsSurveyUnlock() || Settings().unlockLevel <= 1 || localStatTo->unlockSurveyDay > 1) return;
    GameLogger::Debug("Survey: The survey is unlocked will track the local state of merge and build.");
    SurveyInit();
    localStatTo->unlockSurveyDay = CurrentDaySinceInstall();
}

void PlayerSurvey::UpdateLocalStat(int32_t mergeInc, int32_t buildInc) {
    const int32_t today = CurrentDaySinceInstall();
    if (localStatTo->day != today) {
        localStatTo->day = today;
        ++localStatTo->loginDays;
        localStatTo->dailyStats.Clear();
    }
    IncreaseDaily(StatType::Merge, mergeInc);
    IncreaseDaily(StatType::Build, buildInc);
}
void PlayerSurvey::IncreaseDaily(StatType type, int32_t amount) {
    if (amount > 0) localStatTo->dailyStats.Ensure(protobuf::NameOf(type), &StatCount::statId).count += amount;
}

void PlayerSurvey::SaveLocalStatWhenExit() {
    if (!IsSurveyUnlock()) return;
    if (!localStatTo) CheckUnlockSurvey();
    DeviceRecords::Write(kFile, *localStatTo, "LocalStat Exit Time");
}

// ---- What is due

void PlayerSurvey::SurveyCheckShowButton(bool isMergeTrigger, bool isBuildTrigger) {
    onChecked(ShouldShowSurvey(isMergeTrigger, isBuildTrigger));
}

bool PlayerSurvey::ShouldShowSurvey(bool isMergeTrigger, bool isBuildTrigger) {
    if (!IsSurveyUnlock() || !localStatTo) return false;
    const int32_t today = CurrentDaySinceInstall();
    const int32_t surveyMaxDay = installDayToSurveyList.empty() ? 0 : installDayToSurveyList.rbegin()->first;
    const int64_t now = globalContext.serverTime->NowMs();
    if (today > surveyMaxDay || now < Settings().startTime || now > Settings().endTime) return false;
    if (isMergeTrigger || isBuildTrigger) UpdateLocalStat(isMergeTrigger ? 1 : 0, isBuildTrigger ? 1 : 0);

    const auto due = installDayToSurveyList.find(today - localStatTo->unlockSurveyDay + 1);
    if (due == installDayToSurveyList.end()) return false;
    std::vector<std::string> open;
    for (const std::string& id : due->second) {
        const Survey* survey = Settings().surveys.Find(id);
        if (survey && IsMet(*survey)) open.push_back(id);
    }
    if (open.empty()) return false;
    const PlayerTO& player = *globalContext.player;
    std::erase_if(open, [&](const std::string& id) { return Contains(player.stats->completedSurvey, id); });
    surveyQueue = std::move(open);
    return !surveyQueue.empty();
}

bool PlayerSurvey::IsMet(const Survey& survey) const {
    const auto isMet = [this](const SurveyCondition& condition) { return IsMet(condition); };
    const auto& any = survey.orConditions;
    const auto& all = survey.andConditions;
    return (any.empty() || std::any_of(any.begin(), any.end(), isMet)) && std::all_of(all.begin(), all.end(), isMet);
}
bool PlayerSurvey::IsMet(const SurveyCondition& condition) const {
    const auto today = [this](StatType type) { return PlayerService::GetStatAmount(type, localStatTo->dailyStats); };
    if (condition.conditionId == "mergeAmount") return today(StatType::Merge) >= condition.conditionCriteria;
    if (condition.conditionId == "buildAmount") return today(StatType::Build) >= condition.conditionCriteria;
    if (condition.conditionId == "starAmount") return Stars() >= condition.conditionCriteria;
    return true;
}
int64_t PlayerSurvey::Stars() const {
    return globalContext.playerCurrencyService->GetTotalAvailableCurrencyAmount(*globalContext.player->coreInfo,
                                                                                CurrencyType::Stars);
}

// ---- The page

void PlayerSurvey::ShowSurvey() {
    const Survey* survey = Settings().surveys.Find(GetNextSurveyKey());
    if (!survey || survey->externalUrl.empty()) {
        if (!survey || survey->collectorHash.empty()) Log::Write(Log::Info, "Cannot get survey hash");
        return;
    }
    const bool hasParameters = survey->externalUrl.view().find('?') != std::string::npos;
    const std::string address = survey->externalUrl.str() + (hasParameters ? "&" : "?") + GetSurveyParameters();
    Log::Write(Log::Info, "Survey open external link: " + address);
    if (!System::OpenAddress(address)) {  // the player may try again
        GameLogger::Error(GameLogger::GeneralError, "Failed to show survey: its page cannot be opened");
        return;
    }
    globalContext.player->stats.Ensure().completedSurvey.push_back(survey->surveyId);
    SurveyCheckShowButton(false, false);
}

std::string PlayerSurvey::GetSurveyParameters() const {
    const PlayerTO& player = *globalContext.player;
    const PlayerCoreTO& core = *player.coreInfo;
    const bool isInTribe = !core.playerTribeInfo->tribeId.empty();
    const int64_t playedMs = globalContext.serverTime->NowMs() - player.stats->installTime;
    return Http::Query({
        {"star", std::to_string(Stars())},
        {"land", std::to_string(core.landProgress->landNumber)},
        {"complete_quest", std::to_string(PlayerService::GetStatAmount(StatType::CompleteQuests, player))},
        {"account_id", player.playerId.str()},
        {"belong_to_tribe", isInTribe ? "True" : "False"},
        {"played_time", std::to_string(playedMs / 1000)},
    });
}
