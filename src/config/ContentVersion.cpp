#include "config/ContentVersion.h"

#include <charconv>

ContentVersion::ContentVersion(std::string_view text) {
    const size_t dot = text.find('.');
    std::string_view number = text.substr(0, dot);
    constexpr std::string_view spaces = " \t\r\n\v\f";
    number.remove_prefix(std::min(number.find_first_not_of(spaces), number.size()));
    number = number.substr(0, number.find_last_not_of(spaces) + 1);
    if (number.starts_with('+') && !number.starts_with("+-")) number.remove_prefix(1);
    int32_t read = 0;
    const auto [end, error] = std::from_chars(number.data(), number.data() + number.size(), read);
    if (error == std::errc() && end == number.data() + number.size()) num = read;
    if (dot != text.npos) {
        const std::string_view rest = text.substr(dot + 1);
        tag = rest.substr(0, rest.find('.'));
    }
    version = std::to_string(num) + (tag.empty() ? "" : "." + tag);
}
