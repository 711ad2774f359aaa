#include "engine/device/Random.h"

#include <random>

namespace {
// xorshift64*: the same numbers on every platform, which the standard distributions do not promise.
uint64_t state = 88172645463325252u;
uint64_t NextRandom() {
    state ^= state >> 12;
    state ^= state << 25;
    state ^= state >> 27;
    return state * 2685821657736338717u;
}
}  // namespace

void Random::Seed(uint64_t seed) {
    if (seed == 0) {
        std::random_device device;
        seed = static_cast<uint64_t>(device()) << 32 | device();
    }
    state = seed * 0x9E3779B97F4A7C15u | 1;
}
int Random::Below(int end) {
    return end <= 0 ? 0 : static_cast<int>((NextRandom() >> 32) * static_cast<uint64_t>(end) >> 32);
}
int Random::Between(int first, int last) {
    return first + Below(last - first + 1);
}
float Random::Float() {
    return static_cast<float>(NextRandom() >> 40) / static_cast<float>(1 << 24);
}
float Random::Float(float from, float to) {
    return from + (to - from) * Float();
}
