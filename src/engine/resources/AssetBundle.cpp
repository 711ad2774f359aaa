#include "engine/resources/AssetBundle.h"

#include <sstream>

#include "engine/device/OpenFile.h"
#include "engine/device/Resources.h"
#include "engine/device/Threads.h"
#include "engine/draw/SheetPictures.h"
#include "engine/draw/SpritePage.h"

namespace {
std::vector<std::unique_ptr<AssetBundle>>& opened() {
    static auto& all = *new std::vector<std::unique_ptr<AssetBundle>>;
    return all;
}

class FilesOfBundle : public SheetFiles {
public:
    FilesOfBundle(std::shared_ptr<const OpenFile> bundle, std::map<std::string, BundledFile> files)
        : bundle(std::move(bundle)), files(std::move(files)) {}
    std::optional<std::string> Read(const std::string& name, size_t offset, size_t size) const override {
        const auto file = files.find(name);
        if (file == files.end() || offset > file->second.size) return std::nullopt;
        const size_t rest = file->second.size - offset;
        if (size != kAll && size > rest) return std::nullopt;
        return bundle->Read(file->second.offset + offset, std::min(size, rest));
    }

private:
    const std::shared_ptr<const OpenFile> bundle;
    const std::map<std::string, BundledFile> files;
};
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
    const auto pictures = std::make_shared<FilesOfBundle>(file, files);
    const auto openPage = [&](const std::string& name, int width, int height) -> std::shared_ptr<SpritePage> {
        if (!files.contains(name) && !files.contains(SheetPictures::FileOf(name))) return nullptr;
        return std::make_shared<SpritePage>(name, pictures, width, height);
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
    auto check = [bytes = std::move(bytes)]() mutable {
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
    sheet->second.Load();
    for (const auto& [spriteName, info] : sheet->second.sprites) sprites[spriteName] = Sprite(info);
    return sprites;
}

void AssetBundle::Unload(bool withSprites) {
    if (withSprites) {
        for (const auto& [name, sheet] : sheets.sheets) sheet.Release();
    }
    std::erase_if(opened(), [this](const auto& bundle) { return bundle.get() == this; });
}
