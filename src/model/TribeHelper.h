// Joining a tribe, its level, and the seasons of the tribes' tournament: one after the other with a pause after each.
// Times are server milliseconds.
#pragma once

#include "schema/forward/player.h"
#include "schema/tribe.h"
#include "schema/tribes.h"

namespace TribeHelper {

// A member waits for no other tribe: applications and suggestions are forgotten.
void Join(PlayerTO& player, const Shared<TribeTO>& tribe);
// Others have removed the player. Without an id: from the player's own tribe. Null: the player was not in it, or it is
// not known.
const TribeTO* Remove(PlayerTO& player, const protobuf::Str& tribeId);

// The tribe's head as screens show it. The player's own stars may have grown since its members were counted.
Shared<TribeBasicInfo> HeadNow(const TribeTO& tribe, const PlayerTO& player);

int64_t LevelOf(const TribeConfig& rules, int64_t xp);

bool IsTribeXPTournamentActive(const TribeTournamentConfig& seasons, int64_t nowMs);
int64_t GetCurrentTimeInTribeXPTournamentSeason(const TribeTournamentConfig& seasons, int64_t nowMs);
int64_t GetTribeXPTournamentEndTime(const TribeTournamentConfig& seasons, int64_t nowMs);  // with the pause after it

// As a tribe's members see it.
struct Season {
    bool isOn = false;
    int64_t countdownEnd = 0;  // when it ends, or when the next one begins
};
Season SeasonOf(const TribeTO& tribe, const TribeTournamentConfig& seasons, int64_t nowMs);

}  // namespace TribeHelper
