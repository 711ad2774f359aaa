#include "model/BoardRecord.h"

#include "engine/core/Contains.h"
#include "schema/board.h"
#include "schema/config.h"
#include "schema/currency.h"
#include "schema/model_types.h"

namespace BoardRecord {

static size_t IndexOf(const PlayerGameDataTO& gameData, const Position& position) {
    const auto& items = gameData.mergeItems;
    const auto isThere = [&](size_t index) {
        const Position& cell = *items[index].position;
        return cell.x == position.x && cell.y == position.y;
    };
    size_t index = 0;
    while (index < items.size() && !isThere(index)) ++index;
    return index;
}
Position SizeOf(const GameConfig& config) {
    const MergeBoardConfig& board = *config.root->mergeBoardConfig;
    constexpr int32_t kMost = 50;  // whatever a configuration may say
    return {std::clamp(int32_t{board.width}, 0, kMost), std::clamp(int32_t{board.height}, 0, kMost)};
}
int32_t NumEmptyCells(const PlayerGameDataTO& gameData, const Position& size) {
    int32_t empty = 0;
    for (int32_t y = 0; y < size.y; ++y) {
        for (int32_t x = 0; x < size.x; ++x) empty += !ItemAt(gameData, {x, y});
    }
    return empty;
}
Shared<MergeItemTO> ItemAt(const PlayerGameDataTO& gameData, const Position& position) {
    const size_t index = IndexOf(gameData, position);
    return index < gameData.mergeItems.size() ? gameData.mergeItems.At(index) : nullptr;
}
void RemoveItemAt(PlayerGameDataTO& gameData, const Position& position) {
    const size_t index = IndexOf(gameData, position);
    if (index < gameData.mergeItems.size()) gameData.mergeItems.Erase(index);
}

bool InitNewGeneratorInfo(MergeItemTO& item, const GameConfig& config) {
    const ItemLevelTemplate* level = config.GetMergeItemLevel(item.groupId, item.level);
    if (!level || level->generatorId.empty()) return false;
    GeneratorInfo& info = item.generatorInfo.Ensure();
    info.generatorId = level->generatorId;
    info.generatorOutputs.clear();
    if (const GeneratorTemplate* generator = config.GetMergeGeneratorTemplate(level->generatorId)) {
        for (const GeneratorOutputTO& output : generator->initialOutputs) info.generatorOutputs.Add(output.Clone());
    }
    return true;
}

// The receiver stays the same object: who holds it sees it grow.
bool Merge(const MergeItemTO& moved, MergeItemTO& receiver, const GameConfig& config) {
    const ItemLevelTemplate* next = config.GetMergeItemLevel(receiver.groupId, receiver.level + 1);
    if (!next || !receiver.CanMerge(moved, config)) return false;
    const Shared<MergeItemTO> grown = next->CreateMergeItemTO(receiver.position->x, receiver.position->y);
    receiver.groupId = grown->groupId;
    receiver.level = grown->level;
    receiver.mergeItemStatus = grown->mergeItemStatus;
    receiver.requiredLandLevel = grown->requiredLandLevel;
    receiver.mergeItemSource = grown->mergeItemSource;
    receiver.useNeedCooldown = grown->useNeedCooldown;
    receiver.useCooldownStartTime = grown->useCooldownStartTime;
    receiver.bubbleStartTime = grown->bubbleStartTime;
    receiver.sourceGeneratorId = grown->sourceGeneratorId;
    if (!config.GetMergeGeneratorTemplate(next->generatorId)) return true;
    const auto inside = std::as_const(receiver).generatorInfo->generatorOutputs;
    const auto more = moved.generatorInfo->generatorOutputs;
    receiver.generatorInfo = protobuf::Make<GeneratorInfo>();
    InitNewGeneratorInfo(receiver, config);
    if (receiver.IsCrate(config)) {  // the player has won what they hold
        auto& outputs = receiver.generatorInfo->generatorOutputs;
        outputs = inside;
        for (size_t i = 0; i < more.size(); ++i) outputs.Add(more.At(i));
    }
    return true;
}

bool DoesMergeItemNeedUpdateByLevel(const MergeItemTO& item, int64_t stars) {
    const MergeItemStatus status = item.mergeItemStatus;
    const bool isCoveredByLevel = status == MergeItemStatus::CoveredByLevel ||
                                  status == MergeItemStatus::CoveredBlankByLevel ||
                                  status == MergeItemStatus::CoveredOpenByLevel;
    return isCoveredByLevel && item.requiredLandLevel <= stars;
}
bool LiftCover(MergeItemTO& item) {
    const MergeItemStatus cover = item.mergeItemStatus;
    if (cover == MergeItemStatus::CoveredBlankBySand || cover == MergeItemStatus::CoveredBlankByLevel) return false;
    const bool isStuck = cover == MergeItemStatus::CoveredBySand || cover == MergeItemStatus::CoveredByLevel;
    item.mergeItemStatus = isStuck && !item.IsGenerator() ? MergeItemStatus::Locked : MergeItemStatus::Open;
    return true;
}
std::vector<Shared<MergeItemTO>> UncoverNeighbours(PlayerGameDataTO& gameData, const Position& merged) {
    constexpr int32_t kSides[][2] = {{-1, 0}, {1, 0}, {0, 1}, {0, -1}};
    constexpr MergeItemStatus kSand[] = {MergeItemStatus::CoveredBySand, MergeItemStatus::CoveredBlankBySand,
                                         MergeItemStatus::CoveredOpenBySand};
    std::vector<Shared<MergeItemTO>> uncovered;
    for (const auto& [dx, dy] : kSides) {
        const Position cell(merged.x + dx, merged.y + dy);
        Shared<MergeItemTO> neighbour = ItemAt(gameData, cell);
        if (!neighbour || !Contains(kSand, neighbour->mergeItemStatus)) continue;
        if (!LiftCover(*neighbour)) RemoveItemAt(gameData, cell);
        uncovered.push_back(neighbour);
    }
    return uncovered;
}

const ItemLevelTemplate* WhatBubbleLeaves(const MergeItemTO& bubble, const GameConfig& config) {
    const ItemLevelTemplate* held = config.GetMergeItemLevel(bubble.groupId, bubble.level);
    const BubbleTemplate* kind = held ? config.GetBubbleById(held->bubbleId) : nullptr;
    return kind ? config.GetMergeItemLevelById(kind->cooldownTransformToGroupIdAndLevel) : nullptr;
}
Shared<MergeItemTO> TransformBubble(const MergeItemTO& bubble, const GameConfig& config) {
    const ItemLevelTemplate* level = WhatBubbleLeaves(bubble, config);
    if (!level) return {};
    Shared<MergeItemTO> item = level->CreateMergeItemTO(bubble.position->x, bubble.position->y);
    item->mergeItemSource = MergeItemSource::Bubble;
    return item;
}

std::function<void(PlayerGameDataTO&)> TakeRewardedItems(const PlayerGameDataTO& gameData) {
    std::vector<std::pair<protobuf::Str, int32_t>> packed;
    for (const MergeItemAmount& won : gameData.rewardedItems) packed.emplace_back(won.groupIdAndLevel, won.amount);
    return [packed](PlayerGameDataTO& later) {
        for (const auto& [id, amount] : packed) {
            MergeItemAmount* won = later.rewardedItems.Find(id);
            if (won && (won->amount -= amount) <= 0) later.rewardedItems.Erase(id);
        }
    };
}

}  // namespace BoardRecord
