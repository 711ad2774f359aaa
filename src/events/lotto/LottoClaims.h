// Columns of the fruit lotto and stages of the jigsaw: each is paid once, when the player holds what it asks for, and
// that stays with the player.
#pragma once

#include <optional>

#include "model/MetaGame.h"
#include "schema/events.h"
#include "ui/rewards/ShowRewards.h"

class GlobalContext;

namespace LottoClaims {

bool IsClaimed(const MetaGameReward& reward, const MetaGameProgress& progress);
bool IsReached(const MetaGameReward& reward, const PlayerCoreTO& core);  // claimed or not

// The player has it at once, chests unopened. None: it is not reached, or claimed; then nothing has changed.
[[nodiscard]] std::optional<Rewards> Claim(GlobalContext& context, const MetaGameTemplate& event,
                                           const MetaGameReward& reward);

// When the event is over: all that is reached and not claimed, as the game was closed in that very moment.
EventPrizes TakeReached(const MetaGame::Levels& rewards, MetaGameProgress& progress, const PlayerCoreTO& core,
                        const GameConfig& config);

// Opens a present and shows what was in it, after those that are being opened already.
Routine ShowReward(Ref<GlobalContext> context, std::string boardId, int32_t present, Rewards rewards);

}  // namespace LottoClaims
