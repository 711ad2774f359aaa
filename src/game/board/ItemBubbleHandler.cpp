#include "game/board/ItemBubbleHandler.h"

#include "app/GlobalContext.h"
#include "engine/core/Contains.h"
#include "engine/device/Random.h"
#include "game/board/items/MergeItemService.h"
#include "model/PlayerCurrencyService.h"
#include "model/PlayerHelper.h"
#include "model/PlayerService.h"
#include "schema/board.h"
#include "schema/config.h"
#include "schema/currency_types.h"
#include "schema/land_progress.h"
#include "schema/quests.h"

ItemBubbleHandler::ItemBubbleHandler(GlobalContext& context, std::function<ItemIds()> getTrackedItems)
    : globalContext(context), getTrackedItems(std::move(getTrackedItems)) {
    context.mergeItemService->onItemMerged.Add<&ItemBubbleHandler::OnItemMerged>(this);
    RefreshQuests();
}

void ItemBubbleHandler::RefreshQuests() {
    generatedBubbles.clear();
    quests = BestPaidQuests();
    RefreshPossibleItemList();
}
void ItemBubbleHandler::OnRemoveQuest(std::string_view questId) {
    std::erase_if(quests, [&](const Quest& quest) { return quest.id == questId; });
    if (quests.empty()) return RefreshQuests();
    RefreshPossibleItemList();
}

std::vector<ItemBubbleHandler::Quest> ItemBubbleHandler::BestPaidQuests() const {
    const GameConfig& config = globalContext.Config();
    const PlayerTO& player = *globalContext.player;
    std::vector<Quest> best;
    for (const protobuf::Str& questId : player.gameData->activeQuests) {
        const QuestTemplate* quest = config.GetQuestById(questId);
        if (!quest) continue;
        Quest known{questId.str(), {}};
        for (const protobuf::Str& itemId : quest->itemLevelsRequired) known.itemsRequired.emplace_back(itemId);
        const bool leadsToFight = quest->gameStateAfterClaiming != GameState::Base;
        for (const CurrencyAmount& reward :
             config.GetRewardKeyCurrencyAmounts(quest->rewardKeys, player.coreInfo->landProgress->landNumber)) {
            if (leadsToFight || known.coins >= 0) break;
            if (reward.currencyTemplateId == std::string_view(CurrencyId(CurrencyType::Standard))) {
                known.coins = reward.amount;
            }
        }
        if (leadsToFight || known.coins >= 0) best.push_back(std::move(known));
    }
    std::stable_sort(best.begin(), best.end(), [](const Quest& a, const Quest& b) { return a.coins > b.coins; });
    const auto most = static_cast<size_t>(std::max(config.root->bubbleConfig->numberOfTopQuest, 0));
    best.resize(std::min(best.size(), most));
    return best;
}

void ItemBubbleHandler::RefreshPossibleItemList() {
    const GameConfig& config = globalContext.Config();
    possibleItemIds.clear();
    for (const Quest& quest : quests) {
        for (const std::string& itemId : quest.itemsRequired) {
            const ItemLevelTemplate* wanted = config.GetMergeItemLevelById(itemId);
            for (int32_t level = wanted ? wanted->GetLevel() - 1 : 0; level >= 1; --level) {
                const ItemLevelTemplate* below = config.GetMergeItemLevel(wanted->GetID(), level);
                if (below && !below->bubbleId.empty()) possibleItemIds.insert(below->groupIdAndLevel.str());
            }
        }
    }
    for (const std::string& itemId : getTrackedItems()) possibleItemIds.erase(itemId);
}

void ItemBubbleHandler::OnItemMerged(const Shared<MergeItemTO>& merged) {
    const GameConfig& config = globalContext.Config();
    const PlayerTO& player = *globalContext.player;
    const std::string itemId = merged->groupIdAndLevel();
    if (!config.root->bubbleConfig || !possibleItemIds.contains(itemId) ||
        !PlayerHelper::HasPlayerReachedLevel(*player.coreInfo, config.root->bubbleConfig->landRequired) ||
        !PlayerService::HasCompletedInitialTutorial(player, config)) {
        return;
    }
    const bool hasLeftOne = Contains(generatedBubbles, merged);
    if (GetChanceToSpawnBubble() < Random::Below(100) || hasLeftOne) return;
    if (globalContext.mergeItemService->TrySpawnBubbleMergeItem(merged, itemId)) generatedBubbles.push_back(merged);
}

int32_t ItemBubbleHandler::GetChanceToSpawnBubble() const {
    const BubbleConfig& bubbles = *globalContext.Config().root->bubbleConfig;
    const int64_t energy = globalContext.playerCurrencyService->GetTotalAvailableCurrencyAmount(
        *globalContext.player->coreInfo, CurrencyType::Energy);
    if (energy == 0) return bubbles.zeroEnergyChanceToGenBubble;
    int32_t chance = 0;
    for (const BubbleChanceConfigItem& item : bubbles.bubbleChanceConfigs) {  // the last that applies
        if (item.minEnergy < energy) chance = item.chanceToGenBubble;
    }
    return chance;
}
