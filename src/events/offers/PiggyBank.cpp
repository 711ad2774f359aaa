#include "events/offers/PiggyBank.h"

#include <algorithm>

#include "app/GlobalContext.h"
#include "config/GameConfig.h"
#include "engine/core/Assured.h"
#include "events/offers/PiggyBankMetaGamePopup.h"
#include "model/EventNotes.h"
#include "schema/land_progress.h"
#include "ui/RootUI.h"

META_GAME(PiggyBank)

const PiggyBankGoal* PiggyBank::GetHighestAchievedGoal(int64_t pointsCollected) const {
    const PiggyBankGoal* reached = nullptr;
    for (const PiggyBankGoal& goal : event.goals) {
        if (goal.pointsRequired <= pointsCollected) reached = &goal;
    }
    return reached;
}
const PiggyBankGoal* PiggyBank::GetNextGoal(int64_t pointsCollected) const {
    for (const PiggyBankGoal& goal : event.goals) {
        if (goal.pointsRequired > pointsCollected) return &goal;
    }
    return nullptr;
}

Shared<CurrencyAmount> PiggyBank::ContentOf(const PiggyBankGoal& goal, const PlayerTO& player,
                                            const GameConfig& config) {
    const CurrencyAmount* amount =
        goal.rewardKeys.empty()
            ? nullptr
            : config.GetRewardKeyCurrencyAmount(goal.rewardKeys[0], player.coreInfo->landProgress->landNumber);
    return amount ? amount->Clone() : protobuf::Make<CurrencyAmount>();
}

MetaGame::Levels PiggyBank::GetAllRewards() const {
    Levels levels;
    for (const PiggyBankGoal& goal : event.goals) {
        Shared<MetaGameReward> level = protobuf::Make<MetaGameReward>();
        level->level = static_cast<int32_t>(levels.size()) + 1;
        level->progressAmountCost = goal.pointsRequired;
        levels.Put(level->level, level);
    }
    return levels;
}
MetaButtonProgressValues PiggyBank::GetButtonProgressValue(const PlayerTO& player, const MetaGameProgress&) const {
    const MetaGameProgress* progress = player.coreInfo->metaGameProgress.Find(event.id);
    const int64_t points = progress ? NoteOf(*progress, EventNote::Progressive).longValue : 0;
    const PiggyBankGoal* next = GetNextGoal(points);
    if (!next) return {.progress = 1, .maxProgress = 1};  // full
    return {.progress = static_cast<int32_t>(points), .maxProgress = static_cast<float>(next->pointsRequired)};
}

void PiggyBank::ShowMetaGameDialog(GlobalContext& context, const MetaGameOpening& opening) const {
    if (!context.rootUI) return opening.onClosed();
    const Action closed = Assured(opening.onClosed);
    auto* popup = context.rootUI->OpenFrom<PiggyBankMetaGamePopup>("UI/MetaGame/" + event.dialogPrefabName, event);
    if (popup) popup->AddCloseAction(closed);
}
