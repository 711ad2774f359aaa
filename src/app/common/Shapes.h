// Shapes on a grid of whole numbers, and whether two of them meet. Rectangles and circles that only touch do not.
#pragma once

#include <cstdint>

namespace common {

class Shape {
public:
    Shape(int64_t x, int64_t y) : x(x), y(y) {}
    virtual ~Shape() = default;

    virtual int64_t minX() const = 0;
    virtual int64_t minY() const = 0;
    virtual int64_t width() const = 0;
    virtual int64_t height() const = 0;
    virtual bool Intersects(const Shape& other) const = 0;

    int64_t x, y;
};

class Rectangle final : public Shape {
public:
    Rectangle(int64_t x, int64_t y, int64_t width, int64_t height) : Shape(x, y), myWidth(width), myHeight(height) {}

    int64_t minX() const override { return x; }
    int64_t minY() const override { return y; }
    int64_t width() const override { return myWidth; }
    int64_t height() const override { return myHeight; }
    bool Intersects(const Shape& other) const override;

    int64_t myWidth, myHeight;
};

class Circle final : public Shape {
public:
    Circle(int64_t x, int64_t y, int64_t radius) : Shape(x, y), radius(radius) {}

    int64_t minX() const override { return x - radius; }
    int64_t minY() const override { return y - radius; }
    int64_t width() const override { return 2 * radius; }
    int64_t height() const override { return 2 * radius; }
    bool Intersects(const Shape& other) const override;

    int64_t radius;
};

// From x, y to x2, y2. A circle is met by the whole straight line, beyond both ends too; all else by the part between.
class Line final : public Shape {
public:
    Line(int64_t x, int64_t y, int64_t x2, int64_t y2) : Shape(x, y), x2(x2), y2(y2) {}

    int64_t minX() const override { return x < x2 ? x : x2; }
    int64_t minY() const override { return y < y2 ? y : y2; }
    int64_t width() const override { return x < x2 ? x2 - x : x - x2; }
    int64_t height() const override { return y < y2 ? y2 - y : y - y2; }
    bool Intersects(const Shape& other) const override;

    int64_t x2, y2;
};

}  // namespace common
