// What stands on the board.
#include "game/board/items/MergeItemService.h"

#include "app/GameLogger.h"
#include "app/GlobalContext.h"
#include "model/BoardRecord.h"
#include "model/PlayerCurrencyService.h"
#include "schema/board.h"
#include "schema/board_audits.h"
#include "schema/config.h"
#include "schema/currency_types.h"
#include "schema/land_progress.h"
#include "schema/model_types.h"

using protobuf::Make;

MergeItemService::MergeItemService(GlobalContext& context)
    : globalContext(context), batch(Make<MoveOrGenerateMergeItemsAudit>()) {
    context.moveBatch = this;
    context.onRecordReplaced.Add({&context, [this](bool isBoardNew) {
                                      if (isBoardNew) RefreshMergeItemGrid();
                                  }});
}

PlayerGameDataTO& MergeItemService::GameData() const {
    return *globalContext.player->gameData;
}
int32_t MergeItemService::LandNumber() const {
    return globalContext.LandNumber();
}
const ItemLevelTemplate* MergeItemService::LevelOf(const MergeItemTO& item) const {
    return globalContext.Config().GetMergeItemLevel(item.groupId, item.level);
}

// Points that events have earned are still told: the new record does not have them yet.
void MergeItemService::RefreshMergeItemGrid() {
    auto fresh = Make<MoveOrGenerateMergeItemsAudit>();
    fresh->progressiveMetaGameRewards = batch->progressiveMetaGameRewards;
    batch = fresh;
    energySpent = 0;

    const Position size = BoardRecord::SizeOf(globalContext.Config());
    width = size.x, height = size.y;
    for (const MergeItemTO& item : std::as_const(GameData()).mergeItems) {
        if (IsPositionWithinBounds(*item.position)) continue;
        const std::string complaint = "IndexOutOfRangeException for merge item: " + item.ToString();
        GameLogger::Error(GameLogger::GeneralError, complaint);
        globalContext.LogOnLoggly("RefreshMergeItemGrid", complaint);
    }
    onBoardReplaced();
}

// ---- Cells

bool MergeItemService::IsPositionWithinBounds(const Position& position) const {
    return position.x >= 0 && position.x < width && position.y >= 0 && position.y < height;
}
MergeItemService::Item MergeItemService::GetMergeItem(const Position& position) const {
    return IsPositionWithinBounds(position) ? BoardRecord::ItemAt(GameData(), position) : nullptr;
}
MergeItemService::Cell MergeItemService::GetFirstEmptyPosition() const {
    for (int32_t y = 0; y < height; ++y) {
        for (int32_t x = 0; x < width; ++x) {
            if (!GetMergeItem({x, y})) return Make<Position>(x, y);
        }
    }
    return {};
}

// Of equally near ones the leftmost, then the topmost: the server looks in the same order.
MergeItemService::Cell MergeItemService::GetClosestEmptyPosition(const Position& position) const {
    Cell best;
    int32_t bestDistance = 0;
    for (int32_t x = 0; x < width; ++x) {
        for (int32_t y = 0; y < height; ++y) {
            const int32_t dx = x - position.x, dy = y - position.y;
            const int32_t distance = dx * dx + dy * dy;
            if (distance == 0 || (best && distance >= bestDistance) || GetMergeItem({x, y})) continue;
            best = Make<Position>(x, y);
            bestDistance = distance;
        }
    }
    return best;
}
int32_t MergeItemService::NumEmptyGridSpaces() const {
    return BoardRecord::NumEmptyCells(GameData(), {width, height});
}

MergeItemService::Item MergeItemService::FindItem(const std::function<bool(const MergeItemTO&)>& isMeant) const {
    const auto& items = std::as_const(GameData()).mergeItems;
    for (size_t i = 0; i < items.size(); ++i) {
        if (isMeant(items[i])) return items.At(i);
    }
    return {};
}

void MergeItemService::AddMergeItem(Item item) {
    GameData().mergeItems.Add(item);
    if (!IsPositionWithinBounds(*item->position)) {
        GameLogger::Error(GameLogger::GeneralError, "Could not assign MergeItemTO to Position.");
    }
    onItemAdded(item);
}
void MergeItemService::AddMergeItem(Item item, const Position& position) {
    item->position = Make<Position>(position.x, position.y);
    AddMergeItem(item);
}

// Its untold changes go with it: the server finds items by their cells, and would apply them to the next one there.
void MergeItemService::RemoveMergeItem(Item item) {
    std::erase(GameData().mergeItems.elements, item);
    std::erase(batch->changedPositions.elements, item);
    std::erase(batch->generators.elements, item);
}

// ---- Covers that lift by stars

MergeItemService::UncoveredItems MergeItemService::UncoverItemsByStars() {
    const int64_t stars = AmountOf(*globalContext.player->coreInfo, CurrencyType::Stars);
    const auto covered = GameData().mergeItems;  // what was there: blank covers leave the board
    UncoveredItems uncovered;
    for (size_t i = 0; i < covered.size(); ++i) {
        Item item = covered.At(i);
        if (!BoardRecord::DoesMergeItemNeedUpdateByLevel(*item, stars)) continue;
        uncovered.before.Add(item->Clone());
        if (BoardRecord::LiftCover(*item)) {
            uncovered.after.Add(item->Clone());
        } else {
            RemoveMergeItem(item);
        }
    }
    return uncovered;
}
