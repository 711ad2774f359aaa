#include "engine/ui/Widgets.h"

#include "engine/draw/Canvas.h"
#include "engine/template/Fields.h"
#include "engine/template/Values.h"

UI_TEMPLATE(Image, sprite, color, keepAspect, cover, fillFrom, fill, effect, additive, mirror, uv, catchesTouches)
UI_TEMPLATE(Group, alpha, grey, tint, interactable, catchesTouches)
UI_TEMPLATE(AspectRatio, ratio, cover, atMost)
UI_TEMPLATE(Mask, radius)
UI_TEMPLATE(SubCanvas, overrideSorting, sortingOrder)

void Group::SetVisible(bool on) {
    alpha = on ? 1 : 0;
    catchesTouches = on;
    if (!on) object->LoseTouches();
}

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
    const float shownPart = fill * object->pose.fill;
    if (!shown || shownPart <= 0) return;
    Effect look = effect;
    look.additive |= additive;
    if (mirror) canvas.Mirror();
    Show(canvas, shown, shownPart, look);
    if (mirror) canvas.Mirror();  // the canvas goes on to other components
}

void Image::Show(Canvas& canvas, const Sprite& shown, float shownPart, const Effect& look) const {
    Rect box{{0, 0}, canvas.size};
    if (shown->slice != Insets{}) {
        if (shownPart < 1) box.max.x *= shownPart;  // a bar: its ends keep their shape
        canvas.NineSlice(shown, box, color, look);
        return;
    }
    if (keepAspect || cover) {
        const float across = box.max.x / shown->size.x, up = box.max.y / shown->size.y;
        const float scale = cover ? std::max(across, up) : std::min(across, up);
        const Vec2 size = shown->size * scale, corner = (box.max - size) * 0.5f;
        box = {corner, corner + size};
    }
    if (shownPart < 1) {
        ShowFilled(canvas, shown, box, shownPart, look);
    } else if (uv != Rect{{0, 0}, {1, 1}}) {
        canvas.Tiles(shown, box, uv, color, look);
    } else {
        canvas.Picture(shown, box, color, look);
    }
}

void Image::ShowFilled(Canvas& canvas, const Sprite& shown, Rect box, float shownPart, const Effect& look) const {
    Rect part{{0, 0}, {1, 1}};
    switch (fillFrom) {
        case FillFrom::Left:
            part.max.x = shownPart;
            break;
        case FillFrom::Right:
            part.min.x = 1 - shownPart;
            break;
        case FillFrom::Bottom:
            part.max.y = shownPart;
            break;
        case FillFrom::Top:
            part.min.y = 1 - shownPart;
            break;
        case FillFrom::Radial:
            return ShowRadial(canvas, shown, box, shownPart, look);
    }
    const Vec2 size = box.Size();
    canvas.PicturePart(shown, {box.min + part.min * size, box.min + part.max * size}, part, color, look);
}

// Clockwise from the top, one triangle for each eighth of the way round the box.
void Image::ShowRadial(Canvas& canvas, const Sprite& shown, Rect box, float shownPart, const Effect& look) const {
    const auto rim = [](float turn) {  // the point on the unit square's edge in that direction
        const float angle = turn * 6.2831853f, x = std::sin(angle), y = std::cos(angle);
        return Vec2{x, y} / std::max(std::abs(x), std::abs(y)) * 0.5f + Vec2{0.5f, 0.5f};
    };
    for (int eighth = 0; eighth / 8.f < shownPart; ++eighth) {
        const Vec2 points[4] = {
            {0.5f, 0.5f}, rim(eighth / 8.f), rim(std::min(shownPart, (eighth + 1) / 8.f)), {0.5f, 0.5f}};
        Vec2 corners[4], parts[4];
        for (int i = 0; i < 4; ++i) {
            corners[i] = box.min + points[i] * box.Size();
            parts[i] = points[i];
        }
        canvas.Quad(shown, corners, parts, color, look);
    }
}

// ---- Aspect ratio

Vec2 AspectRatio::SizeIn(Vec2 room) const {
    if (ratio <= 0) return room;
    const bool narrow = (room.x < room.y * ratio) != cover;
    if (narrow && atMost) return room;
    return narrow ? Vec2{room.x, room.x / ratio} : Vec2{room.y * ratio, room.y};
}

Vec2 AspectRatio::OnMeasure(float availableWidth) {
    const Length width = object->Width(), height = object->Height();
    if (ratio <= 0) return {-1, -1};
    if (height.mode == Length::Fixed) return {height.value * ratio, height.value};
    if (width.mode == Length::Fixed) return {width.value, width.value / ratio};
    return availableWidth > 0 ? Vec2{availableWidth, availableWidth / ratio} : Vec2{-1, -1};
}
