#include "app/Pools.h"

#include "engine/template/Templates.h"

const Object* PrefabPool::LoadPrefab(const std::string& path) const {
    return Templates::Find(path);
}
const Object* PrefabPool::LoadOrRefreshPrefab(const std::string& path) const {
    const Object* prefab = Templates::Find(path);
    return prefab ? prefab : Templates::FindAnew(path);
}
Routine PrefabPool::LoadAsyncPrefab(std::string path, Callback<const Object*> loaded) {
    if (!Templates::IsBuilt(path)) co_await NextFrame{};
    loaded(Templates::Find(path));
}

// ---- Sprites

SpritesheetPool::SpriteMap SpritesheetPool::LoadSheet(const std::string& sheetName) {
    SpriteMap sprites;
    for (const std::string& name : Sprites::Names(sheetName)) {
        if (Sprite sprite = Sprites::Find(sheetName, name)) sprites.emplace(name, std::move(sprite));
    }
    return sprites;
}

// The build may have a sprite that a downloaded bundle lacks.
Sprite SpritesheetPool::GetSprite(std::string_view sheetName, std::string_view name) const {
    const auto sheet = spritesheets.find(sheetName);
    if (sheet != spritesheets.end()) {
        const auto found = sheet->second.find(std::string(name));
        if (found != sheet->second.end()) return found->second;
    }
    return Sprites::Find(sheetName, name);
}

// A sheet that the build lacks may still come with a bundle, so it does not count as loaded.
void SpritesheetPool::LoadSpritesheet(const std::string& sheetName) {
    if (!HasLoadedSheet(sheetName) && Sprites::LoadSheet(sheetName)) spritesheets[sheetName] = LoadSheet(sheetName);
}
void SpritesheetPool::ReloadSpriteSheet(const std::string& sheetName) {
    UnloadSpritesheet(sheetName);
    LoadSpritesheet(sheetName);
}
void SpritesheetPool::RefreshCache(const std::vector<std::string>& sheets) {
    ClearSpritesheetPool();
    for (const std::string& name : sheets) LoadSpritesheet(name);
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

// ---- Sounds

Sound AudioClipPool::GetAudioClip(const std::string& clipName) {
    const auto stored = audioClips.find(clipName);
    if (stored != audioClips.end()) return stored->second;
    const Sound clip = Sounds::Find(clipName);
    if (clip) audioClips.emplace(clipName, clip);
    return clip;
}
void AudioClipPool::RefreshCache(const std::vector<std::string>& paths) {
    for (const std::string& path : paths) {
        for (const std::string& name : Sounds::Names()) {
            if (name.starts_with(path + "/")) audioClips[name.substr(path.size() + 1)] = Sounds::Find(name);
        }
    }
}
