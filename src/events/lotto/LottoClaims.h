// Claims what model/events/LottoPrizes.h says is reached, and shows it.
#pragma once

#include <optional>

#include "schema/events.h"
#include "ui/rewards/ShowRewards.h"

class GlobalContext;

namespace LottoClaims {

// The player has it at once, chests unopened. None: it is not reached, or claimed; then nothing has changed.
[[nodiscard]] std::optional<Rewards> Claim(GlobalContext& context, const MetaGameTemplate& event,
                                           const MetaGameReward& reward);

// Opens a present and shows what was in it, after those that are being opened already.
Routine ShowReward(Ref<GlobalContext> context, std::string boardId, int32_t present, Rewards rewards);

}  // namespace LottoClaims
