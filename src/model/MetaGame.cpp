#include "model/MetaGame.h"

#include <algorithm>
#include <limits>

#include "config/GameConfig.h"
#include "model/PlayerCurrencyService.h"
#include "schema/currency.h"
#include "schema/progress.h"

void EventPrizes::Add(const EventPrizes& more) {
    currencies = PlayerCurrencyService::CombineCurrencyLists(currencies, more.currencies);
    for (const protobuf::Str& chest : more.chestIds) chestIds.push_back(chest);
}
EventPrizes EventPrizes::Of(const MetaGameReward& level, const GameConfig& config, int32_t land) {
    return {config.GetRewardKeyCurrencyAmounts(level.rewardkeys, land), level.chestIds};
}

float MetaButtonProgressValues::normalizedProgress() const {
    if (maxProgress == minProgress) return 0;
    return std::clamp((static_cast<float>(progress) - minProgress) / (maxProgress - minProgress), 0.0f, 1.0f);
}

int32_t MetaGame::Balance(const PlayerTO& player, std::string_view currencyId) {
    constexpr int64_t kMost = std::numeric_limits<int32_t>::max();
    return static_cast<int32_t>(std::min(AmountOf(*player.coreInfo, currencyId), kMost));
}
MetaButtonProgressValues MetaGame::NextLevel(const Levels& levels, const MetaGameProgress& progress, int32_t balance) {
    const MetaGameReward* next = levels.Find(progress.lastClaimedLevel + 1);
    if (!next || next->cost.empty()) return {.progress = 1, .maxProgress = 1};  // all of them are claimed
    return {.progress = balance, .maxProgress = static_cast<float>(next->cost[0].amount)};
}
