// What the server must hear of the board. Moves are many: they are gathered and sent together.
#include "app/GlobalContext.h"
#include "codec/Codec.h"
#include "model/AuditedCurrencies.h"
#include "model/board/MergeItemService.h"
#include "net/AuditChange.h"
#include "net/GameRpcService.h"
#include "schema/board_audits.h"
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
    if (std::find(known.begin(), known.end(), item) == known.end()) items.Add(item);
}
void MergeItemService::RegisterItemChanged(Item item) {
    AddOnce(batch->changedPositions, item);
}
void MergeItemService::RegisterItemStored(Item item) {
    AddOnce(batch->inventoryItems, item);
}
void MergeItemService::RegisterGeneratorChanged(Item item) {
    if (item->IsGenerator()) AddOnce(batch->generators, item);
}

// Generators, removed or stored items and event points wait for the next move when they are alone.
void MergeItemService::SendMoveOrGenerateMergeItemsAudit() {
    if (!globalContext.player) return;
    if (!batch->moves.empty() || !batch->generatedItems.empty() || !batch->changedPositions.empty()) {
        batch->currenciesAfter = AuditedCurrencies::Copy(globalContext.player->coreInfo->currencies);
        batch->updatedAdsCurrency = std::as_const(GameData()).dailyData->standardCurrencyEarnedToday;
        const auto change = std::make_shared<MoveOrGenerateMergeItemsAuditChange>();
        change->audit.MergeFrom(*batch->Clone());
        batch = Make<MoveOrGenerateMergeItemsAudit>();
        globalContext.gameRpcService->QueueAuditChange(change);
    }
    StorePlayerCurrencies();
}

// The balances from here on are the next batch's.
void MergeItemService::StorePlayerCurrencies() {
    batch->currenciesBefore = AuditedCurrencies::Copy(globalContext.player->coreInfo->currencies);
}
