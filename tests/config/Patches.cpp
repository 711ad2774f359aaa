#include "tests/config/Patches.h"

#include <bzlib.h>

#include <algorithm>

static std::string Number(int64_t value) {
    uint64_t bits = value < 0 ? static_cast<uint64_t>(-value) | uint64_t{1} << 63 : static_cast<uint64_t>(value);
    std::string bytes;
    for (int i = 0; i < 8; ++i, bits >>= 8) bytes += static_cast<char>(bits);
    return bytes;
}

static std::string Packed(std::string text) {
    std::string packed(text.size() + text.size() / 100 + 600, '\0');
    auto size = static_cast<unsigned>(packed.size());
    BZ2_bzBuffToBuffCompress(packed.data(), &size, text.data(), static_cast<unsigned>(text.size()), 9, 0, 0);
    packed.resize(size);
    return packed;
}

std::string MakePatch(const std::vector<PatchStep>& steps, const std::string& differences, const std::string& extra,
                      int64_t newSize) {
    std::string control;
    for (const PatchStep& step : steps) control += Number(step.changed) + Number(step.added) + Number(step.moved);
    control = Packed(control);
    const std::string difference = Packed(differences);
    return "BSDIFF40" + Number(static_cast<int64_t>(control.size())) + Number(static_cast<int64_t>(difference.size())) +
           Number(newSize) + control + difference + Packed(extra);
}

std::string MakePatch(const std::string& from, const std::string& to) {
    const size_t common = std::min(from.size(), to.size());
    std::string difference;
    for (size_t i = 0; i < common; ++i) difference += static_cast<char>(to[i] - from[i]);
    const auto size = static_cast<int64_t>(to.size()), changed = static_cast<int64_t>(common);
    return MakePatch({{changed, size - changed, 0}}, difference, to.substr(common), size);
}
