#include "engine/core/Checksum.h"

#include <zlib.h>

#include <cstdio>

std::string Checksum(std::string_view bytes) {
    const uLong sum = crc32_z(0, reinterpret_cast<const Bytef*>(bytes.data()), bytes.size());
    char text[9];
    std::snprintf(text, sizeof text, "%08lx", sum);
    return text;
}
