#pragma once

#include <cstdint>

namespace Random {
// Two streams, so that no animation changes what the game draws: Game is for all that decides what happens (what the
// offline server answers, what is stored, what the player finds or is told), Look for what only looks, sounds or moves
// differently.
enum Stream { Game, Look };

void Seed(uint64_t seed);                                // 0: another one each time
int Below(int end, Stream stream = Game);                // 0 to end - 1; 0 when end is 0 or less
int Between(int first, int last, Stream stream = Game);  // both ends included
float Float(Stream stream = Game);                       // 0 up to, but not including, 1
float Float(float from, float to, Stream stream = Game);
}  // namespace Random
