// What the server must hear of the board. Moves are many: they are gathered and sent together.
#include "app/GameRpcService.h"
#include "app/GlobalContext.h"
#include "app/ServerTime.h"
#include "codec/Codec.h"
#include "engine/core/Contains.h"
#include "game/board/items/MergeItemService.h"
#include "model/MetaGameService.h"
#include "net/AuditChange.h"
#include "net/AuditedCurrencies.h"
#include "schema/board_audits.h"
#include "schema/currency_types.h"
#include "schema/event_requests.h"
#include "schema/model_types.h"
#include "schema/progress.h"

using protobuf::Make;

protobuf::MessageList<ProgressiveMetaGameReward> MergeItemService::CountMerge() {
    globalContext.incLocalMergeAmount();
    PlayerTO& player = *globalContext.player;
    const GameConfig& config = globalContext.Config();
    const int64_t nowMs = globalContext.serverTime->NowMs();
    const auto gained = MetaGameService::PointsOfMerge(player, config, nowMs, globalContext.getLocalMergeAmount());
    MetaGameService::UpdateMetaGameProgressives(gained, player, config, nowMs);
    for (const ProgressiveMetaGameReward& points : gained) batch->progressiveMetaGameRewards.Add(points.Clone());
    return gained;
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
// A generator that has left its cell is not reported: the server would take the next item there for it.
void MergeItemService::RegisterGeneratorChanged(Item item) {
    if (item->IsGenerator() && GetMergeItem(*item->position) == item) AddOnce(batch->generators, item);
}

// Generators, removed or stored items wait for the next move when they are alone.
size_t MergeItemService::CountUntoldMoves() const {
    if (!globalContext.player) return 0;
    const MoveOrGenerateMergeItemsAudit& untold = *batch;
    // A move weighs more than the changed item that may go with it: merged, or into the backpack.
    return 2 * untold.moves.size() + untold.generatedItems.size() + untold.changedPositions.size() +
           untold.progressiveMetaGameRewards.size();
}

// It tells only what its own moves have cost: what is bought or won has audits of its own.
std::shared_ptr<IAuditChange> MergeItemService::UntoldMoves() const {
    if (CountUntoldMoves() == 0) return {};
    const auto change = std::make_shared<MoveOrGenerateMergeItemsAuditChange>();
    change->audit.MergeFrom(*batch->Clone());
    const Balances& balances = globalContext.player->coreInfo->currencies;
    change->audit.currenciesAfter = AuditedCurrencies::Copy(balances);
    change->audit.currenciesBefore = AuditedCurrencies::Copy(balances);
    for (CurrencyAmount& balance : change->audit.currenciesBefore) {
        const bool isEnergy = balance.currencyTemplateId == std::string_view(CurrencyId(CurrencyType::Energy));
        if (isEnergy) balance.amount += energySpent;
    }
    change->audit.updatedAdsCurrency = std::as_const(GameData()).dailyData->standardCurrencyEarnedToday;
    return change;
}

void MergeItemService::SendMoveOrGenerateMergeItemsAudit() {
    const std::shared_ptr<IAuditChange> change = UntoldMoves();
    if (!change) return;
    batch = Make<MoveOrGenerateMergeItemsAudit>();
    energySpent = 0;
    globalContext.gameRpcService->QueueAuditChange(change);
}
