// The index of all sprite sheets: sheets.txt, written when the art is built.
//     page SHEET NUMBER WIDTH HEIGHT
//     sprite SHEET NAME PAGE X Y WIDTH HEIGHT SCALE      in pixels; SCALE: pixels for one canvas unit
#include <png.h>

#include <sstream>

#include "engine/device/Device.h"
#include "engine/draw/Sprite.h"
#include "engine/draw/SpritePage.h"

namespace {

struct Page {
    std::shared_ptr<SpritePage> picture;
    Vec2 size;
};
struct Sheet {
    std::map<int, Page> pages;
    std::map<std::string, std::shared_ptr<SpriteInfo>, std::less<>> sprites;
};
std::map<std::string, Sheet, std::less<>>& sheets() {
    static auto& all = *new std::map<std::string, Sheet, std::less<>>;
    return all;
}

bool ReadLine(std::istringstream& words, const std::string& folder) {
    std::string kind, sheetName;
    int number = 0;
    if (!(words >> kind >> sheetName)) return false;
    Sheet& sheet = sheets()[sheetName];
    if (kind == "page") {
        int width = 0, height = 0;
        if (!(words >> number >> width >> height) || width <= 0 || height <= 0) return false;
        const std::string file = folder + "/" + sheetName + "-" + std::to_string(number) + ".png";
        sheet.pages[number] = {std::make_shared<SpritePage>(file, width, height),
                               {static_cast<float>(width), static_cast<float>(height)}};
        return true;
    }
    auto sprite = std::make_shared<SpriteInfo>();
    Vec2 corner, size;
    float scale = 1;
    words >> sprite->name >> number >> corner.x >> corner.y >> size.x >> size.y >> scale;
    const auto page = sheet.pages.find(number);
    if (kind != "sprite" || !words || page == sheet.pages.end() || scale <= 0) return false;
    const Vec2 whole = page->second.size, end = corner + size;
    sprite->sheet = sheetName;
    sprite->page = page->second.picture;
    sprite->uv = {{corner.x / whole.x, corner.y / whole.y}, {end.x / whole.x, end.y / whole.y}};
    sprite->pixels = size;
    sprite->size = size / scale;
    sheet.sprites[sprite->name] = std::move(sprite);
    return true;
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
    std::istringstream lines(*text);
    std::string line;
    for (int number = 1; std::getline(lines, line); ++number) {
        std::istringstream words(line);
        if (!line.empty() && !ReadLine(words, folder)) {
            Log::Write(Log::Error, file + ":" + std::to_string(number) + ": not understood: " + line);
        }
    }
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
    for (const auto& [sheetName, sheet] : sheets()) {
        const auto found = sheet.sprites.find(name);
        if (found != sheet.sprites.end()) return Sprite(found->second);
    }
    return {};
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
    info->page = std::make_shared<SpritePage>(std::make_shared<const std::string>(std::move(png)),
                                              static_cast<int>(width), static_cast<int>(height));
    info->uv = {{0, 0}, {1, 1}};
    info->pixels = info->size = {static_cast<float>(width), static_cast<float>(height)};
    return Sprite(std::move(info));
}

bool Sprites::LoadSheet(std::string_view name) {
    const auto sheet = sheets().find(name);
    if (sheet == sheets().end()) return false;
    for (const auto& [number, page] : sheet->second.pages) {
        page.picture->released = false;
        auto& ahead = SpritePagesAhead();
        const bool known = std::find(ahead.begin(), ahead.end(), page.picture) != ahead.end();
        if (!known && !page.picture->Texture()) ahead.push_back(page.picture);
    }
    return true;
}

void Sprites::ReleaseSheet(std::string_view name) {
    const auto sheet = sheets().find(name);
    if (sheet == sheets().end()) return;
    for (const auto& [number, page] : sheet->second.pages) {
        page.picture->released = true;
        std::erase(SpritePagesAhead(), page.picture);
    }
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
