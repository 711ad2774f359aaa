// How payloads lie in a stream of bytes: each after its length in four bytes, the highest first.
#pragma once

#include <cstdint>
#include <stdexcept>
#include <string>
#include <string_view>

struct NetworkEncoder {
    static std::string Encode(std::string_view payload);
};

class NetworkDecoder {
public:
    void Add(std::string_view bytes);
    bool Next(std::string& payload);  // false: it has not arrived whole. Throws std::length_error if it is too long
    bool IsInsideFrame() const { return start < stream.size(); }
    void Clear() { *this = {}; }

    static constexpr uint32_t kLongest = 64 << 20;

private:
    std::string stream;
    size_t start = 0;  // of what has not been handed out
};
