// The event in which friends hug one another. The record's level is the number of hugs that were accepted.
#include <algorithm>

#include "model/MetaGame.h"
#include "schema/progress.h"

namespace {

class HugsRules final : public MetaGameOf<FriendMessageMetaGameTemplate> {
public:
    using MetaGameOf::MetaGameOf;
    std::string_view GetAssociatedCurrencyID() const override { return {}; }
    bool IsComplete(const PlayerTO& player) const override {
        const MetaGameProgress* progress = player.coreInfo->metaGameProgress.Find(event.id);
        return progress && std::ranges::all_of(event.rewardInfo, [&](const RewardInfo& tier) {
                   return progress->lastClaimedLevel >= tier.requiredAmount;
               });
    }
    Levels GetAllRewards() const override {
        Levels levels;
        for (const RewardInfo& tier : event.rewardInfo) {
            MetaGameReward& level = levels.Ensure(static_cast<int32_t>(levels.size()) + 1, &MetaGameReward::level);
            level.progressAmountCost = tier.requiredAmount;
            level.rewardkeys = tier.rewardKeys;
        }
        return levels;
    }
    MetaButtonProgressValues GetButtonProgressValue(const PlayerTO&, const MetaGameProgress& progress) const override {
        const int32_t hugs = progress.lastClaimedLevel;
        if (hugs < 1) return {};
        int32_t reached = 0, reachedAmount = 0;
        for (size_t i = 0; i < event.rewardInfo.size(); ++i) {
            if (event.rewardInfo[i].requiredAmount > hugs) continue;
            reached = static_cast<int32_t>(i) + 1;
            reachedAmount = event.rewardInfo[i].requiredAmount;
        }
        const size_t next = static_cast<size_t>(reached);
        if (next == event.rewardInfo.size()) return {1, 1, 0, reached};
        return {hugs - reachedAmount, static_cast<float>(event.rewardInfo[next].requiredAmount - reachedAmount), 0,
                reached};
    }
};

}  // namespace
META_GAME(HugsRules)
