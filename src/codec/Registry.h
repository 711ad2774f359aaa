// All message classes there are, for tools and tests.
#pragma once

#include <vector>

#include "codec/Descriptor.h"

namespace protobuf {
const std::vector<const ClassInfo*>& AllClasses();
}  // namespace protobuf
