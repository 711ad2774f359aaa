// A value over time: keys "0:0,.5:1.2,1:1" with rising times; before the first and after the last it stays there.
#pragma once

#include <cstdint>
#include <string_view>
#include <utility>
#include <vector>

enum class Ease : uint8_t { Smooth, Linear, In, Out };

struct Curve {
    std::vector<std::pair<float, float>> keys;  // time, value
    float At(float time, Ease ease = Ease::Smooth) const;
    float Length() const { return keys.empty() ? 0 : keys.back().first; }
    static constexpr const char* kWants = "time:value,time:value with rising times";
};
bool ParseValue(Curve& value, std::string_view text);
