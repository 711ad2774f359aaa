#include "app/common/Shapes.h"

namespace common {
namespace {

int64_t Square(int64_t value) {
    return value * value;
}

bool Meet(const Rectangle& a, const Rectangle& b) {
    return a.x < b.x + b.myWidth && a.y < b.y + b.myHeight && a.x + a.myWidth > b.x && a.y + a.myHeight > b.y;
}
bool Meet(const Circle& circle, const Rectangle& rectangle) {
    const int64_t nearestX = std::max(rectangle.x, std::min(circle.x, rectangle.x + rectangle.myWidth));
    const int64_t nearestY = std::max(rectangle.y, std::min(circle.y, rectangle.y + rectangle.myHeight));
    return Square(circle.x - nearestX) + Square(circle.y - nearestY) < Square(circle.radius);
}
bool Meet(const Circle& a, const Circle& b) {
    return Square(a.x - b.x) + Square(a.y - b.y) < Square(a.radius + b.radius);
}
bool Meet(const Line& line, const Circle& circle) {
    const int64_t dirX = line.x - line.x2, dirY = line.y - line.y2;
    const int64_t fromX = line.x - circle.x, fromY = line.y - circle.y;
    const int64_t a = Square(dirX) + Square(dirY), b = 2 * (fromX * dirX + fromY * dirY);
    const int64_t c = Square(fromX) + Square(fromY) - Square(circle.radius);
    return Square(b) - 4 * a * c >= 0;
}

// On which side of the line the point lies: below 0, on it, or above.
int64_t Side(const Line& line, int64_t x, int64_t y) {
    return (line.x2 - line.x) * (y - line.y) - (line.y2 - line.y) * (x - line.x);
}
bool AreApart(int64_t a, int64_t b) {
    return (a > 0 && b > 0) || (a < 0 && b < 0);
}
bool BoxesMeet(const Shape& a, const Shape& b) {
    return a.minX() <= b.minX() + b.width() && b.minX() <= a.minX() + a.width() && a.minY() <= b.minY() + b.height() &&
           b.minY() <= a.minY() + a.height();
}
bool Meet(const Line& a, const Line& b) {
    return BoxesMeet(a, b) && !AreApart(Side(a, b.x, b.y), Side(a, b.x2, b.y2)) &&
           !AreApart(Side(b, a.x, a.y), Side(b, a.x2, a.y2));
}
bool Meet(const Line& line, const Rectangle& rectangle) {
    const int64_t right = rectangle.x + rectangle.myWidth, top = rectangle.y + rectangle.myHeight;
    const int64_t sides[] = {Side(line, rectangle.x, rectangle.y), Side(line, right, rectangle.y),
                             Side(line, rectangle.x, top), Side(line, right, top)};
    const auto [lowest, highest] = std::minmax_element(std::begin(sides), std::end(sides));
    return BoxesMeet(line, rectangle) && !AreApart(*lowest, *highest);
}

bool Meet(const Rectangle& a, const Circle& b) {
    return Meet(b, a);
}
bool Meet(const Circle& a, const Line& b) {
    return Meet(b, a);
}
bool Meet(const Rectangle& a, const Line& b) {
    return Meet(b, a);
}

// Calls the test with the shape as its own class.
template <class Test>
bool Holds(const Shape& shape, Test test) {
    if (const auto* rectangle = dynamic_cast<const Rectangle*>(&shape)) return test(*rectangle);
    if (const auto* circle = dynamic_cast<const Circle*>(&shape)) return test(*circle);
    const auto* line = dynamic_cast<const Line*>(&shape);
    return line && test(*line);
}

}  // namespace

bool Shape::Intersects(const Shape& other) const {
    return Holds(*this, [&](const auto& a) { return Holds(other, [&](const auto& b) { return Meet(a, b); }); });
}

}  // namespace common
