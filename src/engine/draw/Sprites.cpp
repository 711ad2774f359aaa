#include <png.h>

#include "engine/core/Contains.h"
#include "engine/device/Log.h"
#include "engine/device/OpenFile.h"
#include "engine/device/Resources.h"
#include "engine/draw/SheetIndex.h"
#include "engine/draw/SheetPictures.h"
#include "engine/draw/SpritePage.h"

namespace {
SheetIndex& index() {  // of the sheets that the game brings along
    static auto& all = *new SheetIndex;
    return all;
}
auto& sheets() {
    return index().sheets;
}

struct Owned {
    std::string_view sprite, sheet;
    auto operator<=>(const Owned&) const = default;
};
std::vector<Owned>& sheetsBySprite() {  // sorted: most templates name a sprite without its sheet
    static auto& all = *new std::vector<Owned>;
    return all;
}

void Premultiply(PixelBytes& rgba) {
    for (size_t i = 0; i < rgba.size(); i += 4) {
        for (size_t part = i; part < i + 3; ++part) {
            rgba[part] = static_cast<uint8_t>((rgba[part] * rgba[i + 3] + 127) / 255);
        }
    }
}

class FilesOfFolder : public SheetFiles {
public:
    explicit FilesOfFolder(std::string folder) : folder(std::move(folder)) {}
    std::optional<std::string> Read(const std::string& name, size_t offset, size_t size) const override {
        const OpenFile file(folder + "/" + name);
        const size_t whole = file.Size().value_or(0);
        if (offset > whole || (size != kAll && size > whole - offset)) return std::nullopt;  // the list is damaged
        return file.Read(offset, std::min(size, whole - offset));
    }

private:
    const std::string folder;
};
}  // namespace

const SheetIndex::Sheet* FindOwnSheet(std::string_view name) {
    const auto found = sheets().find(name);
    return found == sheets().end() ? nullptr : &found->second;
}

std::vector<Sprite>& SpritesAhead() {
    static auto& sprites = *new std::vector<Sprite>;
    return sprites;
}

bool& SpritesAreComing() {
    static bool areComing = false;
    return areComing;
}

void Sprites::LoadIndex(const std::string& folder) {
    sheetsBySprite().clear();
    sheets().clear();
    SpritesAhead().clear();
    const std::string file = folder + "/sheets.txt";
    const auto text = Resources::Read(file);
    if (!text) return Log::Write(Log::Warning, "there are no sprites: " + file + " cannot be read");
    const auto files = std::make_shared<FilesOfFolder>(Resources::Folder());
    const std::string mistakes = index().Add(*text, [&](const std::string& page, int width, int height) {
        return std::make_shared<SpritePage>(folder + "/" + page, files, width, height);
    });
    if (!mistakes.empty()) Log::Write(Log::Error, file + ": " + mistakes);
    for (const auto& [sheetName, sheet] : sheets()) {
        for (const auto& [name, sprite] : sheet.sprites) sheetsBySprite().push_back({name, sheetName});
    }
    std::sort(sheetsBySprite().begin(), sheetsBySprite().end());
}

Sprite Sprites::Find(std::string_view sheet, std::string_view name) {
    const auto known = sheets().find(sheet);
    if (known == sheets().end()) return {};
    const auto found = known->second.sprites.find(name);
    return found == known->second.sprites.end() ? Sprite() : Sprite(found->second);
}

Sprite Sprites::Find(std::string_view name) {
    if (const size_t slash = name.find('/'); slash != name.npos) {
        return Find(name.substr(0, slash), name.substr(slash + 1));
    }
    const std::vector<std::string> having = SheetsWith(name);
    return having.size() == 1 ? Find(having[0], name) : Sprite();
}

std::vector<std::string> Sprites::SheetsWith(std::string_view name) {
    const bool several = name.ends_with('*');
    if (several) name.remove_suffix(1);
    const std::vector<Owned>& all = sheetsBySprite();
    std::vector<std::string> names;
    for (auto owned = std::lower_bound(all.begin(), all.end(), Owned{name, {}}); owned != all.end(); ++owned) {
        if (several ? !owned->sprite.starts_with(name) : owned->sprite != name) break;
        if (owned->sheet == kCommonSheet) return {kCommonSheet};
        if (!Contains(names, owned->sheet)) names.emplace_back(owned->sheet);
    }
    return names;
}

std::string Sprites::WhyNotFound(std::string_view name) {
    const std::vector<std::string> having = SheetsWith(name);
    const std::string wanted(name);
    if (having.size() < 2) return "there is no sprite " + wanted;
    return having[0] + " and " + having[1] + " have a sprite " + wanted + ": write " + having[0] + "/" + wanted;
}

Sprite Sprites::Need(std::string_view name) {
    if (Sprite found = Find(name)) return found;
    Log::Write(Log::Error, WhyNotFound(name));
    static const auto placeholder = [] {
        auto info = std::make_shared<SpriteInfo>();
        info->page = std::make_shared<SpritePage>();
        info->uv = {{0, 0}, {1, 1}};
        info->pixels = {8, 8};
        info->size = {64, 64};
        return info;
    }();
    return Sprite(placeholder);
}

Sprite Sprites::FromPng(std::string png) {
    constexpr unsigned kLargest = 2048;
    png_image image{};
    image.version = PNG_IMAGE_VERSION;
    if (!png_image_begin_read_from_memory(&image, png.data(), png.size())) return {};
    const unsigned width = image.width, height = image.height;
    png_image_free(&image);
    if (width == 0 || height == 0 || width > kLargest || height > kLargest) return {};
    auto info = std::make_shared<SpriteInfo>();
    info->page = std::make_shared<SpritePage>([png = std::move(png)] {
        Page page;
        if (std::string mistake = ReadPng(png, page); !mistake.empty()) return Pixels{{}, std::move(mistake)};
        Premultiply(page.rgba);
        return Pixels{CutOut(page, 0, 0, page.width, page.height), {}};
    });
    info->uv = {{0, 0}, {1, 1}};
    info->pixels = info->size = {static_cast<float>(width), static_cast<float>(height)};
    info->page->only = info;
    return Sprite(std::move(info));
}

bool Sprites::LoadSheet(std::string_view name) {
    const auto sheet = sheets().find(name);
    if (sheet == sheets().end()) return false;
    sheet->second.Load();
    return true;
}

void Sprites::ReleaseSheet(std::string_view name) {
    const auto sheet = sheets().find(name);
    if (sheet == sheets().end()) return;
    sheet->second.Release();
}

std::vector<std::string> Sprites::Names(std::string_view sheet) {
    std::vector<std::string> names;
    const auto known = sheets().find(sheet);
    if (known == sheets().end()) return names;
    for (const auto& [name, sprite] : known->second.sprites) names.push_back(name);
    return names;
}
std::vector<std::string> Sprites::Names() {
    std::vector<std::string> names;
    for (const auto& [sheetName, sheet] : sheets()) {
        for (std::string& name : Names(sheetName)) names.push_back(std::move(name));
    }
    return names;
}

void Sprites::SetSlice(std::string_view name, Insets slice) {
    const Sprite found = Find(name);
    if (found) sheets().find(found->sheet)->second.sprites.find(found->name)->second->slice = slice;
}
