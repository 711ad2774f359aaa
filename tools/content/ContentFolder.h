// What the game can show, say and play, as the folders of content/ have it.
#pragma once

#include <filesystem>
#include <map>
#include <set>
#include <string>
#include <string_view>
#include <vector>

class ContentFolder {
public:
    explicit ContentFolder(const std::filesystem::path& content);

    struct Text {
        std::string file;
        std::vector<std::string> forms;  // one, or one for each range of amounts
    };
    using Texts = std::map<std::string, Text, std::less<>>;

    bool HasSheet(std::string_view sheet) const { return sheets.contains(sheet); }
    bool HasSprite(std::string_view sheet, std::string_view sprite) const;
    std::vector<std::string> SheetsWith(std::string_view sprite) const;  // "coin" or "Sheet/coin": what it may mean
    bool HasSound(std::string_view name) const;
    bool HasTemplate(std::string_view path) const;  // as the game loads it: Lands/LandReef
    bool TemplateHas(const std::string& path, const std::string& attribute) const;  // "land=7"

    std::map<std::string, Texts> texts;                    // by language
    std::map<std::string, std::set<std::string>> bundles;  // and the sheets in each
    std::map<std::string, std::filesystem::path> environments;
    const std::filesystem::path code;  // src/ beside it, which asks for texts

private:
    mutable std::map<std::string, std::set<std::string>> attributes;  // of templates that were asked for
    std::filesystem::path content;
    std::map<std::string, std::set<std::string, std::less<>>, std::less<>> sheets;
};
