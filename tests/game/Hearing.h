#pragma once

#include <algorithm>
#include <vector>

#include "engine/sound/Sounds.h"

// Whether anything sounds in the next seconds; no frame passes meanwhile. Music is to be off.
inline bool IsHeard(double seconds) {
    const int frames = static_cast<int>(seconds * 44100);
    std::vector<float> stereo(static_cast<size_t>(frames) * 2);
    Sounds::Mix(stereo.data(), frames);
    return std::ranges::any_of(stereo, [](float value) { return value != 0; });
}
