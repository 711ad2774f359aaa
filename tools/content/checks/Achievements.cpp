#include "../Checks.h"
#include "schema/currency_types.h"
#include "schema/daily.h"
#include "schema/model_types.h"

CONFIG_CHECK(Achievements) {
    const auto isCard = [](const CurrencyTemplate& currency) { return currency.currencyType == CurrencyType::Cards; };
    const std::map<StatType, size_t> there = {
        {StatType::CompleteDestination, config.lands.size()},
        {StatType::CollectCard, std::ranges::count_if(config.currencies, isCard)}};
    for (const AchievementSetTemplate& set : config.achievementSets) {
        At("achievementSets", set.achivementSetId);
        Need(set.statType != StatType::Unknown || !set.currencyTemplateIdInsteadOfStatType.empty(),
             "counts nothing: set statType or currencyTemplateIdInsteadOfStatType");
        Need(!set.achievements.empty(), "has no achievements");
        NeedSprite("Awards", set.achivementSetId);
        for (const AchievementInfo& tier : set.achievements) {
            Need(tier.requiredStatCount > 0, "needs a requiredStatCount above 0");
            const auto most = there.find(set.statType);
            Need(most == there.end() || tier.requiredStatCount <= static_cast<int>(most->second),
                 "asks for " + std::to_string(tier.requiredStatCount) + ", but there are only " +
                     std::to_string(most == there.end() ? 0 : most->second));
            Need(!tier.rewards.empty() && tier.rewards[0].currencyTemplateId == "Energy",
                 "needs Energy as the first reward for " + std::to_string(tier.requiredStatCount) +
                     ": its row shows that");
        }
    }
}
