// What the game writes when it goes to the background or ends, and reads at the next start.
#pragma once

#include <cstdint>

#include "schema/player.h"

namespace ExitFiles {

// The server's time in milliseconds: news that came since are shown at the next start.
void SaveExitTime(int64_t nowMs);
int64_t ReadExitTime();  // 0: the game has never been left

// How long the player's offers last and when they were last shown, which the server does not keep.
void SaveLocalBundleInfoFile(const PlayerTO& player);
void RestoreLocalBundleInfos(PlayerTO& player);  // into a record that has come from the server

}  // namespace ExitFiles
