#include "ui/widgets/layout/CanvasHelper.h"

Rect CanvasHelper::RectWithin(const Object& frame, const Object& element) {
    const Transform toFrame = frame.ToWorld().Inverse();
    const Rect world = element.WorldRect();
    return {toFrame(world.min), toFrame(world.max)};
}

void CanvasHelper::CopyRectTransform(Object& t1, const Object& t2) {
    Placement place = t2.GetPlacement();
    place.scale = t1.GetPlacement().scale;
    place.rotation = t1.GetPlacement().rotation;
    t1.SetSize(t2.Width(), t2.Height());
    t1.SetPlacement(place);
}

Vec2 CanvasHelper::GetCanvasPosition(const Object& canvas, const Object& element) {
    const Vec2 screen = canvas.Root().WorldRect().Size(), at = element.WorldPosition();
    return Vec2{at.x / screen.x, at.y / screen.y} * canvas.Size();
}

float CanvasHelper::CanvasScale(const Object& element) {
    return element.Root().ToWorld().ScaleFactor();
}

void CanvasHelper::SetOffsets(Object& element, Vec2 low, Vec2 high) {
    Placement place = element.GetPlacement();
    place.beyond = high - low;
    place.position = low + place.beyond * place.pivot;
    element.SetPlacement(place);
}
