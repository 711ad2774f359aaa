#include "engine/draw/SheetPictures.h"

#include <zstd.h>

#include <cstring>

namespace {

constexpr std::string_view kStart = "pictures";

struct FreeUnpacker {
    void operator()(ZSTD_DCtx* unpacker) const { ZSTD_freeDCtx(unpacker); }
};
struct FreePacker {
    void operator()(ZSTD_CCtx* packer) const { ZSTD_freeCCtx(packer); }
};

uint32_t ToNumber(const char* bytes) {
    uint32_t number = 0;
    for (int i = 3; i >= 0; --i) number = number << 8 | static_cast<uint8_t>(bytes[i]);
    return number;
}
std::string ToBytes(size_t number) {
    std::string bytes;
    for (int i = 0; i < 4; ++i, number >>= 8) bytes += static_cast<char>(number);
    return bytes;
}

}  // namespace

std::string SheetPictures::FileOf(const std::string& pageFile) {
    return pageFile.substr(0, pageFile.rfind('-')) + ".pictures";
}

void SheetPictures::ReadOffsets() const {
    const auto start = files->Read(FileOf(pageFile), 0, kStart.size() + 4);
    if (!start || !start->starts_with(kStart)) return;
    const size_t count = ToNumber(start->data() + kStart.size());
    const auto list = files->Read(FileOf(pageFile), start->size(), (count + 1) * 4);
    if (!list) return;
    for (size_t i = 0; i <= count; ++i) offsets.push_back(ToNumber(list->data() + i * 4));
}

bool SheetPictures::ArePacked() const {
    std::call_once(hasOffsets, [this] { ReadOffsets(); });
    return !offsets.empty();
}

Pixels SheetPictures::Read(const Place& place) const {
    if (!ArePacked()) return ReadFromPage(place);
    const auto number = static_cast<size_t>(place.number);
    const std::string mistake = FileOf(pageFile) + ": picture " + std::to_string(number) + " is damaged";
    if (number + 1 >= offsets.size() || offsets[number + 1] < offsets[number]) return {{}, mistake};
    const auto packed = files->Read(FileOf(pageFile), offsets[number], offsets[number + 1] - offsets[number]);
    if (!packed) return {{}, mistake};
    static thread_local const std::unique_ptr<ZSTD_DCtx, FreeUnpacker> unpacker(ZSTD_createDCtx());
    Pixels pixels{PixelBytes(Pixels::Bytes(place.width, place.height)), {}};
    const size_t size =
        ZSTD_decompressDCtx(unpacker.get(), pixels.rgba.data(), pixels.rgba.size(), packed->data(), packed->size());
    return size == pixels.rgba.size() ? std::move(pixels) : Pixels{{}, mistake};
}

Pixels SheetPictures::ReadFromPage(const Place& place) const {
    const auto png = files->Read(pageFile, 0, SheetFiles::kAll);
    if (!png) return {{}, pageFile + " cannot be read"};
    Page page;
    if (const std::string mistake = ReadPng(*png, page); !mistake.empty()) return {{}, pageFile + ": " + mistake};
    if (place.x + place.width > page.width || place.y + place.height > page.height) {
        return {{}, pageFile + " is smaller than the list of sprites says"};
    }
    return {CutOut(page, place.x, place.y, place.width, place.height), {}};
}

std::string PackPictures(const std::vector<PixelBytes>& pictures) {
    constexpr int kEffort = 5;  // more takes much longer and saves little
    std::string list = std::string(kStart) + ToBytes(pictures.size()), packed;
    const size_t start = list.size() + (pictures.size() + 1) * 4;
    list += ToBytes(start);
    const std::unique_ptr<ZSTD_CCtx, FreePacker> packer(ZSTD_createCCtx());
    std::string one;  // grows to the largest: to clear it for each would take longer than to pack
    for (const PixelBytes& picture : pictures) {
        one.resize(std::max(one.size(), ZSTD_compressBound(picture.size())));
        const size_t size =
            ZSTD_compressCCtx(packer.get(), one.data(), one.size(), picture.data(), picture.size(), kEffort);
        if (ZSTD_isError(size)) throw std::runtime_error(ZSTD_getErrorName(size));
        packed.append(one, 0, size);
        list += ToBytes(start + packed.size());
    }
    return list + packed;
}
