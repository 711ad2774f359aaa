// What a drop does: merging, changing places, moving; and what a merge brings along.
#include "analytics/AnalyticsHelper.h"
#include "app/GlobalContext.h"
#include "engine/core/Contains.h"
#include "game/board/items/MergeItemService.h"
#include "model/BoardRecord.h"
#include "net/AskServer.h"
#include "schema/ads.h"
#include "schema/board.h"
#include "schema/board_audits.h"
#include "schema/board_requests.h"
#include "schema/config.h"
#include "schema/model_types.h"
#include "schema/request_types.h"

using protobuf::Make;

constexpr size_t kFewOutcomes = 10;  // with fewer left the server is asked for more

MergeItemService::Drop MergeItemService::DropItem(Item item, const Position& target) {
    const Shared<Position> from = item->position->Clone(), to = target.Clone();
    if (GetMergeItem(*from) != item || item->mergeItemStatus != MergeItemStatus::Open) return {};
    if (!IsPositionWithinBounds(*to) || from->Equals(*to)) return {};
    Item receiver = GetMergeItem(*to);
    if (!receiver) {
        MoveItemToEmptyPosition(item, *to);
        AddMoveHistory(from.get(), to.get());
        RegisterItemChanged(item);
        return {DropResult::Moved};
    }
    const GameConfig& config = globalContext.Config();
    if (receiver->CanMerge(*item, config)) {
        if (!BoardRecord::Merge(*item, *receiver, config)) return {};
        RemoveMergeItem(item);
        AddMoveHistory(from.get(), to.get());
        RegisterItemChanged(receiver);
        return {DropResult::Merged, receiver, BoardRecord::UncoverNeighbours(GameData(), *to)};
    }
    if (receiver->mergeItemStatus != MergeItemStatus::Open) return {};
    AddMoveHistory(from.get(), to.get());
    SwapItemsBetweenGridPositions(*item, *receiver);
    RegisterItemChanged(item);
    RegisterItemChanged(receiver);
    return {DropResult::Swapped, receiver};
}

void MergeItemService::SwapItemsBetweenGridPositions(MergeItemTO& one, MergeItemTO& other) {
    std::swap(one.position->x, other.position->x);
    std::swap(one.position->y, other.position->y);
}
void MergeItemService::MoveItemToEmptyPosition(Item item, const Position& target) {
    item->position->Set(target.x, target.y);
}

bool MergeItemService::AnyPossibleMoves() const {
    if (DoesGridHaveEmptySpaces()) return true;
    const auto& items = std::as_const(GameData()).mergeItems;
    return std::ranges::any_of(items, [&](const MergeItemTO& item) {
        const auto merges = [&](const MergeItemTO& other) { return item.CanMerge(other, globalContext.Config()); };
        return item.mergeItemStatus == MergeItemStatus::Open && std::ranges::any_of(items, merges);
    });
}

// ---- After a merge. The server has drawn ahead what it brings.

void MergeItemService::PostSuccessfulMergeActions(Item receiver) {
    generatedBubble = false;
    onMergeCounted(receiver, CountMerge());
    onItemMerged(receiver);
    const int64_t points = std::as_const(GameData()).dailyData->standardCurrencyEarnedToday;
    const bool needsBonuses = !generatedBubble && TryToSpawnExtraMergeItem(receiver);
    onMergeFinished();
    const bool hasPoints = std::as_const(GameData()).dailyData->standardCurrencyEarnedToday != points;
    // A changed item makes sure that the batch with the new points is sent.
    if (hasPoints && GetMergeItem(*receiver->position) == receiver) RegisterItemChanged(receiver);
    if (!needsBonuses) return;
    SendMoveOrGenerateMergeItemsAudit();
    ExecuteGetMergeItemGenerationSuccessesCache();
}

bool MergeItemService::TryToSpawnExtraMergeItem(Item receiver) {
    const auto& excluded = globalContext.Config().root->mergeBoardConfig->genOnMergeExcludedGroupIds;
    const bool isExcluded = Contains(excluded, receiver->groupId);
    if (isExcluded || !DoesGridHaveEmptySpaces()) return false;
    auto& outcomes = GameData().mergeGeneratesItemIds;
    if (outcomes.empty()) return true;
    const int32_t itemId = outcomes.front();
    outcomes.erase(outcomes.begin());
    if (itemId > 0) SpawnExtraMergeItem(receiver, itemId);
    return outcomes.size() < kFewOutcomes;
}

void MergeItemService::SpawnExtraMergeItem(Item receiver, int32_t itemId) {
    const Cell cell = GetClosestEmptyPosition(*receiver->position);
    const ItemLevelTemplate* level = globalContext.Config().GetMergeItemTemplateById(itemId);
    if (!cell || !level) return;
    Item bonus = level->CreateMergeItemTO(cell->x, cell->y);
    if (IsOfNoUseInThisRun(*bonus)) return;  // it was drawn while the event ran, and something could be won
    bonus->mergeItemSource = MergeItemSource::MergeGen;
    RecordNewItem(*bonus);
    AddMergeItem(bonus);
    onItemSpawned(receiver, bonus);
    globalContext.analyticsHelper->LogSpawnExtraMergeItem(itemId, bonus->groupIdAndLevel());
}

void MergeItemService::ExecuteGetMergeItemGenerationSuccessesCache() {
    if (FindAsked(globalContext, GameRequestType::GetMergeItemGenerationCache)) return;
    const auto command = std::make_shared<GetMergeItemGenerationCacheCommand>();
    command->request.mergeGeneratesItemIdsBefore = GameData().mergeGeneratesItemIds;
    const auto refill = [this](const RespGetMergeItemGenerationCache& response) {
        auto& outcomes = GameData().mergeGeneratesItemIds;
        if (response.status == GetCacheRespCode::NoError) {
            const auto& more = response.refilledMergeGeneratesItemIds;
            outcomes.insert(outcomes.end(), more.begin(), more.end());
        } else {
            outcomes = response.mergeGeneratesItemIds;
        }
    };
    AskServer(globalContext, command, {&globalContext, refill}, {});
}
