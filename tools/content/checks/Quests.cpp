#include "schema/quests.h"
#include "../Checks.h"
#include "config/GameConfigConstants.h"
#include "config/MergeItems.h"
#include "schema/board.h"
#include "schema/items.h"
#include "schema/model_types.h"

// A wish for what nothing brings stays for ever.
CONFIG_CHECK(Quests) {
    std::set<std::string_view> groups;
    for (const GeneratorTemplate& generator : config.generators) {
        for (const ItemWeight& item : generator.itemWeights)
            groups.insert(MergeItemHelper::GetID(item.groupIdAndLevel));
    }
    for (const ItemWeight& item : root.mergeBoardConfig->itemWeightsGeneratedOnMerge)
        groups.insert(MergeItemHelper::GetID(item.groupIdAndLevel));
    for (const MergeItemTO& item : root.newPlayerConfig->initialMergeItems) groups.insert(item.groupId);

    for (const QuestTemplate& quest : config.quests) {
        At("quests", quest.questId);
        Need(!quest.itemLevelsRequired.empty(), "asks for nothing: give it itemLevelsRequired");
        Need(!quest.rewardKeys.empty(), "gives nothing: give it rewardKeys");
        for (const auto& item : quest.itemLevelsRequired) {
            Need(groups.contains(MergeItemHelper::GetID(item)),
                 "asks for " + item.str() + ", which no generator makes: add it to one, or ask for something else");
        }
        NeedSprite(GameConfigConstants::PlayerProfileIconSheetName, quest.questGiverSpriteName);
    }
    for (const QuestSetTemplate& set : config.questSets) {
        int64_t weights = 0;
        for (const QuestWeight& quest : set.questWeights) weights += quest.weight;
        At("questSets", set.questSetId);
        Need(weights > 0, "has no quest to draw: give it questWeights");
    }
    At("quests", "all");
    const auto any = [&](auto&& holds) { return std::ranges::any_of(config.quests, holds); };
    for (const auto fight : {GameState::Attack, GameState::Steal}) {
        Need(any([&](const QuestTemplate& quest) { return quest.gameStateAfterClaiming == fight; }),
             "need one that leads to " + protobuf::NameOf(fight) + ": a lesson waits for it");
    }
    Need(any([&](const QuestTemplate& quest) {
             const CurrencyAmount* pays =
                 quest.rewardKeys.empty() ? nullptr : config.GetRewardKeyCurrencyAmount(quest.rewardKeys[0], 1);
             return pays && pays->currencyTemplateId == "Shields";
         }),
         "need one that first pays Shields: a lesson waits for it");
    AtRoot("newPlayerConfig.initialQuestIds");
    Need(root.newPlayerConfig->initialQuestIds.size() >= 4, "needs four quests: the tutorial leads through them");
}
