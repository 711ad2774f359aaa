#include "offline/BoardReplay.h"

#include "offline/BoardItems.h"
#include "schema/board.h"
#include "schema/model_types.h"

namespace {

void Become(MergeItemTO& item, const ItemLevelTemplate& level, const GameConfig& config) {
    Shared<MergeItemTO> next = level.CreateMergeItemTO(item.position->x, item.position->y);
    if (const GeneratorTemplate* generator = config.GetMergeGeneratorTemplate(level.generatorId)) {
        GeneratorInfo& info = next->generatorInfo.Ensure();
        info.generatorId = generator->generatorId;
        for (const GeneratorOutputTO& output : generator->initialOutputs) info.generatorOutputs.Add(output.Clone());
    }
    item.groupId = next->groupId;
    item.level = next->level;
    item.generatorInfo = next->generatorInfo;
    item.useNeedCooldown = next->useNeedCooldown;
    item.mergeItemStatus = MergeItemStatus::Open;
    item.mergeItemSource = MergeItemSource::Unspecified;
    item.requiredLandLevel = 0;
    item.useCooldownStartTime = item.bubbleStartTime = 0;
    item.sourceGeneratorId = {};
}

// The client does not tell of these: they follow from the merge.
void UncoverNeighbours(const Position& merged, PlayerGameDataTO& gameData) {
    for (const auto& [x, y] : {std::pair(0, 1), std::pair(0, -1), std::pair(1, 0), std::pair(-1, 0)}) {
        const Position position(merged.x + x, merged.y + y);
        Shared<MergeItemTO> item = ItemAt(gameData, position);
        if (!item) continue;
        if (item->mergeItemStatus == MergeItemStatus::CoveredBlankBySand) {
            RemoveItemAt(gameData, position);
        } else if (item->mergeItemStatus == MergeItemStatus::CoveredOpenBySand) {
            item->mergeItemStatus = MergeItemStatus::Open;
        } else if (item->mergeItemStatus == MergeItemStatus::CoveredBySand) {
            item->mergeItemStatus = item->IsGenerator() ? MergeItemStatus::Open : MergeItemStatus::Locked;
        }
    }
}

// True: it was a merge.
bool Drop(const Position& from, const Position& to, PlayerGameDataTO& gameData, const GameConfig& config) {
    Shared<MergeItemTO> item = ItemAt(gameData, from), other = ItemAt(gameData, to);
    if (!item) return false;
    if (other && other->CanMerge(*item, config)) {
        RemoveItemAt(gameData, from);
        Become(*other, *config.GetMergeItemLevel(other->groupId, other->level + 1), config);
        UncoverNeighbours(to, gameData);
        return true;
    }
    item->position = to.Clone();
    if (other) other->position = from.Clone();
    return false;
}

// A place in the backpack has the x of -1. The item that went there or came from there; none: there is no such one.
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

const MergeItemTO* Appeared(const protobuf::MessageList<MergeItemTO>& items, size_t& next, const Position& at) {
    while (next < items.size() && !items[next].position->Equals(at)) ++next;
    return next < items.size() ? &items[next++] : nullptr;
}

// As they are now, which their moves alone do not say.
void Update(const protobuf::MessageList<MergeItemTO>& changed, PlayerGameDataTO& gameData) {
    for (const MergeItemTO& item : changed) {
        if (!ItemAt(gameData, *item.position)) continue;
        RemoveItemAt(gameData, *item.position);
        gameData.mergeItems.Add(item.Clone());
    }
}

}  // namespace

int ReplayMoves(const MoveOrGenerateMergeItemsAudit& audit, PlayerGameDataTO& gameData, const GameConfig& config) {
    size_t next = 0;
    int merges = 0;
    std::vector<Shared<MergeItemTO>> carried;  // each once, as the client tells of them
    const auto carry = [&carried](const Shared<MergeItemTO>& item) {
        if (std::find(carried.begin(), carried.end(), item) == carried.end()) carried.push_back(item);
    };
    for (const Move& move : audit.moves) {
        if (!move.from) {
            const MergeItemTO* item = Appeared(audit.generatedItems, next, *move.to);
            if (!item) continue;
            gameData.mergeItems.Add(item->Clone());
            if (item->mergeItemSource == MergeItemSource::CrateHolder && !gameData.crateHolder.empty()) {
                gameData.crateHolder.Erase(gameData.crateHolder.size() - 1);
            }
        } else if (!move.to) {
            RemoveItemAt(gameData, *move.from);
        } else if (move.to->x < 0) {
            carry(Store(*move.from, gameData));
        } else if (move.from->x < 0) {
            carry(TakeBack(static_cast<size_t>(move.from->y), *move.to, gameData));
        } else {
            merges += Drop(*move.from, *move.to, gameData, config);
        }
    }
    for (size_t i = 0; i < std::min(carried.size(), audit.inventoryItems.size()); ++i) {  // some are half empty by now
        if (carried[i]) carried[i]->generatorInfo = audit.inventoryItems[i].Clone()->generatorInfo;
    }
    Update(audit.changedPositions, gameData);
    Update(audit.generators, gameData);
    return merges;
}

void TransformBubble(MergeItemTO& bubble, const GameConfig& config) {
    const ItemLevelTemplate* held = config.GetMergeItemLevelById(bubble.groupIdAndLevel());
    const BubbleTemplate* rules = held ? config.GetBubbleById(held->bubbleId) : nullptr;
    const ItemLevelTemplate* left =
        rules ? config.GetMergeItemLevelById(rules->cooldownTransformToGroupIdAndLevel) : nullptr;
    if (!left) return;
    Become(bubble, *left, config);
    bubble.mergeItemSource = MergeItemSource::Bubble;
}
