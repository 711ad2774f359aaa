#include "engine/ui/Widgets.h"

#include "engine/draw/Canvas.h"
#include "engine/template/Fields.h"
#include "engine/template/Values.h"

UI_TEMPLATE(Image, sprite, color, keepAspect, cover, fillFrom, fill, additive, catchesTouches)
UI_TEMPLATE(Group, alpha, interactable, catchesTouches)
UI_TEMPLATE(Mask, radius)
UI_TEMPLATE(SubCanvas, overrideSorting, sortingOrder)

// ---- Image

void Image::SetSprite(Sprite value) {
    if (value == sprite) return;
    sprite = std::move(value);
    if (!overrideSprite) object->ContentChanged();
}
void Image::SetOverrideSprite(Sprite value) {
    if (value == overrideSprite) return;
    overrideSprite = std::move(value);
    object->ContentChanged();
}

Vec2 Image::OnMeasure(float) {
    const Sprite& shown = GetSprite();
    return shown ? shown->size : Vec2{-1, -1};
}

void Image::OnDraw(Canvas& canvas) {
    const Sprite& shown = GetSprite();
    if (!shown || fill <= 0) return;
    const Effect effect{.grey = 0, .additive = additive};
    Rect box{{0, 0}, canvas.size};
    if (shown->slice != Insets{}) {
        if (fill < 1) box.max.x *= fill;  // a bar: its ends keep their shape
        canvas.NineSlice(shown, box, color, effect);
        return;
    }
    if (keepAspect || cover) {
        const float across = box.max.x / shown->size.x, up = box.max.y / shown->size.y;
        const float scale = cover ? std::max(across, up) : std::min(across, up);
        const Vec2 size = shown->size * scale, corner = (box.max - size) * 0.5f;
        box = {corner, corner + size};
    }
    if (fill >= 1) {
        canvas.Picture(shown, box, color, effect);
    } else if (fillFrom == "radial") {
        DrawRadial(canvas, shown, box, effect);
    } else {
        Rect part{{0, 0}, {1, 1}};
        if (fillFrom == "right") part.min.x = 1 - fill;
        if (fillFrom == "left") part.max.x = fill;
        if (fillFrom == "top") part.min.y = 1 - fill;
        if (fillFrom == "bottom") part.max.y = fill;
        const Vec2 size = box.Size();
        canvas.PicturePart(shown, {box.min + part.min * size, box.min + part.max * size}, part, color, effect);
    }
}

// Clockwise from the top, one triangle for each eighth of the way round the box.
void Image::DrawRadial(Canvas& canvas, const Sprite& shown, Rect box, Effect effect) const {
    const auto rim = [](float turn) {  // the point on the unit square's edge in that direction
        const float angle = turn * 6.2831853f, x = std::sin(angle), y = std::cos(angle);
        return Vec2{x, y} / std::max(std::abs(x), std::abs(y)) * 0.5f + Vec2{0.5f, 0.5f};
    };
    for (int eighth = 0; eighth / 8.f < fill; ++eighth) {
        const Vec2 points[4] = {{0.5f, 0.5f}, rim(eighth / 8.f), rim(std::min(fill, (eighth + 1) / 8.f)), {0.5f, 0.5f}};
        Vec2 corners[4], uv[4];
        for (int i = 0; i < 4; ++i) {
            corners[i] = box.min + points[i] * box.Size();
            uv[i] = points[i];
        }
        canvas.Quad(shown, corners, uv, color, effect);
    }
}
