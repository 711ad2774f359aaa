// A value over time, drawn by keys with rising times: "0:0,.5:1.2,1:1". Before the first key and after the last it
// stays there; without keys ("none") it is 0. It rests at each key, unless the key says how steeply it passes: "1:1:2"
// (units a second), or "1:1:2:-2" for before and after it.
#pragma once

#include <cstdint>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/core/Geometry.h"

// How a movement runs from one value to the next. Back goes a little too far first, Elastic swings, Bounce falls and
// jumps.
enum class Ease : uint8_t { Smooth, Linear, In, Out, Back, Elastic, Bounce };
float Eased(Ease ease, float part);  // 0 at 0, 1 at 1
bool ParseValue(Ease& value, std::string_view text);
constexpr const char* kEaseNames = "smooth, linear, in, out, back, elastic or bounce";

struct Curve {
    struct Key {
        float time = 0, value = 0;
        float in = 0, out = 0;  // slopes before and after it
    };
    std::vector<Key> keys;

    float At(float time) const;
    float Length() const { return keys.empty() ? 0 : keys.back().time; }
    Curve Shaped(Ease ease) const;  // the same values at the keys, another way between them
    static constexpr const char* kWants = "time:value,time:value with rising times";
};
bool ParseValue(Curve& value, std::string_view text);

// A colour over time: "0:#ffffff,1:gold". Without keys it is white.
struct ColorCurve {
    std::vector<std::pair<float, Color>> keys;
    Color At(float time) const;
    float Length() const { return keys.empty() ? 0 : keys.back().first; }
    static constexpr const char* kWants = "time:colour,time:colour with rising times";
};
bool ParseValue(ColorCurve& value, std::string_view text);
