#include "app/Pools.h"

#include "engine/template/Templates.h"

const Object* PrefabPool::LoadPrefab(const std::string& path) const {
    return Templates::Find(path);
}

Sprite SpritesheetPool::GetSprite(const std::string& sheetName, const std::string& name) const {
    const auto sheet = spritesheets.find(sheetName);
    if (sheet == spritesheets.end() || sheet->second.empty()) return Sprites::Find(sheetName, name);
    const auto found = sheet->second.find(name);
    return found == sheet->second.end() ? Sprite() : found->second;
}

void SpritesheetPool::LoadSpritesheet(const std::string& sheetName) {
    if (HasLoadedSheet(sheetName)) return;
    if (Sprites::LoadSheet(sheetName)) spritesheets[sheetName];
}
void SpritesheetPool::ReloadSpriteSheet(const std::string& sheetName) {
    UnloadSpritesheet(sheetName);
    LoadSpritesheet(sheetName);
}
void SpritesheetPool::AddSprites(const std::string& sheetName, SpriteMap sprites) {
    spritesheets.try_emplace(sheetName, std::move(sprites));
}

// Images that show one of its sprites keep it.
void SpritesheetPool::UnloadSpritesheet(const std::string& sheetName) {
    if (spritesheets.erase(sheetName) > 0) Sprites::ReleaseSheet(sheetName);
}
void SpritesheetPool::ClearSpritesheetPool() {
    while (!spritesheets.empty()) UnloadSpritesheet(std::string(spritesheets.begin()->first));
}
