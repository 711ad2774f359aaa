#include "engine/core/CultureInfo.h"

#include <cctype>
#include <charconv>

namespace {

constexpr size_t kMostDecimals = 30;
constexpr const char* kSpace = "\xC2\xA0";  // that breaks no line

// With a point and exactly so many decimals.
std::string Plain(int64_t number, size_t decimals) {
    return std::to_string(number) + (decimals > 0 ? "." : "") + std::string(decimals, '0');
}
std::string Plain(double number, size_t decimals) {
    char text[400];
    const auto [end, error] =
        std::to_chars(text, std::end(text), number, std::chars_format::fixed, static_cast<int>(decimals));
    return {text, end};
}

void FillWithZeros(std::string& text, size_t wholeDigits) {
    const size_t sign = text.starts_with('-'), digits = std::min(text.find('.'), text.size()) - sign;
    if (digits < wholeDigits) text.insert(sign, wholeDigits - digits, '0');
}

std::string InWayOf(const CultureInfo& culture, std::string text, bool inGroups) {
    const size_t point = text.find('.'), first = text.starts_with('-');
    if (point != text.npos) text.replace(point, 1, culture.decimalSeparator);
    if (!inGroups) return text;
    for (size_t at = std::min(point, text.size()); at > first + 3;) text.insert(at -= 3, culture.groupSeparator);
    return text;
}

// "#,##0.0#"
template <class Number>
std::string FormatByPattern(const CultureInfo& culture, Number number, std::string_view pattern) {
    const std::string_view whole = pattern.substr(0, pattern.find('.'));
    std::string_view decimals = pattern.substr(std::min(whole.size() + 1, pattern.size())).substr(0, kMostDecimals);
    std::string text = Plain(number, decimals.size());
    for (; decimals.ends_with('#') && text.ends_with('0'); decimals.remove_suffix(1)) text.pop_back();
    if (text.ends_with('.')) text.pop_back();
    FillWithZeros(text, static_cast<size_t>(std::ranges::count(whole, '0')));
    return InWayOf(culture, std::move(text), whole.find(',') != whole.npos);
}

template <class Number>
std::string FormatNumber(const CultureInfo& culture, Number number, std::string_view format) {
    if (format.empty()) {
        char shortest[400];
        return InWayOf(culture, {shortest, std::to_chars(shortest, std::end(shortest), number).ptr}, false);
    }
    if (format.find_first_not_of("0#,.") == format.npos) return FormatByPattern(culture, number, format);
    size_t digits = 0;
    const char *const count = format.data() + 1, *const end = format.data() + format.size();
    const bool isCount = count == end || std::from_chars(count, end, digits).ptr == end;
    const size_t decimals = count == end ? 2 : digits;
    if (isCount && digits <= kMostDecimals) {
        switch (std::toupper(format[0])) {
            case 'N':
                return InWayOf(culture, Plain(number, decimals), true);
            case 'F':
                return InWayOf(culture, Plain(number, decimals), false);
            case 'P':
                return InWayOf(culture, Plain(static_cast<double>(number) * 100, decimals), true) + culture.percentSign;
            case 'D':
                if (std::is_integral_v<Number>) {
                    std::string text = Plain(number, 0);
                    FillWithZeros(text, digits);
                    return text;
                }
        }
    }
    throw NumberFormatError("no number format: " + std::string(format));
}

CultureInfo current;

}  // namespace

CultureInfo::CultureInfo(std::string_view languageCode) {
    const std::string_view language = languageCode.substr(0, languageCode.find('-'));
    if (language == "fr") {
        decimalSeparator = ",", groupSeparator = kSpace;
    } else if (language == "de" || language == "es" || language == "it" || language == "pt") {
        decimalSeparator = ",", groupSeparator = ".";
    }
    if (language == "de" || language == "es" || language == "fr") percentSign = std::string(kSpace) + "%";
}

const CultureInfo& CultureInfo::Current() {
    return current;
}
void CultureInfo::SetCurrent(CultureInfo culture) {
    current = std::move(culture);
}

std::string CultureInfo::Format(int64_t number, std::string_view format) const {
    return FormatNumber(*this, number, format);
}
std::string CultureInfo::Format(double number, std::string_view format) const {
    return FormatNumber(*this, number, format);
}
