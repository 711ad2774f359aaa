#include "engine/draw/Canvas.h"

#include "engine/draw/Font.h"
#include "engine/draw/RendererState.h"
#include "engine/draw/Shaping.h"

namespace {

uint8_t ToByte(float part) {
    return static_cast<uint8_t>(std::clamp(part, 0.f, 1.f) * 255 + 0.5f);
}

// One side of a picture: where it is on the screen and in the picture, along x or y.
struct Side {
    float place, part;
};

// At the outer sides of a picture, the transparent pixels around it smooth its edge, so the quad reaches a little into
// them. A picture that is drawn much larger must keep off them instead: there the edge would become a wide blur.
void AdjustOuterSides(Side& low, Side& high, float pixels, float screenScale) {
    const float places = (high.place - low.place) / (high.part - low.part);  // for the whole picture
    const float screenPixels = std::abs(places) * screenScale / pixels;      // for one of its pixels
    if (screenPixels <= 0) return;
    const bool enlarged = screenPixels > 1.5f;
    const float beyond = enlarged ? -0.5f / pixels : std::clamp(0.5f / screenPixels, 0.5f, 2.f) / pixels;
    const bool lowEnds = low.part <= 0, highEnds = high.part >= 1;
    for (const auto& [side, ends, outwards] : {std::tuple{&low, lowEnds, -beyond}, {&high, highEnds, beyond}}) {
        if (!ends) continue;
        side->part += outwards;
        if (!enlarged) side->place += outwards * places;
    }
}

// A picture loses up to 2.4 of its pixels for one on the screen before a smaller copy is taken: that keeps it sharp.
uint8_t SmallerCopy(float lost) {
    constexpr float kMost = 2.4f;
    return lost <= kMost ? 0 : lost <= kMost * 2 ? 1 : 2;
}
uint8_t SmallerCopy(const Vec2 (&places)[4], const Vec2 (&parts)[4], Vec2 pixels) {
    const auto length = [](Vec2 way) { return std::hypot(way.x, way.y); };
    float lost = 0;  // on the side where it is most
    for (int side = 0; side < 2; ++side) {
        const float shown = length(places[side + 1] - places[side]);
        if (shown > 0) lost = std::max(lost, length((parts[side + 1] - parts[side]) * pixels) / shown);
    }
    return SmallerCopy(lost);
}

// Of both directions: what turns is narrow for a moment.
float LargerScale(const Transform& place) {
    return std::max(place.ScaleFactor(), std::hypot(place.c, place.d));
}

constexpr float kCapitals = 0.72f;  // their height in em

Color Mix(Color from, Color to, float part) {
    part = std::clamp(part, 0.f, 1.f);
    return {from.r + (to.r - from.r) * part, from.g + (to.g - from.g) * part, from.b + (to.b - from.b) * part,
            from.a + (to.a - from.a) * part};
}

Color LightOf(const Effect& effect, Color color) {
    return {effect.glow.r, effect.glow.g, effect.glow.b, effect.glow.a * color.a};
}

}  // namespace

Vertex Canvas::Ink(Color color, const Effect& effect) const {
    const float opacity = color.a * effect.tint.a * alpha;
    Vertex ink{};
    ink.color[0] = ToByte(color.r * effect.tint.r * tint.r * opacity);
    ink.color[1] = ToByte(color.g * effect.tint.g * tint.g * opacity);
    ink.color[2] = ToByte(color.b * effect.tint.b * tint.b * opacity);
    ink.color[3] = effect.additive ? 0 : ToByte(opacity);
    ink.grey = ToByte(std::max(effect.grey, grey));
    ink.shape = ToByte(effect.shape);
    return ink;
}

void Canvas::Mirror() {
    toWorld = toWorld * Transform{-1, 0, 0, 1, size.x, 0};
}

void Canvas::Quad(const Sprite& sprite, const Vec2 (&corners)[4], const Vec2 (&uv)[4], Color color,
                  const Effect& effect) {
    const Vec2 places[4] = {toWorld(corners[0]), toWorld(corners[1]), toWorld(corners[2]), toWorld(corners[3])};
    if (!renderer.state->batches.IsOpen(places)) return;
    const auto& ofSlices = renderer.state->copyOfSlices;
    const uint8_t smaller = ofSlices ? *ofSlices : SmallerCopy(places, uv, sprite->pixels);
    const auto [texture, area] = renderer.state->pictures.Show(sprite, smaller);
    if (!texture) return;
    const Vec2 extent = area.Size();
    const auto add = [&, texture = texture, area = area](Vertex ink) {
        ink.smaller = smaller;
        Vertex vertices[4];
        for (int i = 0; i < 4; ++i) {
            vertices[i] = ink.At(places[i], {area.min.x + uv[i].x * extent.x, area.max.y - uv[i].y * extent.y});
        }
        renderer.state->batches.Add(vertices, texture);
    };
    add(Ink(color, effect));
    if (effect.glow.a > 0) add(Ink(LightOf(effect, color), {.additive = true, .shape = 1}));
}

void Canvas::PicturePart(const Sprite& sprite, Rect rect, Rect part, Color color, const Effect& effect) {
    if (part.max.x <= part.min.x || part.max.y <= part.min.y) return;
    Side left{rect.min.x, part.min.x}, right{rect.max.x, part.max.x};
    Side low{rect.min.y, part.min.y}, high{rect.max.y, part.max.y};
    const float scale = toWorld.ScaleFactor();
    AdjustOuterSides(left, right, sprite->pixels.x, scale);
    AdjustOuterSides(low, high, sprite->pixels.y, scale);
    const Vec2 corners[4] = {
        {left.place, low.place}, {right.place, low.place}, {right.place, high.place}, {left.place, high.place}};
    const Vec2 uv[4] = {{left.part, low.part}, {right.part, low.part}, {right.part, high.part}, {left.part, high.part}};
    Quad(sprite, corners, uv, color, effect);
}

void Canvas::Picture(const Sprite& sprite, Rect rect, Color color, const Effect& effect) {
    if (effect.outline > 0) {
        OutlinedPicture(sprite, rect, color, effect);
    } else {
        PicturePart(sprite, rect, {{0, 0}, {1, 1}}, color, effect);
    }
}

// The line may lie outside of the picture, so the quad is larger by its width.
void Canvas::OutlinedPicture(const Sprite& sprite, Rect rect, Color color, const Effect& effect) {
    const Vec2 size = rect.Size();
    if (size.x <= 0 || size.y <= 0) return;
    const Vec2 beyond{(effect.outline + 1) / size.x, (effect.outline + 1) / size.y};
    const Vec2 parts[4] = {
        {-beyond.x, -beyond.y}, {1 + beyond.x, -beyond.y}, {1 + beyond.x, 1 + beyond.y}, {-beyond.x, 1 + beyond.y}};
    Vec2 places[4];
    for (int i = 0; i < 4; ++i) places[i] = toWorld(rect.min + parts[i] * size);
    if (!renderer.state->batches.IsOpen(places)) return;
    const uint8_t smaller = SmallerCopy(places, parts, sprite->pixels);
    const auto [texture, area] = renderer.state->pictures.Show(sprite, smaller);
    if (!texture) return;
    const Vec2 extent = area.Size();
    const Vertex edge = Ink(effect.outlineColor, {.tint = {1, 1, 1, color.a}});
    Outline outline{area, Vec2{effect.outline / size.x, effect.outline / size.y} * extent};
    for (int i = 0; i < 4; ++i) outline.color[i] = static_cast<float>(edge.color[i]) / 255;

    Vertex ink = Ink(color, effect);
    ink.smaller = smaller;
    Vertex vertices[4];
    for (int i = 0; i < 4; ++i) {
        vertices[i] = ink.At(places[i], {area.min.x + parts[i].x * extent.x, area.max.y - parts[i].y * extent.y});
    }
    renderer.state->batches.Add(vertices, texture, &outline);
    if (effect.glow.a > 0) {
        PicturePart(sprite, rect, {{0, 0}, {1, 1}}, LightOf(effect, color), {.additive = true, .shape = 1});
    }
}

void Canvas::Tiles(const Sprite& sprite, Rect rect, Rect part, Color color, const Effect& effect) {
    constexpr float kMost = 100;  // in a row; more cannot be told apart
    const Vec2 extent = part.Size(), size = rect.Size();
    if (extent.x <= 0 || extent.y <= 0 || extent.x > kMost || extent.y > kMost) return;
    for (float row = std::floor(part.min.y); row < part.max.y; ++row) {
        for (float column = std::floor(part.min.x); column < part.max.x; ++column) {
            const Vec2 low{std::max(part.min.x, column), std::max(part.min.y, row)};
            const Vec2 high{std::min(part.max.x, column + 1), std::min(part.max.y, row + 1)};
            const Vec2 from = rect.min + Vec2{(low.x - part.min.x) / extent.x, (low.y - part.min.y) / extent.y} * size;
            const Vec2 to = rect.min + Vec2{(high.x - part.min.x) / extent.x, (high.y - part.min.y) / extent.y} * size;
            const Vec2 first = low - Vec2{column, row}, last = high - Vec2{column, row};
            const Vec2 corners[4] = {from, {to.x, from.y}, to, {from.x, to.y}};
            const Vec2 uv[4] = {first, {last.x, first.y}, last, {first.x, last.y}};
            Quad(sprite, corners, uv, color, effect);
        }
    }
}

// Corners keep their size, unless the whole is too small for them.
void Canvas::NineSlice(const Sprite& sprite, Rect rect, Color color, const Effect& effect) {
    if (effect.outline > 0) {  // the same shape, larger and in one colour, behind it
        const Vec2 beyond{effect.outline, effect.outline};
        Color edge = effect.outlineColor;
        edge.a *= color.a;
        NineSlice(sprite, {rect.min - beyond, rect.max + beyond}, edge, {.shape = 1});
    }
    const Insets& edge = sprite->slice;
    const Vec2 natural = sprite->size, wanted = rect.Size();
    const float scale = std::min(
        {1.f, wanted.x / std::max(1.f, edge.left + edge.right), wanted.y / std::max(1.f, edge.top + edge.bottom)});
    const float x[4] = {rect.min.x, rect.min.x + edge.left * scale, rect.max.x - edge.right * scale, rect.max.x};
    const float y[4] = {rect.min.y, rect.min.y + edge.bottom * scale, rect.max.y - edge.top * scale, rect.max.y};
    const float u[4] = {0, edge.left / natural.x, 1 - edge.right / natural.x, 1};
    const float v[4] = {0, edge.bottom / natural.y, 1 - edge.top / natural.y, 1};
    // That of the corners for all: a squeezed or stretched middle would be more or less sharp than they are.
    renderer.state->copyOfSlices = SmallerCopy(sprite->pixels.x / natural.x / (scale * LargerScale(toWorld)));
    for (int row = 0; row < 3; ++row) {
        for (int column = 0; column < 3; ++column) {
            const Rect place{{x[column], y[row]}, {x[column + 1], y[row + 1]}};
            if (place.max.x <= place.min.x || place.max.y <= place.min.y) continue;
            PicturePart(sprite, place, {{u[column], v[row]}, {u[column + 1], v[row + 1]}}, color, effect);
        }
    }
    renderer.state->copyOfSlices.reset();
}

void Canvas::Fill(Rect rect, Color color) {
    const Vec2 places[4] = {toWorld(rect.min), toWorld({rect.max.x, rect.min.y}), toWorld(rect.max),
                            toWorld({rect.min.x, rect.max.y})};
    if (!renderer.state->batches.IsOpen(places)) return;
    Vertex ink = Ink(color, {});
    ink.solid = 255;
    const Vertex vertices[4] = {ink.At(places[0], {}), ink.At(places[1], {}), ink.At(places[2], {}),
                                ink.At(places[3], {})};
    renderer.state->batches.Add(vertices, 0);
}

// ---- Text

void Canvas::DrawGlyph(const TextItem& item, float outline, float lower, const Colors& colors) {
    // Something that just grows, shrinks or turns over keeps the pictures that fit when it is at rest.
    const float rest = renderer.state->restScale;
    const float scale = LargerScale(toWorld);
    const float drawnFor = scale > rest * 0.35f && scale < rest * 1.25f ? rest : scale;
    const GlyphAtlas::Glyph& glyph = renderer.state->glyphs.Get(item.font, item.glyph, outline, item.size * drawnFor);
    if (glyph.page < 0) return;

    const Vec2 corners[4] = {
        glyph.box.min, {glyph.box.max.x, glyph.box.min.y}, glyph.box.max, {glyph.box.min.x, glyph.box.max.y}};
    const Vec2 uv[4] = {{glyph.uv.min.x, glyph.uv.max.y}, glyph.uv.max, {glyph.uv.max.x, glyph.uv.min.y}, glyph.uv.min};
    Vec2 places[4];
    for (int i = 0; i < 4; ++i) {
        const Vec2 place = item.origin + (item.across * corners[i].x + item.up * corners[i].y) * item.size;
        places[i] = toWorld(place - Vec2{0, lower});
    }
    if (!renderer.state->batches.IsOpen(places)) return;
    const bool graded = colors.high != colors.low;
    const Vertex ink = Ink(colors.high, {});
    Vertex vertices[4];
    for (int i = 0; i < 4; ++i) {
        const Vertex& colored = graded ? Ink(Mix(colors.low, colors.high, corners[i].y / kCapitals), {}) : ink;
        vertices[i] = colored.At(places[i], uv[i]);
    }
    renderer.state->batches.Add(vertices, renderer.state->glyphs.Texture(glyph.page));
}

// All outlines come before the first letter, so that none lies over its neighbour.
void Canvas::Text(const TextLayout& text) {
    enum Pass { Shadow, Outline, Letters };
    for (const Pass pass : {Shadow, Outline, Letters}) {
        for (const TextItem& item : text.items) {
            if (!item.visible || item.sprite) continue;
            const TextStyle& style = *item.style;
            if (item.font == kNoFont) {
                const Vec2 size{item.advance * 0.8f, item.size * kCapitals};
                if (pass == Letters) Fill({item.origin, item.origin + size}, item.color);
            } else if (pass == Letters) {
                const bool graded = style.lowColor.a >= 0 && item.color == style.color;
                DrawGlyph(item, 0, 0, {item.color, graded ? style.lowColor : item.color});
            } else if (pass == Shadow ? style.shadow > 0 : style.outline > 0) {
                Color color = style.outlineColor;
                color.a *= item.color.a;
                DrawGlyph(item, style.outline, pass == Shadow ? style.shadow * item.size : 0, {color, color});
            }
        }
    }
    for (const TextItem& item : text.items) {
        if (!item.visible || !item.sprite) continue;
        const auto [lowerLeft, upperLeft, upperRight, lowerRight] = item.Corners();
        const float height = item.size * kLineHeight;  // the picture stands in the middle of its cell
        const float part = item.advance > 0 ? height * item.sprite->size.x / item.sprite->size.y / item.advance : 1;
        const Vec2 bottom = (lowerRight - lowerLeft) * ((1 - part) / 2),
                   top = (upperRight - upperLeft) * ((1 - part) / 2);
        const Vec2 corners[4] = {lowerLeft + bottom, lowerRight - bottom, upperRight - top, upperLeft + top};
        Quad(item.sprite, corners, {{0, 0}, {1, 0}, {1, 1}, {0, 1}}, {1, 1, 1, item.color.a}, {});
    }
}
