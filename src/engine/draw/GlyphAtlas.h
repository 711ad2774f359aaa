// Pictures of glyphs, drawn once for each font size step and width of outline, in textures of one byte a pixel.
#pragma once

#include <optional>
#include <unordered_map>
#include <vector>

#include "engine/core/Geometry.h"

class GlyphAtlas {
public:
    ~GlyphAtlas();

    struct Glyph {
        int page = -1;  // below 0: nothing to see, such as a space
        Rect uv;        // top left first
        Rect box;       // around the origin on the baseline, in em
    };
    // `pixels` is the font size on the screen. Stays valid until the next call.
    const Glyph& Get(int font, uint32_t id, float outline, float pixels);
    unsigned Texture(int page) const { return pages[static_cast<size_t>(page)].texture; }
    void BeginFrame() { ++frame; }

private:
    struct Shelf {
        int top, height, used;
    };
    struct Page {
        unsigned texture = 0;
        std::vector<Shelf> shelves;
        int shownInFrame = 0;
    };
    Glyph Draw(int font, uint32_t id, float outline, int size);
    Vec2 Reserve(int width, int height, int& page);  // its upper left corner
    std::optional<Vec2> ReserveOn(Page& page, int width, int height);
    int NewPage();

    std::vector<Page> pages;
    std::unordered_map<uint64_t, Glyph> glyphs;
    int frame = 0;
};
