// Templates by path, sprite sheets and sounds by name, as the screens ask for them.
//
// All that comes with the build is known from the start, and is read into memory when something first shows or plays
// it. Loading a sheet only does that ahead of time: a screen that forgot to still has its pictures. A sheet of a
// downloaded bundle is here from AddSprites on.
#pragma once

#include <map>
#include <string>
#include <vector>

#include "engine/core/Callback.h"
#include "engine/core/Routine.h"
#include "engine/draw/Sprite.h"
#include "engine/scene/Object.h"
#include "engine/sound/Sounds.h"

class PrefabPool {
public:
    const Object* LoadPrefab(const std::string& path) const;           // null when there is none; that is remembered
    const Object* LoadOrRefreshPrefab(const std::string& path) const;  // one that was missing or wrong is read anew
    // In a later frame when it has yet to be built: a large one takes a good part of a frame.
    static Routine LoadAsyncPrefab(std::string path, Callback<const Object*> loaded);
};

class SpritesheetPool {
public:
    using SpriteMap = std::map<std::string, Sprite>;

    bool HasLoadedSheet(const std::string& sheetName) const { return spritesheets.contains(sheetName); }
    Sprite GetSprite(std::string_view sheetName, std::string_view name) const;  // empty when there is none

    void LoadSpritesheet(const std::string& sheetName);
    void ReloadSpriteSheet(const std::string& sheetName);
    void RefreshCache(const std::vector<std::string>& sheets);         // these, and no others
    void AddSprites(const std::string& sheetName, SpriteMap sprites);  // a loaded sheet stays as it is
    void UnloadSpritesheet(const std::string& sheetName);
    void ClearSpritesheetPool();

    static SpriteMap LoadSheet(const std::string& sheetName);  // all that the build has in it

private:
    std::map<std::string, SpriteMap, std::less<>> spritesheets;  // the loaded ones
};

class AudioClipPool {
public:
    Sound GetAudioClip(const std::string& clipName);  // empty when there is none
    // Makes the clips of these folders known by their names alone: "land" for "music/land".
    void RefreshCache(const std::vector<std::string>& paths);
    void UnloadAudio(const std::string& audioName) { audioClips.erase(audioName); }
    void Clear() { audioClips.clear(); }

private:
    std::map<std::string, Sound> audioClips;
};
