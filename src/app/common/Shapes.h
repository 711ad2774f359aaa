// Shapes on a grid of whole numbers, and whether two of them meet. Rectangles and circles that only touch do not.
#pragma once

#include <cstdint>
#include <cstdlib>

namespace common {

class Shape {
public:
    Shape(int64_t x, int64_t y) : x(x), y(y) {}
    virtual ~Shape() = default;

    struct Box {
        int64_t minX, minY, width, height;
    };
    virtual Box Bounds() const = 0;
    int64_t minX() const { return Bounds().minX; }
    int64_t minY() const { return Bounds().minY; }
    int64_t width() const { return Bounds().width; }
    int64_t height() const { return Bounds().height; }
    bool Intersects(const Shape& other) const;

    int64_t x, y;
};

class Rectangle final : public Shape {
public:
    Rectangle(int64_t x, int64_t y, int64_t width, int64_t height) : Shape(x, y), myWidth(width), myHeight(height) {}
    Box Bounds() const override { return {x, y, myWidth, myHeight}; }

    int64_t myWidth, myHeight;
};

class Circle final : public Shape {
public:
    Circle(int64_t x, int64_t y, int64_t radius) : Shape(x, y), radius(radius) {}
    Box Bounds() const override { return {x - radius, y - radius, 2 * radius, 2 * radius}; }

    int64_t radius;
};

// From x, y to x2, y2. A circle is met by the whole straight line, beyond both ends too; all else by the part between.
class Line final : public Shape {
public:
    Line(int64_t x, int64_t y, int64_t x2, int64_t y2) : Shape(x, y), x2(x2), y2(y2) {}
    Box Bounds() const override { return {x < x2 ? x : x2, y < y2 ? y : y2, std::abs(x - x2), std::abs(y - y2)}; }

    int64_t x2, y2;
};

}  // namespace common
