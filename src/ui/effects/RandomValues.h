// A random number from a range, and the last one that came.
#pragma once

#include <cstdint>
#include <string_view>

struct RandomFloat {
    float GetNewValue();  // both ends included

    float minValue = 0, maxValue = 0;
    float lastUsedValue = 0;
    static constexpr const char* kWants = "a number or least,most";
};
bool ParseValue(RandomFloat& value, std::string_view text);

struct RandomInt {
    int GetNewValue();  // below maxValue, unless both are the same

    int minValue = 0, maxValue = 0;
    int lastUsedValue = 0;
    static constexpr const char* kWants = "a whole number or least,end";
};
bool ParseValue(RandomInt& value, std::string_view text);
