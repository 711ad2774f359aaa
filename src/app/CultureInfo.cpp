#include "app/CultureInfo.h"

#include <charconv>

namespace {

constexpr size_t kMostDecimals = 30;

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

template <class Number>
std::string FormatNumber(const CultureInfo& culture, Number number, std::string_view format) {
    std::string text;
    bool inGroups = format.starts_with('N');
    if (format.empty()) {
        char shortest[400];
        text.assign(shortest, std::to_chars(shortest, std::end(shortest), number).ptr);
    } else if (inGroups && format.size() == 2 && std::isdigit(format[1])) {
        text = Plain(number, static_cast<size_t>(format[1] - '0'));
    } else if (format.find_first_not_of("0#,.") == format.npos) {
        const size_t point = std::min(format.find('.'), format.size());
        std::string_view decimals = format.substr(std::min(point + 1, format.size())).substr(0, kMostDecimals);
        text = Plain(number, decimals.size());
        for (; decimals.ends_with('#') && text.ends_with('0'); decimals.remove_suffix(1)) text.pop_back();
        if (text.ends_with('.')) text.pop_back();
        const auto wanted = static_cast<size_t>(std::ranges::count(format.substr(0, point), '0'));
        const size_t sign = text.starts_with('-'), digits = std::min(text.find('.'), text.size()) - sign;
        if (digits < wanted) text.insert(sign, wanted - digits, '0');
        inGroups = format.substr(0, point).find(',') != format.npos;
    } else {
        throw NumberFormatError("no number format: " + std::string(format));
    }
    const size_t point = text.find('.'), first = text.starts_with('-');
    if (point != text.npos) text.replace(point, 1, culture.decimalSeparator);
    if (!inGroups) return text;
    for (size_t at = std::min(point, text.size()); at > first + 3;) text.insert(at -= 3, culture.groupSeparator);
    return text;
}

CultureInfo current;

}  // namespace

CultureInfo::CultureInfo(std::string_view languageCode) {
    const std::string_view language = languageCode.substr(0, languageCode.find('-'));
    if (language == "fr") {
        decimalSeparator = ",", groupSeparator = "\xC2\xA0";  // a space that breaks no line
    } else if (language == "de" || language == "es" || language == "it" || language == "pt") {
        decimalSeparator = ",", groupSeparator = ".";
    }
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
