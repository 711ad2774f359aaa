#include "Definitions.h"

#include <algorithm>
#include <cctype>
#include <string_view>

namespace {

// Calls found(id) for each id that follows the mark.
template <typename Found>
void EachId(std::string_view text, std::string_view mark, Found found) {
    const auto isPart = [](char c) { return std::isalnum(static_cast<unsigned char>(c)) || c == '_' || c == '-'; };
    for (size_t at = text.find(mark); at != text.npos; at = text.find(mark, at + 1)) {
        const auto from = text.begin() + static_cast<std::ptrdiff_t>(at + mark.size());
        found(std::string_view(from, std::find_if_not(from, text.end(), isPart)));
    }
}

}  // namespace

Definitions::Definitions(std::string text) {
    const std::string_view end = "</symbol>";
    size_t done = 0;
    for (size_t at; (at = text.find("<symbol ", done)) != text.npos;) {
        always.append(text, done, at - done);
        done = std::min(text.find(end, at), text.size() - end.size()) + end.size();
        symbols.push_back(text.substr(at, done - at));
    }
    always.append(text, done);
    EachId(always, " id=\"", [&](std::string_view id) { symbolOf.emplace(id, symbols.size()); });
    for (size_t i = 0; i < symbols.size(); ++i) {
        EachId(symbols[i], " id=\"", [&](std::string_view id) { symbolOf.emplace(id, i); });
    }
}

std::string Definitions::For(const std::string& drawing) const {
    std::vector<bool> isUsed(symbols.size() + 1);
    std::vector<std::string_view> unread{always, drawing};
    while (!unread.empty()) {
        const std::string_view text = unread.back();
        unread.pop_back();
        EachId(text, "#", [&](std::string_view id) {
            const auto found = symbolOf.find(id);
            if (found == symbolOf.end() || isUsed[found->second]) return;
            isUsed[found->second] = true;
            if (found->second < symbols.size()) unread.push_back(symbols[found->second]);
        });
    }
    std::string result = always + "<defs>";
    for (size_t i = 0; i < symbols.size(); ++i) {
        if (isUsed[i]) result += symbols[i];
    }
    return result + "</defs>";
}
