#include "model/CurrencyHelper.h"

#include "app/CultureInfo.h"
#include "codec/Codec.h"

namespace {
struct NumericalAbbreviation {
    int64_t minValue;
    const char* suffix;
};
constexpr NumericalAbbreviation kAbbreviations[] = {{1'000'000'000'000, "T"}, {1'000'000'000, "B"}, {1'000'000, "M"}};
constexpr int64_t kMinValueToAbbreviate = 10'000'000;
constexpr int kSignificantFigures = 3;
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

double CurrencyHelper::TruncateToSignificantDigits(double value, int digits) {
    if (value == 0) return 0;
    const int magnitude = static_cast<int>(std::floor(std::log10(std::abs(value)))) + 1;
    const double unit = std::pow(10.0, magnitude - std::max(digits, magnitude));
    return std::trunc(value * (1 / unit)) / (1 / unit);
}

std::string CurrencyHelper::FormatCurrencyAmount(int64_t amount) {
    const int64_t magnitude = amount < 0 ? -amount : amount;
    if (magnitude < kMinValueToAbbreviate) return FormatCurrencyAmountLongForm(amount);
    const auto* fitting = kAbbreviations;
    while (fitting->minValue > magnitude) ++fitting;
    const float shortened = static_cast<float>(amount) / static_cast<float>(fitting->minValue);
    const double digits = TruncateToSignificantDigits(shortened, kSignificantFigures);
    return CultureInfo::Current().Format(digits, "0.##") + fitting->suffix;
}
