// Each 64-bit number in a message and in all below it, with the name of its field.
#pragma once

#include <functional>
#include <string_view>

#include "codec/Message.h"

namespace protobuf {
void ForEachInt64(Message& message, const std::function<void(std::string_view field, int64_t& value)>& call);
}
