#include "offline/BoardReplay.h"

#include "engine/core/Contains.h"
#include "model/AdPool.h"
#include "model/BoardRecord.h"
#include "model/MetaGameService.h"
#include "schema/board.h"
#include "schema/board_audits.h"
#include "schema/config.h"
#include "schema/model_types.h"

using namespace BoardRecord;

namespace {

// True: it was a merge.
bool Drop(const Position& from, const Position& to, PlayerGameDataTO& gameData, const GameConfig& config) {
    Shared<MergeItemTO> item = ItemAt(gameData, from), other = ItemAt(gameData, to);
    if (!item) return false;
    if (other && Merge(*item, *other, config)) {
        RemoveItemAt(gameData, from);
        UncoverNeighbours(gameData, to);
        return true;
    }
    item->position = to.Clone();
    if (other) other->position = from.Clone();
    return false;
}

// Puts an item into the backpack, or takes it out, and returns it; empty: there is none at that place. Moves name a
// place in the backpack by an x of -1.
Shared<MergeItemTO> Store(const Position& from, PlayerGameDataTO& gameData) {
    const Shared<MergeItemTO> item = ItemAt(gameData, from);
    if (item) gameData.inventoryMergeItems.Add(item);
    RemoveItemAt(gameData, from);
    return item;
}
Shared<MergeItemTO> TakeBack(size_t place, const Position& to, PlayerGameDataTO& gameData) {
    auto& stored = gameData.inventoryMergeItems;
    if (place >= stored.size()) return {};
    Shared<MergeItemTO> item = stored.At(place);
    stored.Erase(place);
    item->position = to.Clone();
    gameData.mergeItems.Add(item);
    return item;
}

// Looks for this very crate: above it may lie one that the client had yet to hear of.
void TakeFromHolder(const MergeItemTO& crate, PlayerGameDataTO& gameData) {
    auto& holder = gameData.crateHolder;
    const auto isIt = [&crate](const MergeItemTO& held) {
        return held.groupIdAndLevel() == crate.groupIdAndLevel() && held.generatorInfo->Equals(*crate.generatorInfo);
    };
    for (size_t i = holder.size(); i-- > 0;) {
        if (isIt(std::as_const(holder)[i])) return holder.Erase(i);
    }
    if (!holder.empty()) holder.Erase(holder.size() - 1);
}

const MergeItemTO* Appeared(const protobuf::MessageList<MergeItemTO>& items, size_t& next, const Position& at) {
    while (next < items.size() && !items[next].position->Equals(at)) ++next;
    return next < items.size() ? &items[next++] : nullptr;
}

// Takes over how the items are now, which their moves alone do not say.
void Update(const protobuf::MessageList<MergeItemTO>& changed, PlayerGameDataTO& gameData) {
    for (const MergeItemTO& item : changed) {
        if (!ItemAt(gameData, *item.position)) continue;
        RemoveItemAt(gameData, *item.position);
        gameData.mergeItems.Add(item.Clone());
    }
}

}  // namespace

int ReplayMoves(const MoveOrGenerateMergeItemsAudit& audit, const RecordNow& record) {
    PlayerGameDataTO& gameData = *record.player.gameData;
    size_t next = 0;
    int merges = 0;
    std::vector<Shared<MergeItemTO>> carried;  // each once, as the client tells of them
    const auto carry = [&carried](const Shared<MergeItemTO>& item) {
        if (!Contains(carried, item)) carried.push_back(item);
    };
    for (const Move& move : audit.moves) {
        if (!move.from) {
            const MergeItemTO* item = Appeared(audit.generatedItems, next, *move.to);
            if (!item) continue;
            gameData.mergeItems.Add(item->Clone());
            if (item->mergeItemSource == MergeItemSource::CrateHolder) TakeFromHolder(*item, gameData);
        } else if (!move.to) {
            RemoveItemAt(gameData, *move.from);
        } else if (move.to->x < 0) {
            carry(Store(*move.from, gameData));
        } else if (move.from->x < 0) {
            carry(TakeBack(static_cast<size_t>(move.from->y), *move.to, gameData));
        } else {
            merges += Drop(*move.from, *move.to, gameData, record.config);
        }
    }
    auto& drawn = gameData.mergeGeneratesItemIds;  // some merges take none: then the client asks for more the sooner
    drawn.erase(drawn.begin(), drawn.begin() + std::min(merges, static_cast<int>(drawn.size())));
    for (size_t i = 0; i < std::min(carried.size(), audit.inventoryItems.size()); ++i) {  // with what is left in them
        if (carried[i]) carried[i]->generatorInfo = audit.inventoryItems[i].Clone()->generatorInfo;
    }
    Update(audit.changedPositions, gameData);
    Update(audit.generators, gameData);
    AdPool::SetPoints(record.player, record.config, audit.updatedAdsCurrency);
    MetaGameService::UpdateMetaGameProgressives(audit.progressiveMetaGameRewards, record.player, record.config,
                                                record.nowMs);
    return merges;
}
