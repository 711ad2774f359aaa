// Each moment that is noted in a message and in all below it. The schema says which fields are such (schema.time).
#pragma once

#include <functional>

#include "codec/Message.h"

namespace protobuf {
void ForEachTime(Message& message, const std::function<void(int64_t& unixMs)>& call);
}
