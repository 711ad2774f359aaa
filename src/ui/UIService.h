// Puts sprites into images by sheet and name.
#pragma once

#include <string>

#include "engine/draw/Sprite.h"

class Image;
class SpritesheetPool;

class UIService {
public:
    explicit UIService(SpritesheetPool& spritesheetPool) : spritesheetPool(spritesheetPool) {}
    Sprite LoadSpriteFromSheet(const std::string& spritesheetName, const std::string& imageName) const;
    bool SetSpriteImage(const std::string& spritesheetName, const std::string& imageName, Image& image) const;

private:
    SpritesheetPool& spritesheetPool;
};
