// Columns of the fruit lotto and stages of the jigsaw: each is paid once, when the player holds what it asks for, and
// that stays with the player.
#pragma once

#include "model/MetaGame.h"

namespace LottoPrizes {

bool IsClaimed(const MetaGameReward& reward, const MetaGameProgress& progress);
bool IsReached(const MetaGameReward& reward, const PlayerCoreTO& core);  // claimed or not

// When the event is over: all that is reached and not claimed, as the game was closed in that very moment.
EventPrizes TakeReached(const MetaGame::Levels& rewards, MetaGameProgress& progress, const PlayerCoreTO& core,
                        const GameConfig& config);

}  // namespace LottoPrizes
