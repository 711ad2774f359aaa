#include "tests/model/BoardPlayer.h"

#include "config/MergeItems.h"
#include "game/lands/BuildingActions.h"
#include "game/lands/NextLandActions.h"
#include "game/quests/QuestActions.h"
#include "model/LandHelper.h"
#include "model/PlayerService.h"
#include "schema/board.h"
#include "schema/board_requests.h"
#include "schema/config.h"
#include "schema/land_progress.h"
#include "schema/lands.h"
#include "schema/model_types.h"
#include "schema/quests.h"

int BoardPlayer::Land() const {
    return std::as_const(Player()).coreInfo->landProgress->landNumber;
}

int BoardPlayer::Spare(const std::string& itemId) const {
    auto spare = static_cast<int>(PlayerService::GetAllOpenMergeItemsWithID(GameData(), itemId).size());
    for (const protobuf::Str& questId : std::as_const(GameData()).activeQuests) {
        const auto& items = context.Config().GetQuestById(questId)->itemLevelsRequired;
        spare -= static_cast<int>(std::count(items.begin(), items.end(), itemId));
    }
    return spare;
}

std::vector<BoardPlayer::Item> BoardPlayer::OpenItems() const {
    std::vector<Item> open;
    for (size_t i = 0; i < GameData().mergeItems.size(); ++i) {
        Item item = GameData().mergeItems.At(i);
        if (item->mergeItemStatus == MergeItemStatus::Open && !item->bubbleStartTime) open.push_back(item);
    }
    return open;
}

bool BoardPlayer::Deliver() {
    const std::vector<Item> open = OpenItems();
    for (const protobuf::Str& questId : protobuf::List<protobuf::Str>(GameData().activeQuests)) {
        const QuestTemplate& quest = *context.Config().GetQuestById(questId);
        std::vector<Item> items;
        for (const protobuf::Str& wanted : quest.itemLevelsRequired) {
            const auto found = std::ranges::find_if(open, [&](const Item& item) {
                return wanted == item->groupIdAndLevel() && std::ranges::find(items, item) == items.end();
            });
            if (found != open.end()) items.push_back(*found);
        }
        if (items.size() != quest.itemLevelsRequired.size() || !DeliverQuest(context, quest, items)) continue;
        ++delivered;
        Spend(4);
        Ask<RespGetQuests>(GameRequestType::GetQuests, ReqGetQuests());
        run.Advance(0.02);  // the server answers what the game has asked for by itself
        Fight(quest.gameStateAfterClaiming);
        return true;
    }
    return false;
}

// Crates wait for a while before they open. They leave their holder as long as there is room to play.
bool BoardPlayer::Use() {
    constexpr int kRoomToPlay = 8;
    MergeItemService& board = *context.mergeItemService;
    for (const Item& item : OpenItems()) {
        board.StartItemCooldown(item);
        if (board.UseCurrencyItem(item)) return true;
    }
    return board.NumEmptyGridSpaces() > kRoomToPlay && board.AddNextCrateToGridFromHolder();
}

// Items that a quest waits for are kept as they are.
bool BoardPlayer::Merge() {
    MergeItemService& board = *context.mergeItemService;
    const auto& items = std::as_const(GameData()).mergeItems;
    for (const Item& item : OpenItems()) {
        for (const MergeItemTO& other : items) {
            if (other.groupId != item->groupId || !other.CanMerge(*item, context.Config())) continue;
            const int needed = other.mergeItemStatus == MergeItemStatus::Open ? 2 : 1;
            if (Spare(item->groupIdAndLevel()) < needed) continue;
            const auto drop = board.DropItem(item, *other.position);
            if (drop.result != DropResult::Merged) continue;
            board.PostSuccessfulMergeActions(drop.receiver);
            Spend(1.4);
            return true;
        }
    }
    return false;
}

// Whether the generator makes something that a quest still lacks.
bool BoardPlayer::Brings(const MergeItemTO& generator) const {
    const GameConfig& config = context.Config();
    const auto* kind = config.GetMergeGeneratorTemplate(generator.generatorInfo->generatorId);
    for (const protobuf::Str& questId : std::as_const(GameData()).activeQuests) {
        for (const protobuf::Str& wanted : config.GetQuestById(questId)->itemLevelsRequired) {
            const bool isItsGroup = std::ranges::any_of(kind->itemWeights, [&](const ItemWeight& weight) {
                return MergeItemHelper::GetID(weight.groupIdAndLevel) == MergeItemHelper::GetID(wanted);
            });
            if (isItsGroup && Spare(wanted.str()) < 0) return true;
        }
    }
    return false;
}

bool BoardPlayer::Dispense() {
    MergeItemService& board = *context.mergeItemService;
    std::vector<Item> generators = OpenItems();
    std::erase_if(generators, [](const Item& item) { return !item->IsGenerator(); });
    std::ranges::stable_sort(generators, {}, [this](const Item& item) {
        return item->IsCrate(context.Config()) ? 0 : Brings(*item) ? 1 : 2;
    });
    for (const Item& item : generators) {
        auto result = board.DispenseItem(item).result;
        if (result == DispenseResult::NoOutputs) {
            ReqGetGeneratorCache request;
            request.generatorPositions.Add(item->position->Clone());
            Ask<RespGetGeneratorCache>(GameRequestType::GetGeneratorCache, request);
            result = board.DispenseItem(item).result;
        }
        if (board.IsUsedUp(*item)) board.DestroyGenerator(item);
        if (result != DispenseResult::Placed) continue;
        Spend(0.8);
        return true;
    }
    return false;
}

// Sells the cheapest item of that level or above that no quest wants.
bool BoardPlayer::Sell(int fromLevel) {
    MergeItemService& board = *context.mergeItemService;
    Item worst;
    for (const Item& item : OpenItems()) {
        if (item->level < fromLevel || !board.IsMergeItemSellable(*item) || Spare(item->groupIdAndLevel()) < 1)
            continue;
        if (!worst || item->level < worst->level) worst = item;
    }
    if (!worst || !board.SellItem(worst)) return false;
    Spend(1.5);
    return true;
}

bool BoardPlayer::PlayBoard() {
    constexpr int kLastLevel = 8;  // two items of this level do not merge
    const MergeItemService& board = *context.mergeItemService;
    return Deliver() || Use() || Merge() || (board.NumEmptyGridSpaces() < kLastLevel && Sell(kLastLevel)) ||
           Dispense() || (!board.DoesGridHaveEmptySpaces() && Sell(1));
}

int BoardPlayer::Build() {
    const GameConfig& config = context.Config();
    for (int steps = 0;; ++steps) {
        const LandProgressTO& progress = *std::as_const(Player()).coreInfo->landProgress;
        const int land = progress.landNumber;
        for (const LandFeatureProgressTO& building : progress.featureProgress) {
            if (!building.destroyed) continue;
            if (BuildingActions::FixLandFeature(context, land, building.featureOrderNumber, false).status !=
                FixLandFeatureResultStatus::NoError) {
                return steps;
            }
            Spend(4);
        }
        const std::string cheapest = LandHelper::GetCheapestAvailableUpgradeID(progress, config);
        const auto& features = config.GetLandById(land)->landFeatures;
        const auto feature =
            std::ranges::find_if(features, [&](const LandFeatureTemplate& one) { return one.id == cheapest; });
        if (feature == features.end()) {
            NextLandActions::GoToNextLandIfComplete(context, {}, {});
            run.Advance(0.1);
            if (Land() == land) return steps;
            Spend(30);
            --steps;
        } else if (BuildingActions::UpgradeLand(context, land, feature->featureOrder).status !=
                   UpgradeLandResultStatus::NoError) {
            return steps;
        } else {
            Spend(4);
        }
    }
}
