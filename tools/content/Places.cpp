#include "Places.h"

#include <algorithm>
#include <cctype>

#include "../ReadFile.h"

namespace {

bool IsPart(char c) {
    return std::isalnum(static_cast<unsigned char>(c)) || c == '_';
}

// Prefers a name that begins a line: others may belong to parts of some row.
size_t FindKey(const std::string& text, std::string_view name, size_t from) {
    const std::string key = "\"" + std::string(name) + "\":";
    const size_t first = text.find(key, from);
    for (size_t at = first; at != text.npos; at = text.find(key, at + 1)) {
        if (at == 0 || text.find_last_not_of(" \t", at - 1) == text.rfind('\n', at)) return at;
    }
    return first;
}
size_t FindWord(const std::string& text, std::string_view word, size_t from) {
    if (word.empty()) return text.npos;
    for (size_t at = text.find(word, from); at != text.npos; at = text.find(word, at + 1)) {
        const size_t end = at + word.size();
        if ((at == 0 || !IsPart(text[at - 1])) && (end == text.size() || !IsPart(text[end]))) return at;
    }
    return text.npos;
}
size_t Find(const std::string& text, std::string_view word, size_t from) {
    const size_t key = FindKey(text, word, from);
    return key == text.npos ? FindWord(text, word, from) : key;
}

// A row's name, and the shorter ones of what it may be made of: "fish" of "fish-3", "gems" of
// "com.tallowbay.game.gems".
std::vector<std::string_view> NamesFor(std::string_view entry) {
    const std::string_view last = entry.substr(entry.rfind('.') + 1);
    return {entry, last, last.substr(0, last.find_first_of("-_,"))};
}

std::string_view QuotedIn(std::string_view said) {
    const size_t quote = said.find('"'), end = said.find('"', quote + 1);
    return end == said.npos || said.substr(end).starts_with("\": ") ? std::string_view()
                                                                    : said.substr(quote + 1, end - quote - 1);
}

// Finds a value that a mistake quotes, such as "weight": -5, if it is written like that.
size_t FindValue(const std::string& text, std::string_view said, size_t from) {
    const size_t quote = said.find('"'), colon = said.find("\": ");
    if (quote == said.npos || colon == said.npos) return text.npos;
    return text.find(said.substr(quote, said.find_first_of(" :", colon + 3) - quote), from);
}

}  // namespace

const std::string& Places::TextOf(const std::string& file) {
    const auto [text, isNew] = texts.try_emplace(file);
    const fs::path path = content / (file.starts_with("src/") ? "../" + file : file);
    if (isNew && fs::is_regular_file(path)) text->second = ReadFile(path);
    return text->second;
}

std::vector<std::string> Places::Files() const {
    std::vector<std::string> files;
    for (const char* part : {"economy", "config"}) {
        for (const auto& file : fs::recursive_directory_iterator(content / part))
            if (file.is_regular_file()) files.push_back(file.path().lexically_relative(content).string());
    }
    std::ranges::sort(files, std::greater<>());  // economy first
    return files;
}

std::string Places::WhereIs(std::string_view entry, const std::vector<fs::path>& files) {
    std::vector<std::string> names;
    for (const fs::path& file : files) names.push_back(file.lexically_relative(content).string());
    if (names.size() == 1) return names[0];
    for (const auto find : {FindKey, FindWord}) {  // words stand in remarks, too
        for (const std::string_view word : NamesFor(entry)) {
            for (const std::string& name : names) {
                if (find(TextOf(name), word, 0) != std::string::npos) return name;
            }
        }
    }
    return names[0];
}

void Places::AddRows(const GameConfig& config, const std::vector<fs::path>& files) {
    ForEachTable(config, [&](const protobuf::FieldInfo& table, const auto& rows) {
        for (const auto& row : rows.Entries()) {
            const std::string key = KeyText(row.key);
            const auto [known, isNew] = fileOf.try_emplace(std::string(table.name) + "/" + key);
            if (isNew) known->second = WhereIs(key, files);
        }
    });
}

void Places::AddSetting(const std::string& name, const fs::path& file) {
    fileOf.emplace("root/" + name, file.lexically_relative(content).string());
}

Place Places::OfRow(std::string_view table, std::string_view entry, const std::string& said) {
    const std::string rows = std::string(table) + "/";
    const std::string_view row = entry.substr(0, entry.find(table == "root" ? '.' : ','));
    const auto known = entry == "all" ? fileOf.lower_bound(rows) : fileOf.find(rows + std::string(row));
    const bool isKnown = known != fileOf.end() && known->first.starts_with(rows);
    const std::string file =
        isKnown ? known->second : "config/" + std::string(table) + (table == "root" ? "" : ".json");

    // A name that is wrong, or that of a row of which nobody wrote a word, may stand in another file.
    const bool mayBeElsewhere = said.find(" names \"") != said.npos || !In(file, entry, "").line;
    const std::string_view setting = table == "root" ? entry.substr(entry.rfind('.') + 1) : std::string_view();
    for (const std::string_view word : {QuotedIn(said), setting}) {
        if (!mayBeElsewhere || FindWord(TextOf(file), word, 0) != std::string::npos) break;
        if (word.empty()) continue;
        for (const std::string& other : Files()) {
            if (FindWord(TextOf(other), word, 0) != std::string::npos) return In(other, word, said);
        }
    }
    return In(file, entry, said);
}

Place Places::In(const std::string& file, std::string_view entry, const std::string& said) {
    const std::string& text = TextOf(file);
    size_t at = text.npos;
    for (const std::string_view name : NamesFor(entry)) {
        if (at == text.npos) at = Find(text, name, 0);
    }
    const size_t from = at == text.npos ? 0 : at;
    const size_t quoted = std::min(Find(text, QuotedIn(said), from), FindValue(text, said, from));
    if (quoted != text.npos) at = quoted;
    return {file, at == text.npos ? 0 : LineOf(text, at)};
}

std::string Places::WithLine(const std::string& mistake) {
    constexpr std::string_view kBetween = ": ";
    size_t end = mistake.find(kBetween);
    if (end == mistake.npos) return mistake;
    const std::string file = mistake.substr(0, end);
    const std::string& text = TextOf(file);
    size_t at = text.npos;
    for (size_t begin = end + kBetween.size(); (end = mistake.find(kBetween, begin)) != mistake.npos;
         begin = end + kBetween.size()) {
        const std::string key = "\"" + mistake.substr(begin, end - begin) + "\":";
        if (const size_t found = text.find(key, at == text.npos ? 0 : at); found != text.npos) at = found;
    }
    const size_t quoted = FindWord(text, QuotedIn(mistake), at == text.npos ? 0 : at);
    if (quoted != text.npos) at = quoted;
    return Place{file, at == text.npos ? 0 : LineOf(text, at)}.ToString() + mistake.substr(file.size());
}
