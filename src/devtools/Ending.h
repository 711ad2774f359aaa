// Checks that all that a play has set going comes to an end: a sound of the reels, a shower of coins, an event's music.
#pragma once

#include <string>

class GameRun;

// Waits until nothing moves but loops, half a minute at most. Empty: then no effect goes on sounding either, and on the
// main screen its own music plays.
std::string WaitForEnding(GameRun& run);
