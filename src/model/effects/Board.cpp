// What happens to items on the merge board, to the backpack and to quests.
#include "schema/board.h"
#include "engine/core/DateUtils.h"
#include "model/BoardRecord.h"
#include "model/Effects.h"
#include "model/PetRules.h"
#include "model/Turns.h"
#include "schema/board_audits.h"
#include "schema/config.h"
#include "schema/pets.h"
#include "schema/progress.h"
#include "schema/progress_audits.h"

using BoardRecord::ItemAt;
using BoardRecord::RemoveItemAt;

void TakeEffect(const UseItemAudit& audit, const RecordNow& record) {
    RemoveItemAt(*record.player.gameData, *audit.itemPosition);
}
void TakeEffect(const SellItemAudit& audit, const RecordNow& record) {
    RemoveItemAt(*record.player.gameData, *audit.itemPosition);
}

void TakeEffect(const StartMergeItemCooldownAudit& audit, const RecordNow& record) {
    Shared<MergeItemTO> item = ItemAt(*record.player.gameData, *audit.itemPosition);
    if (item) item->useCooldownStartTime = audit.startTime;
}
void TakeEffect(const RemoveMergeItemCooldownAudit& audit, const RecordNow& record) {
    Shared<MergeItemTO> item = ItemAt(*record.player.gameData, *audit.itemPosition);
    if (item) item->useNeedCooldown = false;
}
void TakeEffect(const ResetGeneratorCooldownAudit& audit, const RecordNow& record) {
    Shared<MergeItemTO> item = ItemAt(*record.player.gameData, *audit.itemPosition);
    if (!item || !item->generatorInfo) return;
    GeneratorInfo& info = *item->generatorInfo;
    const GeneratorTemplate* generator = record.config.GetMergeGeneratorTemplate(info.generatorId);
    const int64_t restMs = DateUtils::MinutesToMillis(generator ? generator->cooldownLengthMins : 0);
    info.lastTimeCooldownStart = record.nowMs - restMs;
}

void TakeEffect(const BubblePayToBreakAudit& audit, const RecordNow& record) {
    Shared<MergeItemTO> bubble = ItemAt(*record.player.gameData, *audit.itemPosition);
    if (bubble) bubble->bubbleStartTime = 0;
}

void TakeEffect(const BubbleExpireToTransformAudit& audit, const RecordNow& record) {
    auto& items = record.player.gameData->mergeItems;
    for (const Position& position : audit.itemPositions) {
        const Shared<MergeItemTO> bubble = ItemAt(*record.player.gameData, position);
        const Shared<MergeItemTO> left = bubble ? BoardRecord::TransformBubble(*bubble, record.config) : nullptr;
        if (!left) continue;
        std::erase(items.elements, bubble);
        items.Add(left);
    }
}
void TakeEffect(const PurchaseInventorySlotAudit& audit, const RecordNow& record) {
    record.player.gameData->purchasedInventorySlotAmount = audit.priceIndex + 1;
    ++record.player.gameData->inventorySlotAmount;
}

void TakeEffect(const CompleteQuestAudit& audit, const RecordNow& record) {
    PlayerGameDataTO& gameData = *record.player.gameData;
    for (const Position& position : audit.itemPositionsUsed) RemoveItemAt(gameData, position);
    auto& quests = gameData.activeQuests;
    if (const auto done = std::ranges::find(quests, audit.questId); done != quests.end()) quests.erase(done);
    BeginFight(record.player, audit.gameStateAfter);
    if (audit.usedPet) LetPetHelp(PetRules::GetPetId(QuestPetTemplate::Info, record.config), record);
}
