#include "engine/resources/AssetBundle.h"

#include <sstream>

#include "engine/device/Device.h"
#include "engine/device/OpenFile.h"
#include "engine/device/Threads.h"
#include "engine/draw/SpritePage.h"

namespace {
std::vector<std::unique_ptr<AssetBundle>>& opened() {
    static auto& all = *new std::vector<std::unique_ptr<AssetBundle>>;
    return all;
}
}  // namespace

Ref<AssetBundle> AssetBundle::Open(const std::string& path) {
    const auto file = std::make_shared<const OpenFile>(path);
    const auto size = file->Size();
    const auto bytes = size ? file->Read(0, *size) : std::nullopt;
    if (!bytes) throw BundleError("there is no bundle " + path);

    std::map<std::string, BundledFile> files;
    for (BundledFile& one : ReadBundle(*bytes)) files[one.name] = std::move(one);
    std::unique_ptr<AssetBundle> bundle(new AssetBundle);
    bundle->path = path;
    const auto openPage = [&](const std::string& name, int width, int height) -> std::shared_ptr<SpritePage> {
        const auto page = files.find(name);
        if (page == files.end()) return nullptr;
        const auto read = [file, place = page->second] { return file->Read(place.offset, place.size); };
        return std::make_shared<SpritePage>(name, read, width, height);
    };
    for (const auto& [name, place] : files) {
        if (!name.ends_with(".txt")) continue;
        const std::string mistake = bundle->sheets.Add(bytes->substr(place.offset, place.size), openPage);
        if (!mistake.empty()) throw BundleError(name + " in the bundle " + path + ": " + mistake);
    }
    opened().push_back(std::move(bundle));
    return opened().back().get();
}

Ref<AssetBundle> AssetBundle::OpenOwn(const std::string& name) {
    const auto list = Resources::Read("bundles/" + name + ".txt");
    if (!list) throw BundleError("the game brings no bundle " + name + " along");
    std::unique_ptr<AssetBundle> bundle(new AssetBundle);
    bundle->path = name;
    std::istringstream lines(*list);
    for (std::string line, sheet; std::getline(lines, line);) {
        if (!(std::istringstream(line) >> sheet) || sheet[0] == '#') continue;
        const SheetIndex::Sheet* found = FindOwnSheet(sheet);
        if (!found) throw BundleError("the bundle " + name + " lists " + sheet + ", which the game does not have");
        bundle->sheets.sheets[sheet] = *found;
    }
    opened().push_back(std::move(bundle));
    return opened().back().get();
}

std::vector<Ref<AssetBundle>> AssetBundle::Opened() {
    std::vector<Ref<AssetBundle>> all;
    for (const auto& bundle : opened()) all.emplace_back(bundle.get());
    return all;
}
void AssetBundle::UnloadAll(bool withSprites) {
    while (!opened().empty()) opened().back()->Unload(withSprites);
}

void AssetBundle::Check(std::string bytes, Callback<Checked> done) {
    const auto check = [bytes = std::move(bytes)]() mutable {
        Checked checked{std::move(bytes), {}};
        try {
            ReadBundle(checked.bytes);
        } catch (const BundleError& error) {
            checked.mistake = error.what();
        }
        return checked;
    };
    Background::Run(std::move(check), std::move(done));
}

std::vector<std::string> AssetBundle::Sheets() const {
    std::vector<std::string> names;
    for (const auto& [name, sheet] : sheets.sheets) names.push_back(name);
    return names;
}

std::map<std::string, Sprite> AssetBundle::LoadSheet(const std::string& name) const {
    std::map<std::string, Sprite> sprites;
    const auto sheet = sheets.sheets.find(name);
    if (sheet == sheets.sheets.end()) return sprites;
    for (const auto& [spriteName, info] : sheet->second.sprites) sprites[spriteName] = Sprite(info);
    return sprites;
}

void AssetBundle::Unload(bool withSprites) {
    if (withSprites) {
        for (const auto& [name, sheet] : sheets.sheets) sheet.Release();
    }
    std::erase_if(opened(), [this](const auto& bundle) { return bundle.get() == this; });
}
