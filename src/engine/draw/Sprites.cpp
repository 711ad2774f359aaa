#include <png.h>

#include "engine/device/Device.h"
#include "engine/draw/SheetIndex.h"
#include "engine/draw/SpritePage.h"

namespace {
SheetIndex& index() {  // of the sheets that the game brings along
    static auto& all = *new SheetIndex;
    return all;
}
auto& sheets() {
    return index().sheets;
}
}  // namespace

std::vector<std::shared_ptr<SpritePage>>& SpritePagesAhead() {
    static auto& pages = *new std::vector<std::shared_ptr<SpritePage>>;
    return pages;
}

void Sprites::LoadIndex(const std::string& folder) {
    sheets().clear();
    SpritePagesAhead().clear();
    const std::string file = folder + "/sheets.txt";
    const auto text = Resources::Read(file);
    if (!text) return Log::Write(Log::Warning, "there are no sprites: " + file + " cannot be read");
    const std::string mistakes = index().Add(*text, [&folder](const std::string& page, int width, int height) {
        return std::make_shared<SpritePage>(folder + "/" + page, width, height);
    });
    if (!mistakes.empty()) Log::Write(Log::Error, file + ": " + mistakes);
}

Sprite Sprites::Find(std::string_view sheet, std::string_view name) {
    const auto known = sheets().find(sheet);
    if (known == sheets().end()) return {};
    const auto found = known->second.sprites.find(name);
    return found == known->second.sprites.end() ? Sprite() : Sprite(found->second);
}

Sprite Sprites::Find(std::string_view name) {
    if (const size_t slash = name.find('/'); slash != name.npos) {
        return Find(name.substr(0, slash), name.substr(slash + 1));
    }
    if (Sprite common = Find(kCommonSheet, name)) return common;
    for (const auto& [sheetName, sheet] : sheets()) {
        const auto found = sheet.sprites.find(name);
        if (found != sheet.sprites.end()) return Sprite(found->second);
    }
    return {};
}

std::vector<std::string> Sprites::SheetsWith(std::string_view name) {
    if (Find(kCommonSheet, name)) return {kCommonSheet};
    std::vector<std::string> names;
    for (const auto& [sheetName, sheet] : sheets()) {
        if (sheet.sprites.contains(name)) names.push_back(sheetName);
    }
    return names;
}

Sprite Sprites::Need(std::string_view name) {
    if (Sprite found = Find(name)) return found;
    Log::Write(Log::Error, "there is no sprite " + std::string(name));
    static const auto placeholder = [] {
        auto info = std::make_shared<SpriteInfo>();
        info->page = std::make_shared<SpritePage>();
        info->uv = {{0, 0}, {1, 1}};
        info->pixels = {8, 8};
        info->size = {64, 64};
        return info;
    }();
    return Sprite(placeholder);
}

Sprite Sprites::FromPng(std::string png) {
    constexpr unsigned kLargest = 2048;
    png_image image{};
    image.version = PNG_IMAGE_VERSION;
    if (!png_image_begin_read_from_memory(&image, png.data(), png.size())) return {};
    const unsigned width = image.width, height = image.height;
    png_image_free(&image);
    if (width == 0 || height == 0 || width > kLargest || height > kLargest) return {};
    auto info = std::make_shared<SpriteInfo>();
    info->page = std::make_shared<SpritePage>(
        "from memory", [png = std::move(png)] { return png; }, static_cast<int>(width), static_cast<int>(height),
        false);
    info->uv = {{0, 0}, {1, 1}};
    info->pixels = info->size = {static_cast<float>(width), static_cast<float>(height)};
    return Sprite(std::move(info));
}

bool Sprites::LoadSheet(std::string_view name) {
    const auto sheet = sheets().find(name);
    if (sheet == sheets().end()) return false;
    sheet->second.Load();
    return true;
}

void Sprites::ReleaseSheet(std::string_view name) {
    const auto sheet = sheets().find(name);
    if (sheet == sheets().end()) return;
    sheet->second.Release();
}

std::vector<std::string> Sprites::Names() {
    std::vector<std::string> names;
    for (const auto& [sheetName, sheet] : sheets()) {
        for (const auto& [name, sprite] : sheet.sprites) names.push_back(name);
    }
    return names;
}

void Sprites::SetSlice(std::string_view name, Insets slice) {
    for (auto& [sheetName, sheet] : sheets()) {
        const auto found = sheet.sprites.find(name);
        if (found != sheet.sprites.end()) found->second->slice = slice;
    }
}
