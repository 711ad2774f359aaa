// "a, b, c"
#pragma once

#include <string>
#include <string_view>
#include <vector>

inline std::string Join(const std::vector<std::string>& texts, std::string_view between = ", ") {
    std::string all;
    for (const std::string& text : texts) all.append(&text == texts.data() ? "" : between).append(text);
    return all;
}
