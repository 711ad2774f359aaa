#include "engine/motion/SpriteList.h"

#include "engine/template/Lists.h"

namespace {

// "coin_2" comes before "coin_10".
bool ComesBefore(const std::string& a, const std::string& b) {
    return a.size() != b.size() ? a.size() < b.size() : a < b;
}

std::vector<std::string> NamesLike(std::string_view pattern) {
    if (!pattern.ends_with('*')) return {std::string(pattern)};
    const size_t slash = pattern.find('/');
    const std::vector<std::string> sheets =
        slash == pattern.npos ? Sprites::SheetsWith(pattern) : std::vector{std::string(pattern.substr(0, slash))};
    if (sheets.size() != 1) return {};
    pattern.remove_prefix(slash + 1);
    pattern.remove_suffix(1);
    std::vector<std::string> names;
    for (const std::string& name : Sprites::Names(sheets[0])) {
        if (name.starts_with(pattern)) names.push_back(sheets[0] + "/" + name);
    }
    std::sort(names.begin(), names.end(), ComesBefore);
    return names;
}

}  // namespace

bool ParseValue(SpriteList& value, std::string_view text) {
    value.all.clear();
    while (!text.empty()) {
        const std::vector<std::string> names = NamesLike(TakePart(text));
        for (const std::string& name : names) {
            value.all.push_back(Sprites::Find(name));
            if (!value.all.back()) return false;
        }
        if (names.empty()) return false;
    }
    return !value.all.empty();
}
