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

// Where the whole picture ends, the transparent pixels around it smooth the edge, so the quad reaches a little into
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

}  // namespace

Vertex Canvas::Ink(Color color, Effect effect) const {
    const float opacity = color.a * alpha;
    Vertex ink{};
    ink.color[0] = ToByte(color.r * tint.r * opacity);
    ink.color[1] = ToByte(color.g * tint.g * opacity);
    ink.color[2] = ToByte(color.b * tint.b * opacity);
    ink.color[3] = effect.additive ? 0 : ToByte(opacity);
    ink.grey = ToByte(std::max(effect.grey, grey));
    return ink;
}

void Canvas::Quad(const Sprite& sprite, const Vec2 (&corners)[4], const Vec2 (&uv)[4], Color color, Effect effect) {
    const Rect& inPage = sprite->uv;
    const Vec2 extent = inPage.Size();
    const Vertex ink = Ink(color, effect);
    Vertex vertices[4];
    for (int i = 0; i < 4; ++i) {
        vertices[i] =
            ink.At(toWorld(corners[i]), {inPage.min.x + uv[i].x * extent.x, inPage.max.y - uv[i].y * extent.y});
    }
    renderer.state->batches.Add(vertices, {&sprite->page});
}

void Canvas::PicturePart(const Sprite& sprite, Rect rect, Rect part, Color color, Effect effect) {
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

void Canvas::Picture(const Sprite& sprite, Rect rect, Color color, Effect effect) {
    PicturePart(sprite, rect, {{0, 0}, {1, 1}}, color, effect);
}

// Corners keep their size, unless the whole is too small for them.
void Canvas::NineSlice(const Sprite& sprite, Rect rect, Color color, Effect effect) {
    const Insets& edge = sprite->slice;
    const Vec2 natural = sprite->size, wanted = rect.Size();
    const float scale = std::min(
        {1.f, wanted.x / std::max(1.f, edge.left + edge.right), wanted.y / std::max(1.f, edge.top + edge.bottom)});
    const float x[4] = {rect.min.x, rect.min.x + edge.left * scale, rect.max.x - edge.right * scale, rect.max.x};
    const float y[4] = {rect.min.y, rect.min.y + edge.bottom * scale, rect.max.y - edge.top * scale, rect.max.y};
    const float u[4] = {0, edge.left / natural.x, 1 - edge.right / natural.x, 1};
    const float v[4] = {0, edge.bottom / natural.y, 1 - edge.top / natural.y, 1};
    for (int row = 0; row < 3; ++row) {
        for (int column = 0; column < 3; ++column) {
            const Rect place{{x[column], y[row]}, {x[column + 1], y[row + 1]}};
            if (place.max.x <= place.min.x || place.max.y <= place.min.y) continue;
            PicturePart(sprite, place, {{u[column], v[row]}, {u[column + 1], v[row + 1]}}, color, effect);
        }
    }
}

void Canvas::Fill(Rect rect, Color color) {
    Vertex ink = Ink(color, {});
    ink.solid = 255;
    const Vertex vertices[4] = {ink.At(toWorld(rect.min), {}), ink.At(toWorld({rect.max.x, rect.min.y}), {}),
                                ink.At(toWorld(rect.max), {}), ink.At(toWorld({rect.min.x, rect.max.y}), {})};
    renderer.state->batches.Add(vertices, {});
}

// ---- Text

void Canvas::DrawGlyph(const TextItem& item, float outline, float lower, Color color) {
    // Something that just grows, shrinks or turns over keeps the pictures that fit when it is at rest.
    const float rest = renderer.state->restScale;
    const float scale = std::max(toWorld.ScaleFactor(), std::hypot(toWorld.c, toWorld.d));
    const float drawnFor = scale > rest * 0.35f && scale < rest * 1.25f ? rest : scale;
    const GlyphAtlas::Glyph& glyph = renderer.state->glyphs.Get(item.font, item.glyph, outline, item.size * drawnFor);
    if (glyph.page < 0) return;

    const Rect box{glyph.box.min * item.size, glyph.box.max * item.size};
    const Vec2 corners[4] = {box.min, {box.max.x, box.min.y}, box.max, {box.min.x, box.max.y}};
    const Vec2 uv[4] = {{glyph.uv.min.x, glyph.uv.max.y}, glyph.uv.max, {glyph.uv.max.x, glyph.uv.min.y}, glyph.uv.min};
    Transform turned;
    if (item.rotation != 0) {
        const float angle = item.rotation * 3.14159265f / 180, cosine = std::cos(angle), sine = std::sin(angle);
        const float middle = item.advance / 2;
        turned = {cosine, sine, -sine, cosine, middle - cosine * middle, -sine * middle};
    }
    const Vertex ink = Ink(color, {});
    Vertex vertices[4];
    for (int i = 0; i < 4; ++i) {
        vertices[i] = ink.At(toWorld(item.origin + turned(corners[i]) - Vec2{0, lower}), uv[i]);
    }
    renderer.state->batches.Add(vertices, {nullptr, renderer.state->glyphs.Texture(glyph.page)});
}

// All outlines come before the first letter, so that none lies over its neighbour.
void Canvas::Text(const TextLayout& text) {
    enum Pass { Shadow, Outline, Letters };
    for (const Pass pass : {Shadow, Outline, Letters}) {
        for (const TextItem& item : text.items) {
            if (!item.visible || item.sprite) continue;
            const TextStyle& style = *item.style;
            if (pass == Letters) {
                DrawGlyph(item, 0, 0, item.color);
            } else if (pass == Shadow ? style.shadow > 0 : style.outline > 0) {
                Color color = style.outlineColor;
                color.a *= item.color.a;
                DrawGlyph(item, style.outline, pass == Shadow ? style.shadow * item.size : 0, color);
            }
        }
    }
    for (const TextItem& item : text.items) {
        if (!item.visible || !item.sprite) continue;
        const float height = item.size * kLineHeight, width = height * item.sprite->size.x / item.sprite->size.y;
        const Vec2 corner = item.origin + Vec2{(item.advance - width) / 2, item.size * (kAscent - kLineHeight)};
        Picture(item.sprite, {corner, corner + Vec2{width, height}}, {1, 1, 1, item.color.a});
    }
}
