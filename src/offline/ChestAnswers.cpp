// What is in a chest. It is bought, won, or lies on the merge board.
#include "engine/device/Random.h"
#include "model/BoardRecord.h"
#include "model/ChestCards.h"
#include "model/Days.h"
#include "model/MetaGameService.h"
#include "model/PlayerService.h"
#include "offline/CardAnswers.h"
#include "offline/Crates.h"
#include "offline/Draws.h"
#include "offline/MarketStock.h"
#include "schema/board.h"
#include "schema/chests.h"
#include "schema/config_types.h"
#include "schema/events.h"
#include "schema/land_progress.h"
#include "schema/model_types.h"

using protobuf::Make;

namespace {

// The last weight counts one less.
std::string ChooseChestByWeight(const protobuf::MessageList<ChestWeight>& weights) {
    const ChestWeight* chosen = EntryAt(weights, Random::Between(1, SumOfWeights(weights) - 1));
    return chosen ? chosen->chestId.str() : "";
}

ChestUnlockResult FindChestOfItem(OfflineGame& game, const Position& position, RespOpenChest& response) {
    const Shared<MergeItemTO> item = BoardRecord::ItemAt(*game.player.gameData, position);
    if (!item || item->mergeItemStatus != MergeItemStatus::Open) return ChestUnlockResult::ItemDoesNotExist;
    const ItemLevelTemplate* level = game.config.GetMergeItemLevelById(item->groupIdAndLevel());
    if (!level || level->itemType != ItemType::GainChest || !level->usable) {
        return ChestUnlockResult::ItemCannotBeRedeemed;
    }
    response.chestId = ChooseChestByWeight(game.config.root->mergeBoardConfig->useItemGainChestWeights);
    game.Owe([position = item->position->Clone()](PlayerTO& record) {
        BoardRecord::RemoveItemAt(*record.gameData, *position);
    });
    return ChestUnlockResult::NoError;
}

ChestUnlockResult Pay(const ReqOpenChest& request, const ChestTemplate& chest, OfflineGame& game) {
    const PlayerTO& player = game.player;
    if (request.isRewardChest) {
        const RewardChestInfo* owned = player.gameData->rewardChests.Find(chest.chestId);
        const bool isThere = game.isClientsRecord || (owned && owned->numberOfFreeOpenings > 0);
        if (!isThere) return ChestUnlockResult::InvalidAmountOfFreeChests;
        game.Owe(
            [won = chest.chestId.str()](PlayerTO& record) { PlayerService::RemoveChests(*record.gameData, {won}); });
        return ChestUnlockResult::NoError;
    }
    const ChestLevelMatrix* price =
        game.config.GetChestRewardMatrix(chest.chestId, player.coreInfo->landProgress->landNumber);
    const bool isInMarket = request.chestLocation == ChestLocation::TribeMarket;
    const bool isSold = isInMarket
                            ? !chest.costInMarket.empty() && CanBeBought({.good = chest.chestId,
                                                                          .stock = chest.maxInventoryInPeriod,
                                                                          .unlockTribeLevel = chest.unlockTribeXpLevel},
                                                                         game)
                            : price != nullptr;
    if (!isSold) return ChestUnlockResult::InvalidChest;
    if (!game.TakePrice(isInMarket ? chest.costInMarket : price->cost)) return ChestUnlockResult::NotEnoughCurrency;
    if (isInMarket) game.Owe([id = chest.chestId](PlayerTO& record) { CountMarketPurchase(*record.coreInfo, id, 1); });
    return ChestUnlockResult::NoError;
}

void DrawFrom(const ChestItemPool& pool, int count, const OfflineGame& game, CurrencyList& drawn) {
    const int32_t land = game.LandNumber();
    std::vector<const ChestItem*> eligible;
    for (const ChestItem& item : pool.itemPool) {
        const CurrencyTemplate* currency = game.config.GetCurrencyById(item.itemCurrencyTemplateId);
        if (currency && currency->requiredLandNumber <= land) eligible.push_back(&item);
    }
    for (; count > 0 && !eligible.empty(); --count) {
        const ChestItem& item = *TakeAny(eligible);
        drawn.Add(Make<CurrencyAmount>(item.itemCurrencyTemplateId, item.amount));
    }
}

template <class Event>
MetaGameService::Events<Event> Running(const OfflineGame& game, int64_t atMs) {
    return MetaGameService::GetInProgressMetaGamesOfType<Event>(game.player, game.config, atMs);
}
bool DoEventsAdd(const OfflineGame& game, int64_t atMs) {
    return !Running<ChestRewardsMetaGameTemplate>(game, atMs).empty() ||
           !Running<ChestFlurryMetaGameTemplate>(game, atMs).empty();
}

// When the chest was opened before, without the player seeing it: it still holds what events added then. Empty: it was
// not opened.
std::optional<int64_t> TakeOpenedTime(const protobuf::Str& chestId, OfflineGame& game) {
    RewardChestInfo* waiting = game.player.gameData->rewardChests.Find(chestId);
    if (!waiting || waiting->lastOpenedTime == 0) return {};
    const int64_t openedMs = waiting->lastOpenedTime;
    if (waiting->numberOfFreeOpenings <= 1) waiting->lastOpenedTime = 0;
    return openedMs;
}

void AddEventCrate(const ChestRewardsProgressiveReward* reward, const OfflineGame& game, RespOpenChest& response) {
    if (reward) response.rewardCrates.Add(MakeRewardCrate(game.config, reward->itemRewards));
}

void Open(const ChestTemplate& chest, int64_t openedMs, OfflineGame& game, RespOpenChest& response) {
    const auto chestEvents = Running<ChestRewardsMetaGameTemplate>(game, openedMs);
    const auto flurries = Running<ChestFlurryMetaGameTemplate>(game, openedMs);
    int usual = 0, drawn = 0;  // by the sum of all pools: an event adds to the chest, not to each card in it
    for (const ChestItemPool& pool : chest.pools) {
        usual += pool.numOfItems;
        const int count = CardsWithEvents(usual, game.player, game.config, openedMs) - drawn;
        drawn += count;
        DrawFrom(pool, count, game, response.currencies);
        for (const auto* event : flurries) {
            AddEventCrate(event->chestRewardsProgressiveRewards.Find(chest.chestId), game, response);
        }
    }
    const auto withCrates = std::ranges::find_if(
        chestEvents, [](const auto* event) { return !event->chestRewardsProgressiveRewards.empty(); });
    if (withCrates != chestEvents.end()) {
        AddEventCrate((*withCrates)->chestRewardsProgressiveRewards.Find(chest.chestId), game, response);
    }
    game.Owe(response.currencies);
    game.Owe(response.rewardCrates);
    response.newlyCompletedCardSets = CompleteCardSets(game.Core().lessUsedCurrencies, response.currencies, game);
    game.Count(StatType::OpenChest);
}

}  // namespace

static Shared<RespOpenChest> AnswerOpenChest(const ReqOpenChest& request, OfflineGame& game) {
    Shared<RespOpenChest> response = Make<RespOpenChest>();
    response->chestId = request.chestId;
    const bool isOnBoard = request.chestId.empty() && request.itemPosition;
    if (isOnBoard) response->chestUnlockResult = FindChestOfItem(game, *request.itemPosition, *response);
    if (response->chestUnlockResult != ChestUnlockResult::NoError) return response;
    const ChestTemplate* chest = game.config.GetChestById(response->chestId);
    if (!chest) {
        response->chestUnlockResult = ChestUnlockResult::InvalidChest;
    } else if (!isOnBoard) {
        response->chestUnlockResult = Pay(request, *chest, game);
    }
    if (response->chestUnlockResult != ChestUnlockResult::NoError) return response;
    const size_t paid = game.owed.size();
    const int chests = PlayerService::GetStatAmount(StatType::OpenChest, game.player);
    const int cards = PlayerService::GetStatAmount(StatType::CollectCard, game.player);
    const auto openedBefore =
        request.isRewardChest && !isOnBoard ? TakeOpenedTime(chest->chestId, game) : std::optional<int64_t>();
    const int64_t openedMs = openedBefore.value_or(game.nowMs);
    Open(*chest, openedMs, game, *response);
    if (game.isClientsRecord) {  // whoever never sees the answer finds the chest unopened, and uncounted
        game.owed.resize(paid);
        game.Owe([id = chest->chestId, openedMs, isMore = DoEventsAdd(game, openedMs)](PlayerTO& record) {
            PlayerService::AddChests(*record.gameData, id, 1);
            if (isMore) record.gameData->rewardChests.Find(id)->lastOpenedTime = openedMs;
        });
        const auto uncount = [&game](StatType type, int before) {
            const int counted = PlayerService::GetStatAmount(type, game.player) - before;
            game.Owe([type, counted](PlayerTO& record) {
                record.coreInfo->stats.Ensure(protobuf::NameOf(type), &StatCount::statId).count -= counted;
            });
        };
        uncount(StatType::OpenChest, chests);
        uncount(StatType::CollectCard, cards);
    }
    return response;
}
OFFLINE_ANSWER(OpenChest, AnswerOpenChest)
