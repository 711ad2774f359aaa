#include <cmath>

#include "Economy.h"
#include "config/MergeItems.h"
#include "engine/core/Contains.h"
#include "schema/board.h"
#include "schema/items.h"

namespace {

// The pictures of a group may have a name of their own.
std::string Icon(const std::string& group, const Json& row, int level) {
    return row.value("icon", group) + "-" + std::to_string(level);
}

ItemLevelTemplate& AddItem(Economy& economy, const std::string& group, const Json& row, int level) {
    ItemLevelTemplate& item =
        AddRow(economy.config.itemLevels, &ItemLevelTemplate::groupIdAndLevel, group + "-" + std::to_string(level));
    item.id = 100 * AboveZero(row.at("number")) + level;
    item.iconName = Icon(group, row, level);
    return item;
}

// What brings itself, by whatever way, fills the board.
void CheckEnds(const GameConfig& config) {
    for (const GeneratorTemplate& first : config.generators) {
        std::vector<std::string_view> brought{MergeItemHelper::GetID(first.generatorId)};
        for (size_t i = 0; i < brought.size(); ++i) {
            for (const GeneratorTemplate& next : config.generators) {
                if (MergeItemHelper::GetID(next.generatorId) != brought[i]) continue;
                for (const ItemWeight& item : next.itemWeights) {
                    const std::string_view group = MergeItemHelper::GetID(item.groupIdAndLevel);
                    if (group == brought[0])
                        throw std::runtime_error(std::string(group) + ": brings itself, without end: take \"" +
                                                 item.groupIdAndLevel.str() + "\" out of " +
                                                 std::string(MergeItemHelper::GetID(next.generatorId)));
                    if (!Contains(brought, group)) brought.push_back(group);
                }
            }
        }
    }
}

}  // namespace

void AddItems(Economy& economy, const Json& items) {
    const Json& sale = items.at("sale");
    for (size_t level = 1; level <= sale.size(); ++level) {
        if (sale[level - 1] > 1) throw std::runtime_error("sale: " + sale[level - 1].dump() + " of what an item costs");
        const double worth = sale[level - 1].get<double>() * std::exp2(static_cast<double>(level - 1));
        At("sale", [&] { economy.AddReward("sale" + std::to_string(level), {{"worth", worth}}); });
    }
    ForEach(items.at("chains"), [&](const std::string& group, const Json& row) {
        NeedOnly(row, {"number", "levels", "fromLand", "givers", "icon"});
        for (int level = 1; level <= AboveZero(row.value("levels", Json(8))); ++level) {
            ItemLevelTemplate& item = AddItem(economy, group, row, level);
            item.rewardKeyForSale = "sale" + std::to_string(level);
            item.showSpecialParticles = level > 6;
            for (const auto& [from, bubble] : items.at("bubbles").items()) {
                if (level >= WholeIn(from)) item.bubbleId = bubble.get<std::string>();
            }
        }
        if (row.contains("fromLand")) economy.askedFrom[group] = economy.Land(row["fromLand"]);
        economy.askedBy[group] = row.value("givers", std::vector<std::string>{"quest_builder"});
    });
    ForEach(items.at("currencies"), [&](const std::string& group, const Json& row) {
        NeedOnly(row, {"number", "rewards", "icon"});
        int level = 0;
        for (const std::string key : row.at("rewards")) {
            ItemLevelTemplate& item = AddItem(economy, group, row, ++level);
            item.itemType = ItemType::GainCurrency;
            item.usable = true;
            item.rewardKeyForGainCurrency = key;
        }
    });
    ForEach(items.at("eventItems"), [&](const std::string& group, const Json& row) {
        NeedOnly(row, {"number", "pays", "also", "icon"});
        int level = 0;
        for (const Json& reward : row.at("pays")) {
            ItemLevelTemplate& item = AddItem(economy, group, row, ++level);
            item.itemType = ItemType::GainCurrency;
            item.usable = true;
            item.rewardKeyForGainCurrency = group + std::to_string(level);
            item.additionalRewardKeyForGainCurrency = row.value("also", "");
            item.rewardKeyForSale = "sale" + std::to_string(level);  // for who does not play that event
            economy.AddReward(item.rewardKeyForGainCurrency.str(), reward);
        }
    });
}

void AddGenerators(Economy& economy, const Json& generators) {
    ForEach(generators, [&](const std::string& group, const Json& row) {
        NeedOnly(row, {"number", "levels", "from", "icon"});
        const int first = row.value("from", 1);
        for (int level = 1; level < first; ++level) {
            AddItem(economy, group, row, level).iconName = group + "-" + std::to_string(level);
        }
        int level = first;
        for (const Json& outputs : row.at("levels")) {
            ItemLevelTemplate& item = AddItem(economy, group, row, level);
            item.iconName = Icon(group, row, level - first + 1);
            item.itemType = ItemType::Generator;
            item.generatorId = group + "-" + std::to_string(level++);

            GeneratorTemplate& generator =
                AddRow(economy.config.generators, &GeneratorTemplate::generatorId, item.generatorId);
            Fill(generator, {{"itemWeights", outputs}});
            generator.cacheReqSize = 20;
            generator.cacheReqThreshold = 5;
            for (int i = 0; i < 4; ++i) {  // the tutorial needs to know what comes
                generator.initialOutputs.Add().groupIdAndLevelList.push_back(outputs.begin().key());
            }
        }
        std::vector<std::string> chains;
        for (const auto& [output, weight] : row["levels"].back().items()) {
            const std::string chain = output.substr(0, output.find('-'));
            if (economy.askedFrom.contains(chain) && std::ranges::find(chains, chain) == chains.end()) {
                chains.push_back(chain);
            }
        }
        if (!chains.empty()) economy.generated.push_back(chains);
    });
    CheckEnds(economy.config);
    for (const auto& [chain, land] : economy.askedFrom) {
        const auto brings = [&](const std::vector<std::string>& chains) {
            return std::ranges::find(chains, chain) != chains.end();
        };
        if (std::ranges::none_of(economy.generated, brings)) {
            throw std::runtime_error("nothing brings " + chain +
                                     ", which quests ask for: add it to a generator's last level");
        }
    }
}
