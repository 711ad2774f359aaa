#include "engine/core/Geometry.h"

#include <cmath>

Transform Transform::operator*(const Transform& inner) const {
    const Vec2 at = (*this)({inner.x, inner.y});
    return {a * inner.a + c * inner.b,
            b * inner.a + d * inner.b,
            a * inner.c + c * inner.d,
            b * inner.c + d * inner.d,
            at.x,
            at.y};
}

Transform Transform::Inverse() const {
    const float area = a * d - b * c;
    if (area == 0) return {0, 0, 0, 0, -1e9f, -1e9f};  // every point lies far outside
    Transform inverse{d / area, -b / area, -c / area, a / area, 0, 0};
    const Vec2 origin = inverse({x, y});
    inverse.x = -origin.x;
    inverse.y = -origin.y;
    return inverse;
}

float Transform::ScaleFactor() const {
    return std::hypot(a, b);
}
