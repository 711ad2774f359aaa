#pragma once

#include <string>
#include <string_view>

std::string Checksum(std::string_view bytes);  // CRC-32 in eight hexadecimal digits
