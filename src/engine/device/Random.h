#pragma once

#include <cstdint>

namespace Random {
void Seed(uint64_t seed);          // 0: another one each time
int Below(int end);                // 0 to end - 1; 0 when end is 0 or less
int Between(int first, int last);  // both ends included
float Float();                     // 0 up to, but not including, 1
float Float(float from, float to);
}  // namespace Random
