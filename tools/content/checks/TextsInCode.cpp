#include <fstream>
#include <sstream>

#include "../Checks.h"
#include "../Source.h"

namespace {

constexpr std::string_view kAsked[] = {"Translate(", "GetTranslation(", "GetFormattedTranslation(",
                                       "GetQuantityDependentTranslation("};

// The first argument's literals: one, or two to choose from. With a + they are parts of a key.
void AddKeys(std::string_view text, std::set<std::string>& keys) {
    std::set<std::string> found;
    for (size_t at = 0, depth = 0; at < text.size(); ++at) {
        const char c = text[at];
        if (c == '+') return;
        if (c == '"') {
            const size_t end = std::min(text.find('"', at + 1), text.size());
            if (depth == 0) found.emplace(text.substr(at + 1, end - at - 1));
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
