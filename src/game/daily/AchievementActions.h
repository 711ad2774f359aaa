// Awards: the player does something again and again, and at certain numbers there is a reward to claim. What has been
// done is counted by the server, with everything else that it does for the player.
#pragma once

#include "schema/daily.h"
#include "schema/player.h"

class GlobalContext;

namespace AchievementActions {

// The next award of the set. Null: all have been claimed.
const AchievementInfo* CurrentAchievement(const AchievementSetTemplate& set, const PlayerGameDataTO& gameData);

bool CanClaim(GlobalContext& context, const AchievementSetTemplate& set);
int CountCompletedAchievements(GlobalContext& context);  // sets in which something can be claimed

// Credits the rewards of the next one. False: it has not been reached, and nothing has changed.
[[nodiscard]] bool Claim(GlobalContext& context, const AchievementSetTemplate& set);

}  // namespace AchievementActions
