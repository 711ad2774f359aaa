// A number that a component divides by: templates that say 0 or less are refused.
//
//     AboveZero<int> columns = 3;
#pragma once

#include <string_view>

template <class T>
struct AboveZero {
    constexpr AboveZero(T value) : value(value) {}
    constexpr operator T() const { return value; }
    T value;
    static constexpr const char* kWants = "a number above 0";
};

bool ParseValue(float& value, std::string_view text);
bool ParseValue(int& value, std::string_view text);
template <class T>
bool ParseValue(AboveZero<T>& number, std::string_view text) {
    return ParseValue(number.value, text) && number.value > 0;
}
