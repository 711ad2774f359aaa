// Templates by path and sprite sheets by name, as the screens ask for them.
#pragma once

#include <string>

#include "engine/draw/Sprite.h"
#include "engine/scene/Object.h"

class PrefabPool {
public:
    const Object* LoadPrefab(const std::string& path) const;  // null when there is none
};

class SpritesheetPool {
public:
    void LoadSpritesheet(const std::string& name);
    Sprite GetSprite(const std::string& sheet, const std::string& name) const;
};
