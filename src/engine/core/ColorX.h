// Colours as texts and as bytes.
#pragma once

#include <string>
#include <string_view>

#include "engine/core/Geometry.h"

namespace ColorX {
std::string ToHex(Color color, bool includeHash = false);  // "FF7F00": each part is rounded down, alpha is left out
// With or without # before them. Text that is no colour throws std::invalid_argument.
Color FromHex(std::string_view color);           // the first six digits
Color FromHexWithAlpha(std::string_view color);  // the first eight
Color FromHexWithAlpha(std::string_view color, float alpha);
int HexToInt(char hexValue);
constexpr Color FromInt(int r, int g, int b, int a = 255) {
    return {static_cast<float>(r) / 255, static_cast<float>(g) / 255, static_cast<float>(b) / 255,
            static_cast<float>(a) / 255};
}
}  // namespace ColorX
