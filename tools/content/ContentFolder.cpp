#include "ContentFolder.h"

#include <algorithm>
#include <fstream>
#include <nlohmann/json.hpp>
#include <sstream>

namespace fs = std::filesystem;

ContentFolder::ContentFolder(const fs::path& content) : content(content) {
    for (const auto& language : fs::directory_iterator(content / "texts")) {
        Texts& known = texts[language.path().filename().string()];
        for (const auto& file : fs::directory_iterator(language)) {
            const nlohmann::json subject = nlohmann::json::parse(std::ifstream(file.path()));
            for (const auto& [key, text] : subject.items()) {
                Text& found = known[key];
                found.file = file.path().lexically_relative(content).string();
                if (text.is_string()) found.forms.push_back(text);
                if (text.is_object()) {
                    for (const auto& [amount, form] : text.items()) found.forms.push_back(form);
                }
            }
        }
    }
    for (const char* part : {"config", "economy"}) {
        if (!fs::exists(content / part)) continue;
        for (const auto& file : fs::recursive_directory_iterator(content / part)) {
            if (!file.is_regular_file()) continue;
            tables.emplace_back(file.path().lexically_relative(content).string(),
                                (std::ostringstream() << std::ifstream(file.path()).rdbuf()).str());
        }
    }
    std::sort(tables.begin(), tables.end());
    for (const auto& sheet : fs::directory_iterator(content / "art")) {
        std::ifstream lines(sheet.path() / "sheet.txt");
        if (!lines) continue;
        auto& sprites = sheets[sheet.path().filename().string()];
        for (std::string line, sprite; std::getline(lines, line);) {
            if (std::istringstream(line) >> sprite && sprite[0] != '#') sprites.insert(sprite);
        }
    }
}

std::string ContentFolder::Place(std::string_view table, std::string_view entry) const {
    const std::string whole = "config/" + std::string(table) + ".json", folder = "config/" + std::string(table) + "/";
    // A row that is nowhere was made of what economy/ says of it, "fish-3" of what it says of "fish".
    for (const std::string_view name : {entry, entry.substr(0, entry.find_first_of("-_,."))}) {
        const std::string quoted = '"' + std::string(name) + '"';
        for (const bool own : {true, false}) {
            for (const auto& [file, text] : tables) {
                const bool isOwn = file == whole || file.starts_with(folder);
                if (isOwn == own && (own || file.starts_with("economy/")) && text.find(quoted) != text.npos)
                    return file;
            }
        }
    }
    return fs::exists(content / whole) ? whole : "config/" + std::string(table);
}

bool ContentFolder::HasSprite(std::string_view sheet, std::string_view sprite) const {
    const auto found = sheets.find(sheet);
    return found != sheets.end() && found->second.contains(sprite);
}

bool ContentFolder::HasSound(std::string_view name) const {
    return fs::exists(content / "sounds" / (std::string(name) + ".txt"));
}

bool ContentFolder::HasTemplate(std::string_view path) const {
    return fs::exists(content / "ui" / (std::string(path) + ".ui"));
}
