#include "config/BinaryPatch.h"

#include <bzlib.h>

#include <algorithm>
#include <cstring>

namespace {

constexpr std::string_view kMagic = "BSDIFF40";
constexpr int64_t kHeaderSize = 32;

int64_t ReadNumber(const char* bytes) {  // the sign is the highest bit, the rest is the magnitude
    uint64_t value = 0;
    for (int i = 7; i >= 0; --i) value = value << 8 | static_cast<uint8_t>(bytes[i]);
    const auto magnitude = static_cast<int64_t>(value & ~(uint64_t{1} << 63));
    return value >> 63 ? -magnitude : magnitude;
}

class Unpacker {
public:
    explicit Unpacker(std::string_view packed) {
        stream.next_in = const_cast<char*>(packed.data());
        stream.avail_in = static_cast<unsigned>(packed.size());
        if (BZ2_bzDecompressInit(&stream, 0, 0) != BZ_OK) throw PatchError("no memory for a patch");
    }
    Unpacker(const Unpacker&) = delete;
    ~Unpacker() { BZ2_bzDecompressEnd(&stream); }

    void Read(char* to, int64_t size) {
        stream.next_out = to;
        stream.avail_out = static_cast<unsigned>(size);
        while (stream.avail_out > 0) {
            const unsigned before = stream.avail_out, left = stream.avail_in;
            const int result = isOver ? BZ_STREAM_END : BZ2_bzDecompress(&stream);
            isOver = result == BZ_STREAM_END;
            const bool stands = stream.avail_out == before && stream.avail_in == left;
            if ((result != BZ_OK && !isOver) || stands) throw PatchError("the patch is damaged or cut off");
        }
    }

private:
    bz_stream stream{};
    bool isOver = false;
};

}  // namespace

std::string ApplyPatch(std::string_view old, std::string_view patch, int64_t maxSize) {
    if (!patch.starts_with(kMagic) || patch.size() < kHeaderSize) throw PatchError("this is no patch");
    const int64_t controlSize = ReadNumber(&patch[8]), differenceSize = ReadNumber(&patch[16]);
    const int64_t newSize = ReadNumber(&patch[24]), packedSize = static_cast<int64_t>(patch.size()) - kHeaderSize;
    if (controlSize < 0 || differenceSize < 0 || controlSize > packedSize ||
        differenceSize > packedSize - controlSize || packedSize > INT32_MAX) {
        throw PatchError("the patch is cut off");
    }
    if (newSize < 0 || newSize > std::min<int64_t>(maxSize, INT32_MAX))
        throw PatchError("the patch makes too large a file");

    const auto differences = static_cast<size_t>(kHeaderSize + controlSize);
    Unpacker control(patch.substr(kHeaderSize, static_cast<size_t>(controlSize)));
    Unpacker difference(patch.substr(differences, static_cast<size_t>(differenceSize)));
    Unpacker extra(patch.substr(differences + static_cast<size_t>(differenceSize)));

    std::string made(static_cast<size_t>(newSize), '\0');
    const auto oldSize = static_cast<int64_t>(old.size());
    int64_t at = 0, oldAt = 0, steps = 0;
    while (at < newSize) {
        if (++steps > newSize + 1)
            throw PatchError("the patch leads nowhere");  // steps may be empty, but not all of them
        char numbers[24];
        control.Read(numbers, sizeof numbers);
        const int64_t changed = ReadNumber(numbers), added = ReadNumber(numbers + 8), moved = ReadNumber(numbers + 16);
        if (changed < 0 || added < 0 || changed > newSize - at || added > newSize - at - changed || oldAt < 0 ||
            changed > oldSize - oldAt) {
            throw PatchError("the patch belongs to another file");
        }
        char* to = &made[static_cast<size_t>(at)];
        difference.Read(to, changed);
        const char* from = old.data() + oldAt;
        for (int64_t i = 0; i < changed; ++i) to[i] = static_cast<char>(to[i] + from[i]);
        extra.Read(to + changed, added);
        at += changed + added;
        if (__builtin_add_overflow(oldAt + changed, moved, &oldAt))
            throw PatchError("the patch belongs to another file");
    }
    return made;
}
