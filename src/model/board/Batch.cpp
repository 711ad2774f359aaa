// What the server must hear of the board. Moves are many: they are gathered and sent together.
#include "app/GlobalContext.h"
#include "codec/Codec.h"
#include "engine/core/Contains.h"
#include "model/AuditedCurrencies.h"
#include "model/board/MergeItemService.h"
#include "net/AuditChange.h"
#include "net/GameRpcService.h"
#include "schema/board_audits.h"
#include "schema/currency_types.h"
#include "schema/model_types.h"
#include "schema/progress.h"

using protobuf::Make;

protobuf::MessageList<ProgressiveMetaGameReward>& MergeItemService::progressiveRewards() {
    return batch->progressiveMetaGameRewards;
}

void MergeItemService::AddMoveHistory(const Position* from, const Position* to) {
    Move& move = batch->moves.Add();
    if (from) move.from = from->Clone();
    if (to) move.to = to->Clone();
}
void MergeItemService::RecordNewItem(const MergeItemTO& item) {
    AddMoveHistory(nullptr, item.position.get());
    batch->generatedItems.Add(item.Clone());
}

static void AddOnce(protobuf::MessageList<MergeItemTO>& items, const Shared<MergeItemTO>& item) {
    const auto& known = items.elements;
    if (!Contains(known, item)) items.Add(item);
}
void MergeItemService::RegisterItemChanged(Item item) {
    AddOnce(batch->changedPositions, item);
}
void MergeItemService::RegisterUncovered(const UncoveredItems& items) {
    for (const MergeItemTO& covered : items.before) {
        if (covered.mergeItemStatus != MergeItemStatus::CoveredBlankByLevel) continue;
        AddMoveHistory(covered.position.get(), nullptr);
        batch->removedItems.Add(covered.Clone());
    }
    for (const MergeItemTO& uncovered : items.after) RegisterItemChanged(GetMergeItem(*uncovered.position));
}
void MergeItemService::RegisterItemStored(Item item) {
    AddOnce(batch->inventoryItems, item);
}
// Not of one that was merged or stored since the server was asked: another may stand in its cell by now.
void MergeItemService::RegisterGeneratorChanged(Item item) {
    if (item->IsGenerator() && GetMergeItem(*item->position) == item) AddOnce(batch->generators, item);
}

// Generators, removed or stored items and event points wait for the next move when they are alone. The batch tells of
// what its own moves have cost, and of nothing that was bought or won meanwhile: that has audits of its own.
void MergeItemService::SendMoveOrGenerateMergeItemsAudit() {
    if (!globalContext.player) return;
    if (batch->moves.empty() && batch->generatedItems.empty() && batch->changedPositions.empty()) return;
    const Balances& balances = globalContext.player->coreInfo->currencies;
    batch->currenciesAfter = AuditedCurrencies::Copy(balances);
    batch->currenciesBefore = AuditedCurrencies::Copy(balances);
    for (CurrencyAmount& balance : batch->currenciesBefore) {
        const bool isEnergy = balance.currencyTemplateId == std::string_view(CurrencyId(CurrencyType::Energy));
        if (isEnergy) balance.amount += std::exchange(energySpent, 0);
    }
    batch->updatedAdsCurrency = std::as_const(GameData()).dailyData->standardCurrencyEarnedToday;
    const auto change = std::make_shared<MoveOrGenerateMergeItemsAuditChange>();
    change->audit.MergeFrom(*batch->Clone());
    batch = Make<MoveOrGenerateMergeItemsAudit>();
    globalContext.gameRpcService->QueueAuditChange(change);
}
