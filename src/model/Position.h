// A cell of the merge board, or, with x = -1, a place in the backpack.
#pragma once

#include <string>

#include "codec/Containers.h"
#include "codec/Descriptor.h"
#include "engine/core/Geometry.h"
#include "schema/forward/items.h"

namespace tallowbay::gamemodel {

class Position : public protobuf::Message {
public:
    Position() = default;
    Position(int32_t x, int32_t y) : x(x), y(y) {}
    void Set(int32_t newX, int32_t newY) { x = newX, y = newY; }
    explicit operator Vec2() const { return {static_cast<float>(x), static_cast<float>(y)}; }
    std::string ToString() const { return "x:" + std::to_string(x) + ", y:" + std::to_string(y); }

#include "schema/Position.fields.inc"
};

}  // namespace tallowbay::gamemodel
