#include "offline/Logins.h"

#include "config/GameConfig.h"
#include "model/PlayerCurrencyService.h"
#include "offline/Crates.h"
#include "schema/board.h"
#include "schema/config_types.h"
#include "schema/currency_types.h"
#include "schema/items.h"

namespace {

// By group, in items of its first level: two of a level make one of the next.
using Worth = std::map<std::string, int64_t, std::less<>>;

int64_t WorthOf(int32_t level) {
    constexpr int32_t kHighest = 30;
    return int64_t{1} << (std::clamp(level, 1, kHighest) - 1);
}

Worth WhatPlayerHas(const PlayerGameDataTO& gameData, const GameConfig& config) {
    Worth worth;
    const auto count = [&](const protobuf::Str& itemId, int64_t amount) {
        const ItemLevelTemplate* item = config.GetMergeItemLevelById(itemId);  // null: the game has it no more
        if (item && amount > 0) worth[std::string(item->GetID())] += amount * WorthOf(item->GetLevel());
    };
    for (const auto* items : {&gameData.mergeItems, &gameData.inventoryMergeItems, &gameData.crateHolder}) {
        for (const MergeItemTO& item : *items) {
            worth[item.groupId.str()] += WorthOf(item.level);
            if (!item.generatorInfo) continue;
            for (const GeneratorOutputTO& inside : item.generatorInfo->generatorOutputs) {
                for (const protobuf::Str& id : inside.groupIdAndLevelList) count(id, 1);
            }
        }
    }
    for (const MergeItemAmount& won : gameData.rewardedItems) count(won.groupIdAndLevel, won.amount);
    return worth;
}

Worth WhatNewBoardHas(const GameConfig& config, int64_t stars) {
    Worth worth;
    for (const MergeItemTO& item : config.root->newPlayerConfig->initialMergeItems) {
        const bool exists = config.GetMergeItemLevel(item.groupId, item.level) != nullptr;
        if (exists && item.requiredLandLevel <= stars) worth[item.groupId.str()] += WorthOf(item.level);
    }
    return worth;
}

// The lowest level that is a generator, as there may be parts that merge into it. Null: the group has none that stays.
const ItemLevelTemplate* FirstGenerator(const std::string& group, const GameConfig& config) {
    for (int32_t level = 1; const ItemLevelTemplate* item = config.GetMergeItemLevel(group, level); ++level) {
        const GeneratorTemplate* generator = config.GetMergeGeneratorTemplate(item->generatorId);
        if (generator && generator->generatorTemplateType == GeneratorTemplateType::Default) return item;
    }
    return nullptr;
}

}  // namespace

void BringNewGenerators(OfflineGame& game) {
    const int64_t stars = AmountOf(game.Core(), CurrencyType::Stars);
    Worth has = WhatPlayerHas(*std::as_const(game.player).gameData, game.config);
    std::vector<std::string> missing;
    for (const auto& [group, due] : WhatNewBoardHas(game.config, stars)) {
        const ItemLevelTemplate* generator = FirstGenerator(group, game.config);
        if (!generator) continue;
        for (int64_t& worth = has[group]; worth < due; worth += WorthOf(generator->GetLevel())) {
            missing.emplace_back(generator->groupIdAndLevel);
        }
    }
    if (!missing.empty()) game.player.gameData->crateHolder.Add(MakeRewardCrate(game.config, missing));
}
