#include "engine/core/ColorX.h"

std::string ColorX::ToHex(Color color, bool includeHash) {
    constexpr char digits[] = "0123456789ABCDEF";
    std::string text = includeHash ? "#" : "";
    for (const float part : {color.r, color.g, color.b}) {
        const int byte = std::clamp(static_cast<int>(part * 255), 0, 255);
        text += {digits[byte / 16], digits[byte % 16]};
    }
    return text;
}

int ColorX::HexToInt(char hexValue) {
    if (hexValue >= '0' && hexValue <= '9') return hexValue - '0';
    const char letter = static_cast<char>(hexValue | 0x20);
    if (letter >= 'a' && letter <= 'f') return letter - 'a' + 10;
    throw std::invalid_argument(std::string("no hexadecimal digit: ") + hexValue);
}

Color ColorX::FromHexWithAlpha(std::string_view color) {
    color.remove_prefix(std::min(color.find_first_not_of('#'), color.size()));
    if (color.size() < 8) throw std::invalid_argument("no colour with alpha: " + std::string(color));
    const auto byte = [color](size_t i) { return HexToInt(color[2 * i]) * 16 + HexToInt(color[2 * i + 1]); };
    return FromInt(byte(0), byte(1), byte(2), byte(3));
}
Color ColorX::FromHexWithAlpha(std::string_view color, float alpha) {
    color.remove_prefix(std::min(color.find_first_not_of('#'), color.size()));
    if (color.size() < 6) throw std::invalid_argument("no colour: " + std::string(color));
    Color result = FromHexWithAlpha(std::string(color.substr(0, 6)) + "ff");
    result.a = alpha;
    return result;
}
Color ColorX::FromHex(std::string_view color) {
    return FromHexWithAlpha(color, 1);
}
