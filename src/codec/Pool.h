// For whoever looks for messages that nobody lets go of.
#pragma once

#include <cstdint>

namespace protobuf {
int64_t LiveMessages();  // made on this thread, less those that ended on it; 0 where the sanitizer counts
}
