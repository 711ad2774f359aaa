// Small Latin letters become capitals, those of à to þ too; all else stays.
#pragma once

#include <cctype>
#include <string>
#include <string_view>

inline std::string UpperCase(std::string_view text) {
    std::string upper(text);
    unsigned char before = 0;
    for (char& letter : upper) {
        const auto code = static_cast<unsigned char>(letter);
        const bool isAccented = before == 0xC3 && code >= 0xA0 && code != 0xB7 && code != 0xBF;  // but for ÷ and ÿ
        letter = static_cast<char>(isAccented ? code - 0x20 : std::toupper(code));
        before = code;
    }
    return upper;
}
