#include "model/AdPool.h"

#include "config/ByLand.h"
#include "schema/config.h"
#include "schema/land_progress.h"

const CurrencyAdRewardMatrix* AdPool::RewardOf(const PlayerTO& player, const GameConfig& config,
                                               std::string_view currencyAdRewardId) {
    const CurrencyAdReward* reward = config.GetCurrencyAdRewardById(currencyAdRewardId);
    if (!reward || !reward->rewardDynamicByLandOrder) return config.currencyAdRewardMatrix.Find(currencyAdRewardId);
    return ByLand(player.coreInfo->landProgress->landNumber, [&](int32_t land) {
        return config.currencyAdRewardMatrix.Find(std::to_string(land) + "-" + std::string(currencyAdRewardId));
    });
}

// The row of the highest land that is not above the player's, or else the first.
const std::vector<protobuf::Str>& RewardHelper::GetAdPoolIds(const GameConfig& config,
                                                             const PlayerGameDataTO& gameData) {
    const auto& rows =
        gameData.adsInfo->hasIAPToday ? config.root->iapPlayerAdPoolIdsMatrix : config.root->adPoolIdsMatrix;
    const AdPoolIdsMatrix *best = nullptr, *first = nullptr;
    for (const AdPoolIdsMatrix& row : rows) {
        if (!first) first = &row;
        if (row.landOrder <= gameData.adsInfo->landNumberToday && (!best || row.landOrder > best->landOrder)) {
            best = &row;
        }
    }
    static const std::vector<protobuf::Str> none;
    return best ? best->adPoolIds : first ? first->adPoolIds : none;
}

void AdPool::SetPoints(PlayerTO& player, const GameConfig& config, int64_t earnedToday) {
    const RootConfig& root = *config.root;
    PlayerAdvertPoolInfoTO& pool = player.gameData->adsInfo.Ensure();
    player.gameData->dailyData.Ensure().standardCurrencyEarnedToday = earnedToday;
    const auto& ids = RewardHelper::GetAdPoolIds(config, *player.gameData);
    if (ids.empty()) return;
    const int32_t count = static_cast<int32_t>(ids.size());
    int32_t next = std::max(pool.currentAdPoolIndex, 0) % count;  // the list may have become shorter
    while (static_cast<int32_t>(pool.adsInPool.size()) < root.maxAdsInPool) {
        const protobuf::Str& id = ids[next];
        const CurrencyAdRewardMatrix* row = RewardOf(player, config, id);
        const int64_t points = earnedToday - pool.standardCurrencySpentOnAdsToday;
        if (!row || points < row->requiredAmount) break;
        pool.adsInPool.push_back(id);
        pool.standardCurrencySpentOnAdsToday += row->requiredAmount;
        next = (next + 1) % count;
    }
    pool.currentAdPoolIndex = next;
}

void AdPool::TakeOut(PlayerTO& player, const GameConfig& config, std::string_view currencyAdRewardId) {
    auto& pool = player.gameData->adsInfo.Ensure().adsInPool;
    const auto watched = std::ranges::find(pool, protobuf::Str(currencyAdRewardId));
    if (watched == pool.end()) return;  // it was one of the shop's
    pool.erase(watched);
    SetPoints(player, config, player.gameData->dailyData.Ensure().standardCurrencyEarnedToday);
}
