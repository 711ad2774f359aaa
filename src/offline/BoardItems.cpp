#include "offline/BoardItems.h"

#include "model/MetaGameService.h"
#include "offline/Draws.h"
#include "schema/events.h"

namespace {
size_t IndexOf(const PlayerGameDataTO& gameData, const Position& position) {
    size_t index = 0;
    while (index < gameData.mergeItems.size() && !gameData.mergeItems[index].position->Equals(position)) ++index;
    return index;
}
}  // namespace

Shared<MergeItemTO> ItemAt(const PlayerGameDataTO& gameData, const Position& position) {
    const size_t index = IndexOf(gameData, position);
    return index < gameData.mergeItems.size() ? gameData.mergeItems.At(index) : nullptr;
}
void RemoveItemAt(PlayerGameDataTO& gameData, const Position& position) {
    const size_t index = IndexOf(gameData, position);
    if (index < gameData.mergeItems.size()) gameData.mergeItems.Erase(index);
}

// An entry names its item by text or by number.
static const ItemLevelTemplate* ItemOf(const GameConfig& config, const ItemWeight& entry) {
    return entry.groupIdAndLevel.empty() ? config.GetMergeItemTemplateById(entry.itemId)
                                         : config.GetMergeItemLevelById(entry.groupIdAndLevel);
}

static std::vector<const ItemLevelTemplate*> DrawItems(const GameConfig& config,
                                                       const protobuf::MessageList<ItemWeight>& weights, int count) {
    std::vector<const ItemLevelTemplate*> drawn;
    for (int i = 0; i < count && !weights.empty(); ++i) drawn.push_back(ItemOf(config, *DrawByWeight(weights)));
    return drawn;
}

void AddOutputs(const GameConfig& config, const GeneratorTemplate& generator, int count, GeneratorInfo& info) {
    for (const ItemLevelTemplate* item : DrawItems(config, generator.itemWeights, count)) {
        if (item) info.generatorOutputs.Add().groupIdAndLevelList.push_back(item->groupIdAndLevel);
    }
}

protobuf::List<int32_t> DrawMergeBonuses(const PlayerTO& player, const GameConfig& config, int64_t nowMs, int count) {
    constexpr size_t kFirstWithout = 15;
    protobuf::MessageList<ItemWeight> weights = config.root->mergeBoardConfig->itemWeightsGeneratedOnMerge;
    for (const MetaGameTemplate* event : MetaGameService::GetAllInProgressMetaGames(player, config, nowMs)) {
        for (size_t i = 0; i < event->itemWeights.size(); ++i) weights.Add(event->itemWeights.At(i));
    }
    protobuf::List<int32_t> ids(kFirstWithout, 0);
    for (const ItemLevelTemplate* item : DrawItems(config, weights, count)) ids.push_back(item ? item->id : 0);
    return ids;
}
