// Sprite sheets that come in a file of their own, brought along or downloaded later (tools/bundles makes them).
//
//     const Ref<AssetBundle> bundle = AssetBundle::Open(DeviceFiles::Folder() + "/Resources/lands2");
//     for (const auto& [name, sprite] : bundle->LoadSheet("Land12")) ...
//     bundle->Unload(false);
//
// One that the game brings along is a list of the game's own sheets, bundles/NAME.txt: no picture is there twice.
// Open checks every byte. Its sprites live on as long as something holds them, also when the bundle is unloaded and its
// file replaced.
#pragma once

#include <map>
#include <memory>
#include <string>
#include <vector>

#include "engine/core/Callback.h"
#include "engine/draw/SheetIndex.h"
#include "engine/resources/BundleFile.h"

class AssetBundle : public Tracked {
public:
    static Ref<AssetBundle> Open(const std::string& path);     // throws BundleError
    static Ref<AssetBundle> OpenOwn(const std::string& name);  // one that the game brings along; throws BundleError
    static std::vector<Ref<AssetBundle>> Opened();
    static void UnloadAll(bool withSprites);

    // Whether these bytes are a bundle, found out on another thread; they are handed back.
    struct Checked {
        std::string bytes;
        std::string mistake;  // empty: it can be opened
    };
    static void Check(std::string bytes, Callback<Checked> done);

    const std::string& Path() const { return path; }
    std::vector<std::string> Sheets() const;
    // Empty when it has none of that name. Its pictures are read ahead of time, as those of the game's own sheets.
    std::map<std::string, Sprite> LoadSheet(const std::string& name) const;

    // Destroys it. `withSprites`: the pictures of its sprites leave memory as soon as no image shows them.
    void Unload(bool withSprites);

private:
    AssetBundle() = default;

    std::string path;
    SheetIndex sheets;
};
