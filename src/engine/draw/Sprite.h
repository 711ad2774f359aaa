// Sprites live in sheets: pages of pictures made when the game is built. A sheet's list of sprites is known from the
// start; its pages load when something first draws from them, or when the sheet is loaded ahead.
//
//     image->SetSprite(Sprites::Find("CommonUI", "coin"));   // an empty Sprite when there is none
//
// An image goes on showing sprites of a sheet that was released: a page is freed once nothing draws it any more, and
// comes back when something does.
#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Geometry.h"

class SpritePage;  // a picture with many sprites on it, and its texture while it is shown

struct SpriteInfo {
    std::string sheet, name;
    std::shared_ptr<SpritePage> page;
    Rect uv;       // in the page, 0 to 1, top left first
    Vec2 pixels;   // its size in the page
    Vec2 size;     // in canvas units at its natural size
    Insets slice;  // nine-slice edges in canvas units, from the theme; all 0: it is stretched
};

class Sprite {
public:
    Sprite() = default;
    explicit Sprite(std::shared_ptr<const SpriteInfo> info) : info(std::move(info)) {}
    explicit operator bool() const { return bool(info); }
    const SpriteInfo* operator->() const { return info.get(); }
    const SpriteInfo& operator*() const { return *info; }
    friend bool operator==(const Sprite&, const Sprite&) = default;

    static constexpr const char* kWants = "a sprite";  // for the template loader's messages

private:
    std::shared_ptr<const SpriteInfo> info;
};

namespace Sprites {
void LoadIndex(const std::string& folder);  // every sheet's list: small, read at start
Sprite Find(std::string_view sheet, std::string_view name);
// In the common sheet, else in the only one that has it, or "Sheet/name". A name that several sheets have is not found:
// else a new sheet could change the pictures of other screens.
Sprite Find(std::string_view name);
Sprite Need(std::string_view name);         // as Find; a missing one is reported and shows as a gaudy square
Sprite FromPng(std::string png);            // a downloaded picture; an empty Sprite when it is none
bool LoadSheet(std::string_view sheet);     // its pages, ahead of time and on other threads; false: no such sheet
void ReleaseSheet(std::string_view sheet);  // pages that nothing shows are freed
std::vector<std::string> Names();           // for messages: what there is
std::vector<std::string> Names(std::string_view sheet);
// The sheets with a sprite of that name, or with any that "bird_*" stands for; only the common sheet if it is one of
// them.
std::vector<std::string> SheetsWith(std::string_view name);
std::string WhyNotFound(std::string_view name);
constexpr const char* kCommonSheet = "CommonUI";
void SetSlice(std::string_view name, Insets slice);
}  // namespace Sprites
