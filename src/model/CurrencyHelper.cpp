#include "model/CurrencyHelper.h"

#include "codec/Codec.h"
#include "engine/core/CultureInfo.h"
#include "schema/currency_types.h"

namespace {
struct NumericalAbbreviation {
    int64_t minValue;
    const char* suffix;
};
constexpr NumericalAbbreviation kAbbreviations[] = {{1'000'000'000'000, "T"}, {1'000'000'000, "B"}, {1'000'000, "M"}};
constexpr int64_t kMinValueToAbbreviate = 10'000'000;
}  // namespace

std::string CurrencyHelper::CurrencyTemplateId(CurrencyType type) {
    switch (type) {
        case CurrencyType::WildCard:
            return "WildCard_Gold";
        case CurrencyType::LottoFruit:
            return "LottoFruit1";
        case CurrencyType::LottoVegetable:
            return "LottoVegetable1";
        default:
            return protobuf::NameOf(type);
    }
}

std::string CurrencyHelper::FormatCurrencyAmountLongForm(int64_t amount) {
    return CultureInfo::Current().Format(amount, "N0");
}

// Cut, never rounded, to three digits; those before the point all stay.
std::string CurrencyHelper::FormatCurrencyAmount(int64_t amount) {
    int64_t magnitude = std::abs(amount);
    if (magnitude < kMinValueToAbbreviate) return FormatCurrencyAmountLongForm(amount);
    const auto* fitting = kAbbreviations;
    while (fitting->minValue > magnitude) ++fitting;
    // An amount that is less than a ten-millionth short of a round number reads as that number: 99,999,999 is 100M.
    magnitude = std::max(magnitude, static_cast<int64_t>(static_cast<float>(magnitude)));
    int64_t parts = 1;  // into how many parts the unit is split: 10 shows tenths
    while (magnitude / fitting->minValue * parts < 100) parts *= 10;
    const double shown = static_cast<double>(magnitude / (fitting->minValue / parts)) / static_cast<double>(parts);
    return CultureInfo::Current().Format(amount < 0 ? -shown : shown, "0.##") + fitting->suffix;
}
