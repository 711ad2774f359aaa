#include "engine/device/Random.h"

#include <random>

namespace {
// xorshift64*: the same numbers on every platform, which the standard distributions do not promise.
uint64_t states[] = {88172645463325252u, 88172645463325253u};
uint64_t NextRandom(Random::Stream stream) {
    uint64_t& state = states[stream];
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
    states[Game] = seed * 0x9E3779B97F4A7C15u | 1;
    states[Look] = ~states[Game] | 1;
}
int Random::Below(int end, Stream stream) {
    return end <= 0 ? 0 : static_cast<int>((NextRandom(stream) >> 32) * static_cast<uint64_t>(end) >> 32);
}
int Random::Between(int first, int last, Stream stream) {
    return first + Below(last - first + 1, stream);
}
float Random::Float(Stream stream) {
    return static_cast<float>(NextRandom(stream) >> 40) / static_cast<float>(1 << 24);
}
float Random::Float(float from, float to, Stream stream) {
    return from + (to - from) * Float(stream);
}
