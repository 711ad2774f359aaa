#include "engine/net/Compression.h"

#include <zlib.h>

namespace common {
namespace {

constexpr int kGzip = 15 + 16;  // the largest window, with gzip's own header
constexpr size_t kChunk = 4096;

void SetInput(z_stream& stream, std::string_view bytes) {
    stream.next_in = reinterpret_cast<Bytef*>(const_cast<char*>(bytes.data()));
    stream.avail_in = static_cast<uInt>(bytes.size());
}

// Calls `step` until the stream ends, with room for another chunk each time.
template <class Step>
std::string Collect(z_stream& stream, size_t longest, Step step) {
    std::string result;
    for (int status = Z_OK; status != Z_STREAM_END;) {
        const size_t before = result.size();
        if (before > longest) throw CompressionError("more than was expected");
        result.resize(before + kChunk);
        stream.next_out = reinterpret_cast<Bytef*>(result.data() + before);
        stream.avail_out = kChunk;
        status = step();
        if (status != Z_OK && status != Z_STREAM_END) throw CompressionError(stream.msg ? stream.msg : "it breaks off");
        result.resize(before + kChunk - stream.avail_out);
    }
    return result;
}

}  // namespace

std::string Compression::Compress(std::string_view bytes) {
    z_stream stream{};
    if (deflateInit2(&stream, Z_DEFAULT_COMPRESSION, Z_DEFLATED, kGzip, 8, Z_DEFAULT_STRATEGY) != Z_OK) {
        throw std::bad_alloc();
    }
    const std::unique_ptr<z_stream, int (*)(z_stream*)> end(&stream, deflateEnd);
    SetInput(stream, bytes);
    return Collect(stream, std::string::npos - 1, [&] { return deflate(&stream, Z_FINISH); });
}

std::string Compression::Decompress(std::string_view bytes, size_t longest) {
    z_stream stream{};
    if (inflateInit2(&stream, kGzip) != Z_OK) throw std::bad_alloc();
    const std::unique_ptr<z_stream, int (*)(z_stream*)> end(&stream, inflateEnd);
    SetInput(stream, bytes);
    return Collect(stream, longest, [&] { return inflate(&stream, Z_NO_FLUSH); });
}

}  // namespace common
