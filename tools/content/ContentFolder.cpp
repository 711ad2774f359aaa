#include "ContentFolder.h"

#include <algorithm>
#include <fstream>
#include <iterator>
#include <sstream>

#include "Source.h"
#include "codec/Codec.h"
#include "schema/translation.h"

ContentFolder::ContentFolder(const fs::path& content) : code(content / "../src"), content(content) {
    for (const fs::path& language : Sorted(content / "texts")) {
        if (!fs::is_directory(language) || !protobuf::Parse<Language>(language.filename().string())) {
            std::string known;
            const protobuf::EnumInfo& names = EnumOf(Language{});
            for (int i = 0; i < names.count; ++i) known += (i ? ", " : "") + std::string(names.values[i].name);
            throw std::runtime_error(language.string() + " is no language that the game knows: they are " + known);
        }
        Texts& known = texts[language.filename().string()];
        for (const fs::path& file : Sorted(language)) {
            const Json subject = ReadJson(file);
            for (const auto& [key, text] : subject.items()) {
                Text& found = known[key];
                found.file = file.lexically_relative(content).string();
                if (text.is_string()) found.forms.push_back(text);
                if (text.is_object()) {
                    for (const auto& [amount, form] : text.items()) found.forms.push_back(form);
                }
            }
        }
    }
    for (const auto& [language, known] : texts) {  // thousands of complaints would say the same
        if (known.size() < texts["English"].size() / 2)
            throw std::runtime_error("texts/" + language + " has " + std::to_string(known.size()) + " of " +
                                     std::to_string(texts["English"].size()) +
                                     " texts: begin with a copy of texts/English, and translate that bit by bit");
    }
    for (const auto& sheet : fs::directory_iterator(content / "art")) {
        std::ifstream file(sheet.path() / "sheet.txt");
        if (!file) continue;
        auto& sprites = sheets[sheet.path().filename().string()];
        std::stringstream lines;
        lines << file.rdbuf();
        for (std::string line, sprite; std::getline(lines, line);) {
            if (std::istringstream(line) >> sprite && sprite[0] != '#') sprites.insert(sprite);
        }
        for (const auto& drawing : fs::directory_iterator(sheet)) {  // those without a line are sprites too
            const fs::path name = drawing.path().filename();
            if (name.extension() == ".svg" && name != "blocks.svg" &&
                lines.view().find(name.string()) == std::string::npos)
                sprites.insert(name.stem());
        }
    }
    for (const auto& list : fs::directory_iterator(content / "bundles")) {
        std::ifstream lines(list.path());
        for (std::string line, sheet; std::getline(lines, line);) {
            if (std::istringstream(line) >> sheet && sheet[0] != '#') bundles[list.path().stem()].insert(sheet);
        }
    }
    for (const auto& file : fs::directory_iterator(content / "environments")) {
        environments.emplace(file.path().stem(), file.path());
    }
}

bool ContentFolder::HasSprite(std::string_view sheet, std::string_view sprite) const {
    const auto found = sheets.find(sheet);
    return found != sheets.end() && found->second.contains(sprite);
}

std::vector<std::string> ContentFolder::SheetsWith(std::string_view sprite) const {
    const size_t slash = sprite.find('/');
    std::vector<std::string> having;
    for (const auto& [sheet, sprites] : sheets) {
        if (slash != sprite.npos && sheet != sprite.substr(0, slash)) continue;
        if (!sprites.contains(sprite.substr(slash + 1))) continue;
        if (sheet == "CommonUI") return {sheet};
        having.push_back(sheet);
    }
    return having;
}

bool ContentFolder::HasSound(std::string_view name) const {
    return fs::exists(content / "sounds" / (std::string(name) + ".txt"));
}

bool ContentFolder::TemplateHas(const std::string& path, const std::string& attribute) const {
    const auto [known, isNew] = attributes.try_emplace(path);
    if (isNew) {
        std::ifstream file(content / "ui" / (path + ".ui"));
        known->second.insert(std::istream_iterator<std::string>(file), {});
    }
    return known->second.contains(attribute);
}

bool ContentFolder::HasTemplate(std::string_view path) const {
    return fs::exists(content / "ui" / (std::string(path) + ".ui"));
}
