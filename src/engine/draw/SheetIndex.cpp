#include "engine/draw/SheetIndex.h"

#include <sstream>

#include "engine/draw/SpritePage.h"

namespace {
constexpr int kLargestPage = 8192;  // pixels a side
}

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
    Vec2 corner, size;
    float scale = 1;
    words >> sprite->name >> number >> corner.x >> corner.y >> size.x >> size.y >> scale;
    const auto page = sheet.pages.find(number);
    if (kind != "sprite" || !words || page == sheet.pages.end() || scale <= 0) return false;
    if (size.x <= 0 || size.y <= 0) return false;
    const Vec2 whole = page->second.size, end = corner + size;
    sprite->sheet = sheetName;
    sprite->page = page->second.picture;
    sprite->uv = {{corner.x / whole.x, corner.y / whole.y}, {end.x / whole.x, end.y / whole.y}};
    sprite->pixels = size;
    sprite->size = size / scale;
    sheet.sprites[sprite->name] = std::move(sprite);
    return true;
}

void SheetIndex::Sheet::Load() const {
    for (const auto& [number, page] : pages) {
        page.picture->released = false;
        auto& ahead = SpritePagesAhead();
        const bool known = std::find(ahead.begin(), ahead.end(), page.picture) != ahead.end();
        if (!known && !page.picture->Texture()) ahead.push_back(page.picture);
    }
}

void SheetIndex::Sheet::Release() const {
    for (const auto& [number, page] : pages) {
        page.picture->released = true;
        std::erase(SpritePagesAhead(), page.picture);
    }
}
