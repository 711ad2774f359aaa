#pragma once

#include <string>
#include <string_view>

namespace protobuf {
std::string ToBase64(std::string_view bytes);
bool FromBase64(std::string_view text, std::string& bytes);
}  // namespace protobuf
