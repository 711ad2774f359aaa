#include "engine/draw/SheetIndex.h"

#include <sstream>

#include "engine/draw/SpritePage.h"

namespace {
constexpr int kLargestPage = 8192;  // pixels a side
}  // namespace

std::string SheetIndex::Add(const std::string& list, const OpenPage& open) {
    std::string mistakes, line;
    std::istringstream lines(list);
    for (int number = 1; std::getline(lines, line); ++number) {
        if (line.empty() || AddLine(line, open)) continue;
        mistakes += (mistakes.empty() ? "line " : "\nline ") + std::to_string(number) + " is not understood: " + line;
    }
    return mistakes;
}

bool SheetIndex::AddLine(const std::string& line, const OpenPage& open) {
    std::istringstream words(line);
    std::string kind, sheetName;
    int number = 0;
    if (!(words >> kind >> sheetName)) return false;
    Sheet& sheet = sheets[sheetName];
    if (kind == "page") {
        int width = 0, height = 0;
        if (!(words >> number >> width >> height) || width <= 0 || height <= 0) return false;
        if (width > kLargestPage || height > kLargestPage) return false;
        auto picture = open(sheetName + "-" + std::to_string(number) + ".png", width, height);
        if (!picture) return false;
        sheet.pages[number] = {std::move(picture), {static_cast<float>(width), static_cast<float>(height)}};
        return true;
    }
    auto sprite = std::make_shared<SpriteInfo>();
    int x = 0, y = 0, width = 0, height = 0;
    float scale = 1;
    words >> sprite->name >> number >> x >> y >> width >> height >> scale;
    const auto found = sheet.pages.find(number);
    if (kind != "sprite" || !words || found == sheet.pages.end() || scale <= 0) return false;
    SpritePage& page = *found->second.picture;
    if (x < 0 || y < 0 || width <= 0 || height <= 0 || width > page.width - x || height > page.height - y) return false;
    page.AddSprite(x, y, static_cast<int>(sheet.sprites.size()));
    const auto part = [&page](int column, int row) {
        return Vec2{static_cast<float>(column) / static_cast<float>(page.width),
                    static_cast<float>(row) / static_cast<float>(page.height)};
    };
    sprite->sheet = sheetName;
    sprite->page = found->second.picture;
    sprite->uv = {part(x, y), part(x + width, y + height)};
    sprite->pixels = {static_cast<float>(width), static_cast<float>(height)};
    sprite->size = sprite->pixels / scale;
    sheet.sprites[sprite->name] = std::move(sprite);
    return true;
}

void SheetIndex::Sheet::Load() const {
    for (const auto& [number, page] : pages) page.picture->released = false;
    for (const auto& [name, sprite] : sprites) SpritesAhead().emplace_back(sprite);
}

void SheetIndex::Sheet::Release() const {
    for (const auto& [number, page] : pages) page.picture->released = true;
    std::erase_if(SpritesAhead(), [](const Sprite& sprite) { return sprite->page->released; });
}
