// Values of a template that stand in a row: "one,two,three".
#pragma once

#include <string_view>
#include <vector>

#include "engine/template/Fields.h"

// Cuts off what stands before the next separator.
inline std::string_view TakePart(std::string_view& text, char separator = ',') {
    const size_t end = std::min(text.find(separator), text.size());
    const std::string_view part = text.substr(0, end);
    text.remove_prefix(std::min(end + 1, text.size()));
    return part;
}

template <class T>
bool ParseList(std::vector<T>& list, std::string_view text) {  // false: there is none, or one is no such value
    list.clear();
    while (!text.empty()) {
        if (!ParseValue(list.emplace_back(), TakePart(text))) return false;
    }
    return !list.empty();
}
