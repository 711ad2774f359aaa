#include "engine/net/Frames.h"

namespace {
constexpr size_t kPrefix = 4;
}

std::string NetworkEncoder::Encode(std::string_view payload) {
    std::string frame;
    frame.reserve(kPrefix + payload.size());
    for (int shift = 24; shift >= 0; shift -= 8) frame += static_cast<char>(payload.size() >> shift);
    return frame.append(payload);
}

void NetworkDecoder::Add(std::string_view bytes) {
    stream.erase(0, start);
    start = 0;
    stream.append(bytes);
}

bool NetworkDecoder::Next(std::string& payload) {
    if (stream.size() - start < kPrefix) return false;
    uint32_t length = 0;
    for (size_t i = 0; i < kPrefix; ++i) length = length << 8 | static_cast<uint8_t>(stream[start + i]);
    if (length > kLongest) throw std::length_error("a frame of " + std::to_string(length) + " bytes is announced");
    if (stream.size() - start - kPrefix < length) return false;
    payload.assign(stream, start + kPrefix, length);
    start += kPrefix + length;
    return true;
}
