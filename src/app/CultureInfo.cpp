#include "app/CultureInfo.h"

#include <charconv>

namespace {

constexpr const char* kNoBreakSpace = "\xC2\xA0";
constexpr int kMostDecimals = 30;

struct Culture {
    std::string_view language;
    const char *decimalSeparator, *groupSeparator;
    bool hasSpaceBeforePercent;
};
constexpr Culture kCultures[] = {{"de", ",", ".", true},
                                 {"fr", ",", kNoBreakSpace, true},
                                 {"es", ",", ".", true},
                                 {"it", ",", ".", false},
                                 {"pt", ",", ".", false}};

// With a point and exactly so many decimals. Whole numbers keep all their digits.
std::string Plain(int64_t number, int decimals) {
    std::string text = std::to_string(number);
    if (decimals > 0) text += "." + std::string(static_cast<size_t>(decimals), '0');
    return text;
}
std::string Plain(double number, int decimals) {
    char text[400];
    return {text, std::to_chars(text, std::end(text), number, std::chars_format::fixed, decimals).ptr};
}
std::string Shortest(int64_t number) {
    return std::to_string(number);
}
std::string Shortest(double number) {
    char text[400];
    return {text, std::to_chars(text, std::end(text), number).ptr};
}

void FillWithZeros(std::string& text, size_t wholeDigits) {
    const size_t first = text.starts_with('-');
    const size_t digits = std::min(text.find('.'), text.size()) - first;
    if (digits < wholeDigits) text.insert(first, wholeDigits - digits, '0');
}

std::string WithSeparators(const CultureInfo& culture, std::string text, bool inGroups) {
    const size_t point = text.find('.');
    if (point != text.npos) text.replace(point, 1, culture.decimalSeparator);
    if (!inGroups) return text;
    const size_t first = text.starts_with('-');
    for (size_t at = std::min(point, text.size()); at > first + 3;) text.insert(at -= 3, culture.groupSeparator);
    return text;
}

// "#,##0.0#": digits that are always there, those that are there when needed, groups, and text around them.
template <class Number>
std::string FormatByPattern(const CultureInfo& culture, Number number, std::string_view format) {
    const size_t first = format.find_first_of("0#"), end = format.find_last_of("0#") + 1;
    if (first == format.npos) throw NumberFormatError("no number format: " + std::string(format));
    const std::string_view digits = format.substr(first, end - first);
    const std::string_view whole = digits.substr(0, digits.find('.'));
    const std::string_view decimals = whole.size() < digits.size() ? digits.substr(whole.size() + 1) : "";
    std::string text = Plain(number, std::min(static_cast<int>(decimals.size()), kMostDecimals));
    for (size_t i = decimals.size(); i > 0 && decimals[i - 1] == '#' && text.ends_with('0'); --i) text.pop_back();
    if (text.ends_with('.')) text.pop_back();
    FillWithZeros(text, static_cast<size_t>(std::count(whole.begin(), whole.end(), '0')));
    text = WithSeparators(culture, std::move(text), whole.find(',') != whole.npos);
    return std::string(format.substr(0, first)) + text + std::string(format.substr(end));
}

template <class Number>
std::string FormatNumber(const CultureInfo& culture, Number number, std::string_view format) {
    if (format.empty()) return WithSeparators(culture, Shortest(number), false);
    int digits = -1;
    if (const std::string_view count = format.substr(1); !count.empty()) {
        const char* end = count.data() + count.size();
        const bool isCount = std::from_chars(count.data(), end, digits).ptr == end && digits >= 0;
        if (!isCount || digits > kMostDecimals) return FormatByPattern(culture, number, format);
    }
    const int decimals = digits < 0 ? 2 : digits;
    switch (format[0]) {
        case 'N':
        case 'n':
            return WithSeparators(culture, Plain(number, decimals), true);
        case 'F':
        case 'f':
            return WithSeparators(culture, Plain(number, decimals), false);
        case 'P':
        case 'p':
            return WithSeparators(culture, Plain(static_cast<double>(number) * 100, decimals), true) +
                   (culture.hasSpaceBeforePercent ? kNoBreakSpace : "") + "%";
        case 'D':
        case 'd': {
            if (!std::is_integral_v<Number>) throw NumberFormatError("only whole numbers have the format D");
            std::string text = Plain(number, 0);
            FillWithZeros(text, static_cast<size_t>(std::max(digits, 1)));
            return text;
        }
        default:
            return FormatByPattern(culture, number, format);
    }
}

}  // namespace

CultureInfo::CultureInfo(std::string_view languageCode) {
    const std::string_view language = languageCode.substr(0, languageCode.find('-'));
    for (const Culture& culture : kCultures) {
        if (culture.language != language) continue;
        decimalSeparator = culture.decimalSeparator;
        groupSeparator = culture.groupSeparator;
        hasSpaceBeforePercent = culture.hasSpaceBeforePercent;
    }
}

namespace {
CultureInfo& current() {
    static CultureInfo culture;
    return culture;
}
}  // namespace
const CultureInfo& CultureInfo::Current() {
    return current();
}
void CultureInfo::SetCurrent(CultureInfo culture) {
    current() = std::move(culture);
}

std::string CultureInfo::Format(int64_t number, std::string_view format) const {
    return FormatNumber(*this, number, format);
}
std::string CultureInfo::Format(double number, std::string_view format) const {
    return FormatNumber(*this, number, format);
}
