// Points, colours and margins. Lengths are canvas units (a screen has 1080 x 1920 at least) unless a name says "world":
// world units are screen pixels, origin at the bottom left, y up.
#pragma once

struct Vec2 {
    float x = 0, y = 0;
    friend bool operator==(const Vec2&, const Vec2&) = default;
};
constexpr Vec2 operator+(Vec2 a, Vec2 b) {
    return {a.x + b.x, a.y + b.y};
}
constexpr Vec2 operator-(Vec2 a, Vec2 b) {
    return {a.x - b.x, a.y - b.y};
}
constexpr Vec2 operator*(Vec2 a, float factor) {
    return {a.x * factor, a.y * factor};
}
constexpr Vec2 operator*(Vec2 a, Vec2 b) {
    return {a.x * b.x, a.y * b.y};
}
constexpr Vec2 operator/(Vec2 a, float divisor) {
    return {a.x / divisor, a.y / divisor};
}

struct Rect {
    Vec2 min, max;
    Vec2 Size() const { return max - min; }
    Vec2 Center() const { return (min + max) * 0.5f; }
    bool Contains(Vec2 point) const {
        return point.x >= min.x && point.x < max.x && point.y >= min.y && point.y < max.y;
    }
    friend bool operator==(const Rect&, const Rect&) = default;
};

struct Color {
    float r = 1, g = 1, b = 1, a = 1;
    friend bool operator==(const Color&, const Color&) = default;
};
constexpr Color operator*(Color a, Color b) {
    return {a.r * b.r, a.g * b.g, a.b * b.b, a.a * b.a};
}

struct Insets {
    float left = 0, top = 0, right = 0, bottom = 0;
    friend bool operator==(const Insets&, const Insets&) = default;
};

// Maps an element's own coordinates (from its lower left corner) to world units.
struct Transform {
    float a = 1, b = 0, c = 0, d = 1, x = 0, y = 0;
    Vec2 operator()(Vec2 point) const { return {a * point.x + c * point.y + x, b * point.x + d * point.y + y}; }
    Transform operator*(const Transform& inner) const;  // first inner, then this one
    Transform Inverse() const;                          // of a flattened element (scale 0): all points lie far outside
    float ScaleFactor() const;                          // how much longer a horizontal unit becomes
};
