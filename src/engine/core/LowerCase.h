// Latin capitals become small letters, all else stays.
#pragma once

#include <cctype>
#include <string>
#include <string_view>

inline std::string LowerCase(std::string_view text) {
    std::string lower(text);
    for (char& letter : lower) letter = static_cast<char>(std::tolower(static_cast<unsigned char>(letter)));
    return lower;
}
