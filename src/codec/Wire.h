// Numbers of the wire format.
#pragma once

#include <cstdint>

namespace protobuf {

enum WireType : uint32_t { kVarint = 0, kFixed64 = 1, kLength = 2, kFixed32 = 5 };

constexpr uint32_t kInheritanceType = 999999;   // the type number of a member of a polymorphic family
constexpr uint32_t kInheritanceBytes = 999998;  // its own fields, as a block
constexpr int kMaxDepth = 100;                  // of messages within messages; bytes from outside could go on for ever

}  // namespace protobuf
