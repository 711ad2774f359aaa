#include "../Checks.h"
#include "schema/daily.h"
#include "schema/model_types.h"

CONFIG_CHECK(Achievements) {
    for (const AchievementSetTemplate& set : config.achievementSets) {
        At("achievementSets", set.achivementSetId);
        Need(set.statType != StatType::Unknown || !set.currencyTemplateIdInsteadOfStatType.empty(),
             "counts nothing: set statType or currencyTemplateIdInsteadOfStatType");
        Need(!set.achievements.empty(), "has no achievements");
        NeedSprite("Awards", set.achivementSetId);
        int32_t last = 0;
        for (const AchievementInfo& tier : set.achievements) {
            Need(tier.requiredStatCount > last, "needs achievements with ascending requiredStatCount");
            Need(!tier.rewards.empty() && tier.rewards[0].currencyTemplateId == "Energy",
                 "needs Energy as the first reward for " + std::to_string(tier.requiredStatCount) +
                     ": its row shows that");
            last = tier.requiredStatCount;
        }
    }
}
