// Gzip streams in memory.
#pragma once

#include <stdexcept>
#include <string>
#include <string_view>

namespace common {

struct CompressionError : std::runtime_error {
    using std::runtime_error::runtime_error;
};

namespace Compression {
std::string Compress(std::string_view bytes);
// Throws CompressionError for what is no whole stream, or is longer than that when unpacked: a few bytes from outside
// can stand for gigabytes.
std::string Decompress(std::string_view stream, size_t longest = 64'000'000);
}  // namespace Compression

}  // namespace common
