// What a component draws with in OnDraw. Positions are canvas units from the element's lower left corner. The canvas
// already carries the element's place on the screen, the opacity and tint of the groups above it and the clip.
#pragma once

#include "engine/core/Geometry.h"
#include "engine/draw/Sprite.h"

struct TextItem;
struct TextLayout;
struct Vertex;

// How a picture is coloured, beside its own colour.
struct Effect {
    float grey = 0;         // 0 to 1: towards grey
    bool additive = false;  // light: added to what is behind it
};

class Canvas {
public:
    Vec2 size;  // of the element

    void Fill(Rect rect, Color color);
    void Picture(const Sprite& sprite, Rect rect, Color color = {}, Effect effect = {});
    // Only `part` of the picture, from 0 to 1 with the lower left corner first.
    void PicturePart(const Sprite& sprite, Rect rect, Rect part, Color color = {}, Effect effect = {});
    void NineSlice(const Sprite& sprite, Rect rect, Color color = {}, Effect effect = {});
    void Text(const TextLayout& text);
    // Any shape with four corners, in the order lower left, lower right, upper right, upper left; uv as `part` above.
    void Quad(const Sprite& sprite, const Vec2 (&corners)[4], const Vec2 (&uv)[4], Color color, Effect effect = {});

private:
    friend class Renderer;
    explicit Canvas(class Renderer& renderer) : renderer(renderer) {}
    Vertex Ink(Color color, Effect effect) const;  // a vertex without a place yet
    void DrawGlyph(const TextItem& item, float outline, float lower, Color color);

    Renderer& renderer;
    Transform toWorld;
    Color tint;
    float alpha = 1, grey = 0;
};
