// Templates by path, sprite sheets and sounds by name, as the screens ask for them.
//
// What the build brings along is known from the start and comes into memory when something first shows or plays it. So
// loading a sheet only does that ahead of time, and a screen that forgot to still has its pictures. A sheet of a
// downloaded bundle is here from AddSprites on.
#pragma once

#include <map>
#include <string>

#include "engine/draw/Sprite.h"
#include "engine/scene/Object.h"
#include "engine/sound/Sounds.h"

class PrefabPool {
public:
    const Object* LoadPrefab(const std::string& path) const;  // null when there is none
};

class SpritesheetPool {
public:
    using SpriteMap = std::map<std::string, Sprite>;

    bool HasLoadedSheet(const std::string& sheetName) const { return spritesheets.contains(sheetName); }
    Sprite GetSprite(const std::string& sheetName, const std::string& name) const;  // empty when there is none

    void LoadSpritesheet(const std::string& sheetName);
    void ReloadSpriteSheet(const std::string& sheetName);
    void AddSprites(const std::string& sheetName, SpriteMap sprites);  // a loaded sheet stays as it is
    void UnloadSpritesheet(const std::string& sheetName);
    void ClearSpritesheetPool();

private:
    std::map<std::string, SpriteMap> spritesheets;  // the loaded ones; those of the build without their sprites
};

class AudioClipPool {
public:
    Sound GetAudioClip(const std::string& clipName) const {
        return Sounds::Find(clipName);
    }  // empty when there is none
};
