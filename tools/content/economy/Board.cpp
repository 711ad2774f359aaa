#include <sstream>

#include "Economy.h"
#include "model/Position.h"
#include "schema/board.h"
#include "schema/items.h"
#include "schema/model_types.h"

namespace {

using Cell = std::pair<int, int>;  // column, row

std::string IdOf(const MergeItemTO& item) {
    return item.groupId.str() + "-" + std::to_string(item.level);
}

// "b-1", "b-1!", "tools-3#35", "#60": what lies on a cell, and how.
Shared<MergeItemTO> ReadItem(const std::string& written, Cell cell) {
    Shared<MergeItemTO> item = protobuf::Make<MergeItemTO>();
    item->position = protobuf::Make<Position>();
    item->position->x = cell.first;
    item->position->y = cell.second;
    const size_t stars = written.find('#');
    std::string id = written.substr(0, stars);
    if (id.ends_with('!')) {
        id.pop_back();
        item->mergeItemStatus = MergeItemStatus::Locked;
    }
    if (stars != written.npos) {
        item->requiredLandLevel = WholeIn(written.substr(stars + 1));
        item->mergeItemStatus = id.empty() ? MergeItemStatus::CoveredBlankByLevel : MergeItemStatus::CoveredByLevel;
    }
    if (id.empty()) id = "BlockA-1";
    item->groupId = id.substr(0, id.find('-'));
    item->level = WholeIn(id.substr(id.find('-') + 1));
    return item;
}

// Plays the tutorial's moves on the new board: all must be merges.
void AddMoves(const Json& moves, const std::map<Cell, std::string>& start, InitPlayerConfig& newPlayer) {
    std::map<Cell, std::string> board = start;
    for (const std::string written : moves) {
        Cell from, to;
        char mark;
        std::istringstream(written) >> from.first >> mark >> from.second >> mark >> to.first >> mark >> to.second;
        const std::string item = board[from];
        if (item.empty() || item != board[to]) throw std::runtime_error("the tutorial cannot merge " + written);
        TutorialMergeGridMove& move = newPlayer.tutorialMergeMoves.Add();
        Fill(move, {{"fromPosition", {{"x", from.first}, {"y", from.second}}},
                    {"endPosition", {{"x", to.first}, {"y", to.second}}},
                    {"fromPositionItemId", item},
                    {"endPositionItemId", item}});
        const size_t hyphen = item.find('-');
        board[to] = item.substr(0, hyphen + 1) + std::to_string(WholeIn(item.substr(hyphen + 1)) + 1);
        board.erase(from);
    }
}

// A chain that quests ask for must be within reach: its generator is uncovered by then, often enough to be merged up.
void CheckReach(const Economy& economy, const protobuf::MessageList<MergeItemTO>& board) {
    constexpr int kStarsOfALand = 30;
    std::map<std::string, std::string> firstLevel;  // of a generator's group
    for (const GeneratorTemplate& generator : economy.config.generators) {
        if (generator.generatorTemplateType == GeneratorTemplateType::Crate) continue;
        const std::string id = generator.generatorId.str(), group = id.substr(0, id.find('-'));
        const auto [first, isNew] = firstLevel.emplace(group, id);
        const int steps = WholeIn(id.substr(group.size() + 1)) - WholeIn(first->second.substr(group.size() + 1));
        std::vector<int> stars;
        for (const MergeItemTO& item : board) {
            if (IdOf(item) == first->second) stars.push_back(item.requiredLandLevel);
        }
        if (!first->second.ends_with("-1")) stars.push_back(0);  // the tutorial makes one
        std::ranges::sort(stars);
        for (const ItemWeight& output : generator.itemWeights) {
            const std::string item = output.groupIdAndLevel.str(), chain = item.substr(0, item.find('-'));
            const auto asked = economy.askedFrom.find(chain);
            if (asked == economy.askedFrom.end() || !item.ends_with("-1")) continue;
            const size_t needed = size_t{1} << steps;
            const int reached = std::max(1, kStarsOfALand * (asked->second - 1));
            bool isBroughtEarlier = false;
            for (const GeneratorTemplate& lower : economy.config.generators) {
                if (&lower == &generator) break;
                for (const ItemWeight& known : lower.itemWeights)
                    isBroughtEarlier |= known.groupIdAndLevel == output.groupIdAndLevel;
            }
            if (isBroughtEarlier || (stars.size() >= needed && stars[needed - 1] <= reached)) continue;
            const int from = stars.size() < needed ? 0 : (stars[needed - 1] + kStarsOfALand - 1) / kStarsOfALand + 1;
            throw std::runtime_error("quests ask for " + chain + " from land " + std::to_string(asked->second) +
                                     " on, but " + id + " cannot be had with " + std::to_string(reached) +
                                     " stars: " + (from ? "make its fromLand " + std::to_string(from) + ", or " : "") +
                                     "let a lower level bring it");
        }
    }
}

}  // namespace

void AddBoard(Economy& economy, const Json& board) {
    InitPlayerConfig& newPlayer = *economy.config.root->newPlayerConfig;
    std::vector<Shared<MergeItemTO>> items;
    std::map<Cell, std::string> start;
    int y = 0;
    for (const std::string row : board.at("rows")) {
        std::istringstream cells(row);
        int x = 0;
        for (std::string written; cells >> written; ++x) {
            if (written == ".") continue;
            items.push_back(ReadItem(written, {x, y}));
            start[{x, y}] = IdOf(*items.back());
        }
        const int width = economy.config.root->mergeBoardConfig->width;
        if (++y; x != width) {
            throw std::runtime_error("row " + std::to_string(y) + " has " + std::to_string(x) +
                                     " cells, but the board has " + std::to_string(width));
        }
    }
    if (const int height = economy.config.root->mergeBoardConfig->height; y != height)
        throw std::runtime_error("there are " + std::to_string(y) + " rows, but the board has " +
                                 std::to_string(height));
    // The tutorial takes the first item it finds: an open one
    std::ranges::stable_partition(items,
                                  [](const auto& item) { return item->mergeItemStatus == MergeItemStatus::Open; });
    for (auto& item : items) newPlayer.initialMergeItems.Add(std::move(item));
    AddMoves(board.at("tutorialMergeMoves"), start, newPlayer);
    CheckReach(economy, newPlayer.initialMergeItems);

    for (const auto& [id, weight] : board.at("bonus").items()) {
        ItemWeight& bonus = economy.config.root->mergeBoardConfig->itemWeightsGeneratedOnMerge.Add();
        bonus.weight = weight;
        if (id.empty()) continue;
        const ItemLevelTemplate* item = economy.config.itemLevels.Find(id);
        if (!item) throw std::runtime_error("bonus: there is no item " + id);
        bonus.groupIdAndLevel = id;
        bonus.itemId = item->id;
    }
}
