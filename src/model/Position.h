// A cell of the merge board, or, with x = -1, a place in the backpack.
#pragma once

#include <string>

#include "codec/Containers.h"
#include "codec/Descriptor.h"
#include "schema/forward.h"

namespace tallowbay::gamemodel {

class Position : public protobuf::Message {
public:
    std::string ToString() const { return "x:" + std::to_string(x) + ", y:" + std::to_string(y); }

#include "schema/Position.fields.inc"
};

}  // namespace tallowbay::gamemodel
