// What a component draws with in OnDraw. Positions are canvas units from the element's lower left corner. The canvas
// already carries the element's place on the screen, the opacity and tint of the groups above it and the clip.
#pragma once

#include "engine/core/Geometry.h"
#include "engine/draw/Sprite.h"

struct TextItem;
struct TextLayout;
struct Vertex;

// How a picture is shown, beside its own colour. The theme names some of them: `effect=locked` in a template,
// `image->effect = *Theme::FindEffect("locked")` in code, which may also change single values while it is shown.
struct Effect {
    float grey = 0;          // 0 to 1: towards grey
    bool additive = false;   // light: added to what is behind it
    float shape = 0;         // 0 to 1: towards its shape alone, filled with its colour
    Color tint;              // darker or coloured: its colours are multiplied by this
    Color glow{1, 1, 1, 0};  // light over its shape; alpha tells how much
    float outline = 0;       // canvas units: a line around its shape
    Color outlineColor;
    static constexpr const char* kWants = "an effect of the theme";
};

class Canvas {
public:
    Vec2 size;  // of the element

    void Fill(Rect rect, Color color);
    void Picture(const Sprite& sprite, Rect rect, Color color = {}, const Effect& effect = {});
    // Only `part` of the picture, from 0 to 1 with the lower left corner first.
    void PicturePart(const Sprite& sprite, Rect rect, Rect part, Color color = {}, const Effect& effect = {});
    // `part` may reach beyond the picture, which then repeats. For sprites that were drawn with `tiled`.
    void Tiles(const Sprite& sprite, Rect rect, Rect part, Color color = {}, const Effect& effect = {});
    void NineSlice(const Sprite& sprite, Rect rect, Color color = {}, const Effect& effect = {});
    void Text(const TextLayout& text);
    // Any shape with four corners, in the order lower left, lower right, upper right, upper left; uv as `part` above.
    void Quad(const Sprite& sprite, const Vec2 (&corners)[4], const Vec2 (&uv)[4], Color color,
              const Effect& effect = {});
    void Mirror();  // what follows is drawn from right to left

private:
    friend class Renderer;
    explicit Canvas(class Renderer& renderer) : renderer(renderer) {}
    Vertex Ink(Color color, const Effect& effect) const;  // a vertex without a place yet
    void OutlinedPicture(const Sprite& sprite, Rect rect, Color color, const Effect& effect);
    struct Colors {
        Color high, low;  // at the height of capitals and on the baseline
    };
    void DrawGlyph(const TextItem& item, float outline, float lower, const Colors& colors);

    Renderer& renderer;
    Transform toWorld;
    Color tint;
    float alpha = 1, grey = 0;
};
