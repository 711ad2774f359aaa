#include "engine/draw/SpritePage.h"

#include <cmath>

#include "engine/draw/SheetPictures.h"

SpritePage::SpritePage(const std::string& pageFile, std::shared_ptr<const SheetFiles> files, int width, int height)
    : width(width), height(height), pictures(std::make_shared<SheetPictures>(pageFile, std::move(files))) {}

bool SpritePage::IsQuick() const {
    return !whole && (!pictures || pictures->ArePacked());
}

Pixels SpritePage::ReadSprite(const SpriteInfo& sprite) const {
    if (whole) return whole();
    if (!pictures) return {};
    const auto pixel = [](float part, int side) {
        return static_cast<int>(std::lround(part * static_cast<float>(side)));
    };
    const int x = pixel(sprite.uv.min.x, width), y = pixel(sprite.uv.min.y, height);
    const auto found = numbers.find({x, y});
    if (found == numbers.end()) return {};
    return pictures->Read({found->second, x, y, static_cast<int>(sprite.pixels.x), static_cast<int>(sprite.pixels.y)});
}
