// The day's pool of adverts: merges earn points, and points bring the next adverts of a list into the pool. How much a
// reward pays, and costs in points, may depend on the player's land.
#pragma once

#include <string_view>
#include <vector>

#include "schema/ads.h"
#include "schema/forward/config.h"
#include "schema/player.h"

namespace AdPool {

// What a reward pays to this player; null: it cannot be had.
const CurrencyAdRewardMatrix* RewardOf(const PlayerTO& player, const GameConfig& config,
                                       std::string_view currencyAdRewardId);
// Also adds the adverts that these points bring.
void SetPoints(PlayerTO& player, const GameConfig& config, int64_t earnedToday);
// An advert has been watched. One that was earned while the pool was full takes its place.
void TakeOut(PlayerTO& player, const GameConfig& config, std::string_view currencyAdRewardId);

}  // namespace AdPool

struct RewardHelper {
    // The day's list, in the order in which they come.
    static const std::vector<protobuf::Str>& GetAdPoolIds(const GameConfig& config, const PlayerGameDataTO& gameData);
};
