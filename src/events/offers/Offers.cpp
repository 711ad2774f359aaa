#include "model/MetaGame.h"
#include "schema/progress.h"

namespace {

class Ladder final : public MetaGameOf<LadderMetaGameTemplate> {
public:
    using MetaGameOf::MetaGameOf;
    bool IsButtonPlacedOnTheRightSide() const override { return false; }
};

// Merges fill it; the player buys what is in it.
class PiggyBank final : public MetaGameOf<PiggyBankMetaGameTemplate> {
public:
    using MetaGameOf::MetaGameOf;
    std::string_view GetAssociatedCurrencyID() const override { return {}; }
    bool IsButtonPlacedOnTheRightSide() const override { return false; }
    Levels GetAllRewards() const override {
        Levels levels;
        for (const PiggyBankGoal& goal : event.goals) {
            Shared<MetaGameReward> level = protobuf::Make<MetaGameReward>();
            level->level = static_cast<int32_t>(levels.size()) + 1;
            level->progressAmountCost = goal.pointsRequired;
            levels.Put(level->level, level);
        }
        return levels;
    }
    MetaButtonProgressValues GetButtonProgressValue(const PlayerTO& player, const MetaGameProgress&) const override {
        const MetaGameProgress* progress = player.coreInfo->metaGameProgress.Find(event.id);
        const AdditionalMetaProgressInfo* info =
            progress ? progress->additionalProgressInfo.Find("Progressive") : nullptr;
        const int64_t points = info ? info->longValue : 0;
        for (const PiggyBankGoal& goal : event.goals) {
            if (goal.pointsRequired <= points) continue;
            return {.progress = static_cast<int32_t>(points), .maxProgress = static_cast<float>(goal.pointsRequired)};
        }
        return {.progress = 1, .maxProgress = 1};  // full
    }
};

}  // namespace
META_GAME(Ladder)
META_GAME(PiggyBank)
