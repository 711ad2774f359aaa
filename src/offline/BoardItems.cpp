#include "offline/BoardItems.h"

#include "model/MetaGameService.h"
#include "offline/Draws.h"
#include "offline/Logins.h"
#include "schema/config.h"
#include "schema/events.h"
#include "schema/rewards.h"

// Draws `count` item ids by their weights; an id is empty where a weight names no item.
static std::vector<std::string> GetGroupAndLevelFromWeights(const protobuf::MessageList<ItemWeight>& weights, int count,
                                                            const GameConfig& config) {
    constexpr int kMostAtOnce = 1000;  // whatever a configuration may ask for
    std::vector<std::string> drawn;
    for (int i = 0; i < std::min(count, kMostAtOnce); ++i) {
        const ItemWeight* chosen = DrawByWeight(weights);
        const bool isNumber = chosen && chosen->groupIdAndLevel.empty() && chosen->itemId > 0;
        const ItemLevelTemplate* level = isNumber ? config.GetMergeItemTemplateById(chosen->itemId) : nullptr;
        drawn.push_back(level ? level->groupIdAndLevel.str() : chosen ? chosen->groupIdAndLevel.str() : "");
    }
    return drawn;
}

void AddOutputs(const GameConfig& config, const GeneratorTemplate& generator, int count, GeneratorInfo& info) {
    for (const std::string& item : GetGroupAndLevelFromWeights(generator.itemWeights, count, config)) {
        if (!item.empty()) info.generatorOutputs.Add().groupIdAndLevelList.push_back(item);
    }
}

// Whether all prizes of this run are won. What the record says may still be of the last run: the game begins the new
// one after its login.
static bool IsAllWon(const MetaGameTemplate& event, const PlayerTO& player, const GameConfig& config, int64_t nowMs) {
    const MetaGameProgress* run = player.coreInfo->metaGameProgress.Find(event.id);
    return run && run->startTime >= MetaGameService::GetStartTime(player, config, event, nowMs) &&
           MetaGame::Of(event)->IsComplete(player);
}

protobuf::List<int32_t> DrawMergeBonuses(const PlayerTO& player, const GameConfig& config, int64_t nowMs, int count) {
    constexpr size_t kFirstWithout = 15;
    protobuf::MessageList<ItemWeight> weights = config.root->mergeBoardConfig->itemWeightsGeneratedOnMerge;
    for (const MetaGameTemplate* event : MetaGameService::GetAllInProgressMetaGames(player, config, nowMs)) {
        if (IsAllWon(*event, player, config, nowMs)) continue;
        for (size_t i = 0; i < event->itemWeights.size(); ++i) weights.Add(event->itemWeights.At(i));
    }
    protobuf::List<int32_t> ids(kFirstWithout, 0);
    for (const std::string& item : GetGroupAndLevelFromWeights(weights, count, config)) {
        const ItemLevelTemplate* level = config.GetMergeItemLevelById(item);
        ids.push_back(level ? level->id : 0);
    }
    return ids;
}

void DrawForNewEvents(OfflineGame& game) {
    // The first event begins when the game comes to its land, or here if the game was killed on the way.
    const int32_t firstLand = game.config.root->newPlayerConfig->initialMetaGameEventSchedule->requiredLevelToStart;
    int64_t& firstBegins = game.player.coreInfo->timeStartMetaGames;
    if (firstBegins < 1 && game.LandNumber() >= firstLand) firstBegins = game.nowMs;
    auto& outcomes = game.player.gameData->mergeGeneratesItemIds;
    const auto comesFrom = [&](const MetaGameTemplate& event, int32_t outcome) {
        return std::ranges::any_of(event.itemWeights, [&](const ItemWeight& weight) {
            const ItemLevelTemplate* item = game.config.GetMergeItemLevelById(weight.groupIdAndLevel);
            return item && item->id == outcome;
        });
    };
    const auto isMissing = [&](const MetaGameTemplate* event) {
        return !event->itemWeights.empty() && !IsAllWon(*event, game.player, game.config, game.nowMs) &&
               std::ranges::none_of(outcomes, [&](int32_t outcome) { return comesFrom(*event, outcome); });
    };
    if (std::ranges::none_of(MetaGameService::GetAllInProgressMetaGames(game.player, game.config, game.nowMs),
                             isMissing)) {
        return;
    }
    const auto drawn = DrawMergeBonuses(game.player, game.config, game.nowMs, static_cast<int>(outcomes.size()));
    const auto count = static_cast<std::ptrdiff_t>(std::min(outcomes.size(), drawn.size()));
    outcomes.assign(drawn.end() - count, drawn.end());  // without those that never bring any
}
