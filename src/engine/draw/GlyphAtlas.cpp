#include "engine/draw/GlyphAtlas.h"

#include "engine/draw/Faces.h"
#include "engine/draw/Gl.h"
#include FT_GLYPH_H
#include FT_OUTLINE_H
#include FT_STROKER_H

namespace {

constexpr int kSide = 2048;
constexpr size_t kMostPages = 4;  // beyond that the one that was not shown for longest is used again
constexpr int kBorder = 1;        // empty pixels round each glyph

// Glyphs are drawn 1.4 to 2 times as large as they are shown. So they stay sharp between two pixels, and while
// something grows or turns.
constexpr int kSizes[] = {16, 23, 32, 45, 64, 91, 128, 181, 256};
constexpr float kOversize = 1.4f;

int SizeStep(float pixels) {
    int step = 0;
    while (step + 1 < static_cast<int>(std::size(kSizes)) && static_cast<float>(kSizes[step]) < pixels * kOversize) {
        ++step;
    }
    return step;
}

struct Picture {  // closes itself
    FT_Glyph glyph = nullptr;
    ~Picture() {
        if (glyph) FT_Done_Glyph(glyph);
    }
};

}  // namespace

GlyphAtlas::~GlyphAtlas() {
    for (const Page& page : pages) gl::DeleteTextures(1, &page.texture);
}

const GlyphAtlas::Glyph& GlyphAtlas::Get(int font, uint32_t id, float outline, float pixels) {
    const int step = SizeStep(pixels);
    const auto width = static_cast<uint64_t>(std::lround(outline * 1000));
    const uint64_t key = static_cast<uint64_t>(font) << 52 | width << 40 | static_cast<uint64_t>(step) << 32 | id;
    const auto known = glyphs.find(key);
    if (known == glyphs.end()) {
        const Glyph drawn = Draw(font, id, outline, kSizes[step]);  // may clear others out
        return glyphs[key] = drawn;
    }
    if (known->second.page >= 0) pages[static_cast<size_t>(known->second.page)].shownInFrame = frame;
    return known->second;
}

GlyphAtlas::Glyph GlyphAtlas::Draw(int font, uint32_t id, float outline, int size) {
    const FT_Face face = Faces::Get(font).outlines;
    if (!face || FT_Set_Pixel_Sizes(face, 0, static_cast<FT_UInt>(size)) != 0 ||
        FT_Load_Glyph(face, id, FT_LOAD_NO_BITMAP | FT_LOAD_NO_HINTING) != 0) {
        return {};
    }
    const auto thicker = static_cast<FT_Pos>(Faces::Get(font).bolder * static_cast<float>(size) * 64);
    if (thicker > 0 && face->glyph->format == FT_GLYPH_FORMAT_OUTLINE) {
        FT_Outline_Embolden(&face->glyph->outline, thicker);
        // A bolder glyph has grown to the upper right only.
        FT_Outline_Translate(&face->glyph->outline, -thicker / 2, -thicker / 2);
    }
    Picture picture;
    if (FT_Get_Glyph(face->glyph, &picture.glyph) != 0) return {};
    if (outline > 0) {
        static const FT_Stroker stroker = [] {
            FT_Stroker made = nullptr;
            FT_Stroker_New(Faces::Library(), &made);
            return made;
        }();
        const auto radius = static_cast<FT_Fixed>(std::lround(outline * static_cast<float>(size) * 64));
        FT_Stroker_Set(stroker, radius, FT_STROKER_LINECAP_ROUND, FT_STROKER_LINEJOIN_ROUND, 0);
        FT_Glyph_StrokeBorder(&picture.glyph, stroker, false, true);
    }
    if (FT_Glyph_To_Bitmap(&picture.glyph, FT_RENDER_MODE_NORMAL, nullptr, true) != 0) return {};
    const auto* drawn = reinterpret_cast<FT_BitmapGlyph>(picture.glyph);
    const FT_Bitmap& bitmap = drawn->bitmap;
    const int width = static_cast<int>(bitmap.width) + 2 * kBorder,
              height = static_cast<int>(bitmap.rows) + 2 * kBorder;
    if (bitmap.width == 0 || bitmap.rows == 0 || width > kSide || height > kSide) return {};

    std::vector<uint8_t> pixels(static_cast<size_t>(width * height));
    for (int row = 0; row < static_cast<int>(bitmap.rows); ++row) {
        std::copy_n(bitmap.buffer + row * bitmap.pitch, bitmap.width,
                    pixels.begin() + (row + kBorder) * width + kBorder);
    }
    Glyph glyph;
    const Vec2 corner = Reserve(width, height, glyph.page);
    gl::BindTexture(GL_TEXTURE_2D, Texture(glyph.page));
    gl::PixelStorei(GL_UNPACK_ALIGNMENT, 1);
    gl::TexSubImage2D(GL_TEXTURE_2D, 0, static_cast<GLint>(corner.x), static_cast<GLint>(corner.y), width, height,
                      GL_RED, GL_UNSIGNED_BYTE, pixels.data());

    const Vec2 extent{static_cast<float>(width), static_cast<float>(height)};
    const Vec2 upperLeft{static_cast<float>(drawn->left - kBorder), static_cast<float>(drawn->top + kBorder)};
    glyph.uv = {corner / kSide, (corner + extent) / kSide};
    glyph.box = {Vec2{upperLeft.x, upperLeft.y - extent.y} / static_cast<float>(size),
                 Vec2{upperLeft.x + extent.x, upperLeft.y} / static_cast<float>(size)};
    return glyph;
}

Vec2 GlyphAtlas::Reserve(int width, int height, int& page) {
    for (page = 0; page < static_cast<int>(pages.size()); ++page) {
        if (const auto corner = ReserveOn(pages[static_cast<size_t>(page)], width, height)) return *corner;
    }
    page = NewPage();
    return *ReserveOn(pages[static_cast<size_t>(page)], width, height);
}

// Glyphs stand in rows; one goes into a row that is hardly higher than itself.
std::optional<Vec2> GlyphAtlas::ReserveOn(Page& page, int width, int height) {
    int top = 0;
    Shelf* best = nullptr;
    for (Shelf& shelf : page.shelves) {
        top = shelf.top + shelf.height;
        const bool fits = shelf.height >= height && shelf.height <= height * 5 / 4 && shelf.used + width <= kSide;
        if (fits && (!best || shelf.height < best->height)) best = &shelf;
    }
    if (!best) {
        if (top + height > kSide) return std::nullopt;
        best = &page.shelves.emplace_back(Shelf{top, height, 0});
    }
    const Vec2 corner{static_cast<float>(best->used), static_cast<float>(best->top)};
    best->used += width;
    page.shownInFrame = frame;
    return corner;
}

int GlyphAtlas::NewPage() {
    const auto oldest = std::min_element(pages.begin(), pages.end(),
                                         [](const Page& a, const Page& b) { return a.shownInFrame < b.shownInFrame; });
    if (pages.size() >= kMostPages && oldest->shownInFrame < frame) {
        const int number = static_cast<int>(oldest - pages.begin());
        std::erase_if(glyphs, [number](const auto& entry) { return entry.second.page == number; });
        oldest->shelves.clear();
        return number;
    }
    Page& page = pages.emplace_back();
    gl::GenTextures(1, &page.texture);
    gl::BindTexture(GL_TEXTURE_2D, page.texture);
    gl::TexImage2D(GL_TEXTURE_2D, 0, GL_R8, kSide, kSide, 0, GL_RED, GL_UNSIGNED_BYTE, nullptr);
    gl::TexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_LINEAR);
    gl::TexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, GL_LINEAR);
    for (const GLenum part : {GL_TEXTURE_SWIZZLE_R, GL_TEXTURE_SWIZZLE_G, GL_TEXTURE_SWIZZLE_B, GL_TEXTURE_SWIZZLE_A}) {
        gl::TexParameteri(GL_TEXTURE_2D, part, GL_RED);  // its coverage, as a white picture
    }
    return static_cast<int>(pages.size()) - 1;
}
