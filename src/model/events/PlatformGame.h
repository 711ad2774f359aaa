// The board game of platforms: a row of them, numbered from 0, and a boss beside the last one. A position below
// `totalPlatformAmount` is a platform; from there on it counts the hits on the boss, and below 0 the game is complete.
// The game and the server both read it so.
#pragma once

#include "model/PlayerCurrencyService.h"
#include "schema/forward/config.h"
#include "schema/forward/event_games.h"
#include "schema/forward/event_requests.h"
#include "schema/forward/events.h"
#include "schema/forward/player.h"

namespace PlatformGame {

constexpr int32_t kComplete = -1;

int32_t GetPlatformNumber(const PlatformMetaGameTemplate& event, int32_t position);  // where the player stands
bool HasReachedBoss(const PlatformMetaGameTemplate& event, int32_t position);
int32_t GetCurrentBossHealth(const PlatformMetaGameTemplate& event, int32_t position);

// A reward of the event, by the land on which the player has begun it.
CurrencyList RewardsOf(const GameConfig& config, const PlayerCoreTO& core, const PlatformMetaGameTemplate& event,
                       const MetaGameReward& reward);
// What a turn pays that began at `from`.
CurrencyList Winnings(const GameConfig& config, const PlayerCoreTO& core, const PlatformMetaGameTemplate& event,
                      int32_t from, const RespPlayPlatformMetaGame& turn);

}  // namespace PlatformGame
