#include "game/daily/AchievementActions.h"

#include "analytics/AnalyticsHelper.h"
#include "app/GlobalContext.h"
#include "config/GameConfig.h"
#include "net/AuditChange.h"
#include "net/AuditedCurrencies.h"
#include "net/Enact.h"
#include "schema/progress.h"
#include "schema/progress_audits.h"

namespace {

Shared<AchievementSetProgress> ProgressOf(const PlayerGameDataTO& gameData, const protobuf::Str& setId) {  // a copy
    if (const AchievementSetProgress* known = gameData.achievementSetProgress.Find(setId)) return known->Clone();
    auto first = protobuf::Make<AchievementSetProgress>();
    first->achievementSetId = setId;
    return first;
}

}  // namespace

const AchievementInfo* AchievementActions::CurrentAchievement(const AchievementSetTemplate& set,
                                                              const PlayerGameDataTO& gameData) {
    const AchievementSetProgress* progress = gameData.achievementSetProgress.Find(set.achivementSetId);
    const int32_t claimed = progress ? progress->completedAchievements : 0;
    const bool isThere = claimed >= 0 && claimed < static_cast<int32_t>(set.achievements.size());
    return isThere ? &set.achievements[claimed] : nullptr;
}

bool AchievementActions::CanClaim(GlobalContext& context, const AchievementSetTemplate& set) {
    const AchievementInfo* next = CurrentAchievement(set, *context.player->gameData);
    return next && set.GetAmountCollectedForAchievement(*context.player->coreInfo) >= next->requiredStatCount;
}
int AchievementActions::CountCompletedAchievements(GlobalContext& context) {
    const auto& sets = context.Config().achievementSets;
    return static_cast<int>(std::count_if(sets.begin(), sets.end(),
                                          [&](const AchievementSetTemplate& set) { return CanClaim(context, set); }));
}

bool AchievementActions::Claim(GlobalContext& context, const AchievementSetTemplate& set) {
    if (!CanClaim(context, set)) return false;
    PlayerTO& player = *context.player;
    const CurrencyList rewards = CurrentAchievement(set, *player.gameData)->rewards;
    const Shared<AchievementSetProgress> progress = ProgressOf(*player.gameData, set.achivementSetId);
    const auto change = std::make_shared<CompleteAchievementAuditChange>();
    change->audit.achievementSetId = set.achivementSetId;
    change->audit.achievementSetProgressBefore = progress;
    change->audit.achievementSetProgressAfter = progress->Clone();
    ++change->audit.achievementSetProgressAfter->completedAchievements;
    const AuditedCurrencies currencies(player.coreInfo->currencies);
    context.playerCurrencyService->TopUpCurrency(*player.coreInfo, rewards);
    Enact(context, change, currencies);

    context.analyticsHelper->LogCompleteAchievement(set.achivementSetId, progress->completedAchievements + 1);
    context.analyticsHelper->LogGainCurrency("Achievement", rewards);
    context.analyticsHelper->LogRewardReceived("achievement", set.achivementSetId, rewards);
    return true;
}
