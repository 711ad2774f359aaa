#include "game/maps/MapPosLimiter.h"

UI_TEMPLATE(MapPosLimiter, locked, xLowerBound, xUpperBound, yLowerBound, yUpperBound)

namespace {
float Within(float value, float low, float high) {
    if (low != 0) value = std::max(value, low);
    if (high != 0) value = std::min(value, high);
    return value;
}
}  // namespace

void MapPosLimiter::OnLateFrame(float) {
    if (!locked) return;
    const Vec2 place = object->WorldPosition();
    const Vec2 allowed{Within(place.x, xLowerBound, xUpperBound), Within(place.y, yLowerBound, yUpperBound)};
    if (allowed != place) object->SetWorldPosition(allowed);
}
