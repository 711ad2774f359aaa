#include "app/Pools.h"

#include "engine/template/Templates.h"

const Object* PrefabPool::LoadPrefab(const std::string& path) const {
    return Templates::Find(path);
}

void SpritesheetPool::LoadSpritesheet(const std::string& name) {
    Sprites::LoadSheet(name);
}
Sprite SpritesheetPool::GetSprite(const std::string& sheet, const std::string& name) const {
    return Sprites::Find(sheet, name);
}
