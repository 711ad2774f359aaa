#include "model/events/PiggyBankRules.h"

#include <algorithm>

#include "config/GameConfig.h"
#include "model/EventNotes.h"
#include "schema/currency.h"
#include "schema/land_progress.h"

META_GAME(PiggyBankRules)

const PiggyBankGoal* PiggyBankRules::GetHighestAchievedGoal(int64_t pointsCollected) const {
    const PiggyBankGoal* reached = nullptr;
    for (const PiggyBankGoal& goal : event.goals) {
        if (goal.pointsRequired <= pointsCollected) reached = &goal;
    }
    return reached;
}
const PiggyBankGoal* PiggyBankRules::GetNextGoal(int64_t pointsCollected) const {
    for (const PiggyBankGoal& goal : event.goals) {
        if (goal.pointsRequired > pointsCollected) return &goal;
    }
    return nullptr;
}

Shared<CurrencyAmount> PiggyBankRules::ContentOf(const PiggyBankGoal& goal, const PlayerTO& player,
                                                 const GameConfig& config) {
    const CurrencyAmount* amount =
        goal.rewardKeys.empty()
            ? nullptr
            : config.GetRewardKeyCurrencyAmount(goal.rewardKeys[0], player.coreInfo->landProgress->landNumber);
    return amount ? amount->Clone() : protobuf::Make<CurrencyAmount>();
}

MetaGame::Levels PiggyBankRules::GetAllRewards() const {
    Levels levels;
    for (const PiggyBankGoal& goal : event.goals) {
        Shared<MetaGameReward> level = protobuf::Make<MetaGameReward>();
        level->level = static_cast<int32_t>(levels.size()) + 1;
        level->progressAmountCost = goal.pointsRequired;
        levels.Put(level->level, level);
    }
    return levels;
}
MetaButtonProgressValues PiggyBankRules::GetButtonProgressValue(const PlayerTO& player, const MetaGameProgress&) const {
    const MetaGameProgress* progress = player.coreInfo->metaGameProgress.Find(event.id);
    const int64_t points = progress ? NoteOf(*progress, EventNote::Progressive).longValue : 0;
    const PiggyBankGoal* next = GetNextGoal(points);
    if (!next) return {.progress = 1, .maxProgress = 1};  // full
    return {.progress = static_cast<int32_t>(points), .maxProgress = static_cast<float>(next->pointsRequired)};
}

int32_t PiggyBankRules::PointsOfMerge(const PlayerTO& player, int64_t merge) const {
    const int32_t interval = event.mergeIntervalMakeProgress;
    if (interval < 1 || merge % interval != 0) return 0;
    const MetaGameProgress* run = player.coreInfo->metaGameProgress.Find(event.id);
    const int64_t points = run ? NoteOf(*run, EventNote::Progressive).longValue : 0;
    return (!run || CanBePurchased(*run)) && points < Capacity() ? event.piggyBankPointsPerMerge : 0;
}
void PiggyBankRules::OnPointsGained(MetaGameProgress& run) const {
    const int64_t points = NoteOf(run, EventNote::Progressive).longValue;
    for (size_t goal = event.goals.size(); goal > 0; --goal) {
        if (event.goals[goal - 1].pointsRequired > points) continue;
        run.lastClaimedLevel = std::max(run.lastClaimedLevel, static_cast<int32_t>(goal));
        return;
    }
}
// Keeps the points of the last run, as a payment that got stuck may come only now.
void PiggyBankRules::BeginRun(MetaGameProgress& run, const MetaGameProgress* last) const {
    if (last && CanBePurchased(*last)) {
        NoteOf(run, kUntakenPointsNote).longValue = NoteOf(*last, EventNote::Progressive).longValue;
    }
}
void PiggyBankRules::OnPurchase(std::string_view productId, PlayerTO& player, const GameConfig&, int64_t nowMs) const {
    if (event.productId != productId) return;
    MetaGameProgress* broken = player.coreInfo->metaGameProgress.Find(event.id);
    if (!broken) return;  // several banks may share a product, and this one has yet to come
    const int64_t points = NoteOf(std::as_const(*broken), EventNote::Progressive).longValue;
    if (!GetHighestAchievedGoal(points)) return;  // an empty bank is not for sale: the payment was for the last run
    broken->lastClaimedTime = nowMs;
    broken->lastClaimedLevel = -1;
}
