#include <cctype>
#include <fstream>

#include "../../ReadFile.h"
#include "../Checks.h"
#include "../Source.h"

namespace {

constexpr std::string_view kAsked[] = {"Translate(", "GetTranslation(", "GetFormattedTranslation(",
                                       "GetQuantityDependentTranslation("};

// The first argument's literals: one, or two to choose from. What stands before a + or ends in _ is part of a key.
void AddKeys(std::string_view text, std::set<std::string>& keys) {
    std::set<std::string> found;
    for (size_t at = 0, depth = 0; at < text.size(); ++at) {
        const char c = text[at];
        if (c == '+') return;
        if (c == '"') {
            const size_t end = std::min(text.find('"', at + 1), text.size());
            const std::string_view key = text.substr(at + 1, end - at - 1);
            if (depth == 0 && !key.ends_with('_')) found.emplace(key);
            at = end;
        } else if (c == '(') {
            ++depth;
        } else if (depth == 0 && (c == ')' || c == ',')) {
            return keys.merge(found);
        } else if (c == ')') {
            --depth;
        }
    }
}

std::set<std::string> KeysIn(const fs::path& source) {
    std::string text, line;
    for (std::ifstream file(source); std::getline(file, line);) text += line.substr(0, line.find("//")) + "\n";
    std::set<std::string> keys;
    for (const std::string_view asked : kAsked) {
        for (size_t at = text.find(asked); at != text.npos; at = text.find(asked, at + 1)) {
            AddKeys(std::string_view(text).substr(at + asked.size()), keys);
        }
    }
    return keys;
}

using Words = std::set<std::string, std::less<>>;

void AddWords(const fs::path& below, Words& words) {
    const auto isPart = [](char c) { return std::isalnum(static_cast<unsigned char>(c)) || c == '_' || c == '-'; };
    for (const auto& file : fs::recursive_directory_iterator(below)) {
        if (!file.is_regular_file()) continue;
        const std::string text = ReadFile(file.path());
        for (auto start = text.begin(); start != text.end();) {
            start = std::find_if(start, text.end(), isPart);
            const auto end = std::find_if_not(start, text.end(), isPart);
            if (std::find(start, end, '_') != end) words.emplace(start, end);
            start = end;
        }
    }
}

// As a whole, or by its beginning or its end: "Bingo_Tip_" and a number, an event's id and "_MetaTitle".
bool IsNamed(std::string_view key, const Words& words) {
    if (key.find('_') == key.npos) return true;  // an ordinary word, which may stand anywhere
    for (size_t length = 5; length <= key.size(); ++length) {
        if (words.contains(key.substr(0, length))) return true;
    }
    const std::string_view withoutNumber = key.substr(0, key.find_last_not_of("0123456789") + 1);
    for (size_t at = key.find('_'); at < withoutNumber.size(); at = key.find('_', at + 1)) {
        if (words.contains(withoutNumber.substr(at)) || words.contains(key.substr(at))) return true;
    }
    return false;
}

}  // namespace

// Whoever misspells a key would see it only on the screen that shows it.
CONFIG_CHECK(TextsInCode) {
    if (!fs::exists(folder.code)) return;
    const Json shared = ReadJson(folder.code / "../content/sharedTexts.json");
    for (const auto& file : fs::recursive_directory_iterator(folder.code)) {
        if (file.path().extension() != ".cpp" && file.path().extension() != ".h") continue;
        for (const std::string& key : KeysIn(file)) {
            AtText("src/" + file.path().lexically_relative(folder.code).string(), key);
            const auto isThere = [&](const auto& language) { return language.second.contains(key); };
            Need(shared.contains(key) || std::ranges::any_of(folder.texts, isThere),
                 "is no text: correct it, or add it to content/texts");
        }
    }
}

CONFIG_CHECK(TextsWithoutUse) {
    if (!fs::exists(folder.code / "main.cpp")) return;  // only the whole program can tell
    Words words;
    for (const char* place : {"src", "content/ui", "content/economy", "content/config", "tools/content"}) {
        if (fs::exists(folder.code / ".." / place)) AddWords(folder.code / ".." / place, words);
    }
    for (const auto& [language, texts] : folder.texts) {
        for (const auto& [key, text] : texts) {
            AtText(text.file, key);
            Need(IsNamed(key, words), "is shown nowhere: remove it");
        }
    }
}
