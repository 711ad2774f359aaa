#include "Economy.h"
#include "codec/Codec.h"
#include "schema/daily.h"
#include "schema/model_types.h"

void AddAwards(Economy& economy, const Json& form) {
    const Json& rewards = form.at("rewards");
    ForEach(form.at("awards"), [&](const std::string& id, const Json& counts) {
        AchievementSetTemplate& set =
            AddRow(economy.config.achievementSets, &AchievementSetTemplate::achivementSetId, id);
        if (const auto counted = protobuf::Parse<StatType>(id)) {
            set.statType = *counted;
        } else {
            set.currencyTemplateIdInsteadOfStatType = id;
        }
        for (size_t i = 0; i < counts.size(); ++i) {
            Fill(set.achievements.Add(), {{"requiredStatCount", counts[i]}, {"rewards", rewards.at(i)}});
        }
    });
}
