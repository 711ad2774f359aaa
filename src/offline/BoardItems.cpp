#include "offline/BoardItems.h"

#include "model/MetaGameService.h"
#include "model/board/MergeItemService.h"
#include "schema/config.h"
#include "schema/events.h"

void AddOutputs(const GameConfig& config, const GeneratorTemplate& generator, int count, GeneratorInfo& info) {
    for (const std::string& item :
         MergeItemService::GetGroupAndLevelFromWeights(generator.itemWeights, count, config)) {
        if (!item.empty()) info.generatorOutputs.Add().groupIdAndLevelList.push_back(item);
    }
}

protobuf::List<int32_t> DrawMergeBonuses(const PlayerTO& player, const GameConfig& config, int64_t nowMs, int count) {
    constexpr size_t kFirstWithout = 15;
    protobuf::MessageList<ItemWeight> weights = config.root->mergeBoardConfig->itemWeightsGeneratedOnMerge;
    for (const MetaGameTemplate* event : MetaGameService::GetAllInProgressMetaGames(player, config, nowMs)) {
        if (MetaGame::Of(*event)->IsComplete(player)) continue;
        for (size_t i = 0; i < event->itemWeights.size(); ++i) weights.Add(event->itemWeights.At(i));
    }
    protobuf::List<int32_t> ids(kFirstWithout, 0);
    for (const std::string& item : MergeItemService::GetGroupAndLevelFromWeights(weights, count, config)) {
        const ItemLevelTemplate* level = config.GetMergeItemLevelById(item);
        ids.push_back(level ? level->id : 0);
    }
    return ids;
}
